/*
 * Applies the texture hooks to the names from GetTextures, which derived types may override. An
 * empty list counts as complete.
 */
#include "gamedata/shop/ShownDefinition.h"
#include "gamedata/TableHooks.h"
#include <algorithm>

bool ShownDefinition::HasRequiredTextures() const { return std::ranges::all_of(GetTextures(), TableHooks::Current().m_isTextureLocal); }

void ShownDefinition::PreloadTextures() const { std::ranges::for_each(GetTextures(), TableHooks::Current().m_prefetchTexture); }
