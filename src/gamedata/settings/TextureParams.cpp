#include "gamedata/settings/TextureParams.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/TableHooks.h"

void TextureParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("url", m_serverUrl);
    serialiser.Serialise("num_default_avatars", m_numDefaultAvatars);
    serialiser.Serialise("num_default_clan_symbols", m_numDefaultClanSymbols);
    serialiser.Serialise("critical_textures", m_criticalTextures);
}

void TextureParams::ReadGameData(const engine::Value& data)
{
    GameTable::ReadGameData(data);
    Stop(m_init);
    StartTask(m_init, InitTextureManager());
}

engine::Task TextureParams::InitTextureManager()
{
    TableHooks& hooks = TableHooks::Current();
    co_await engine::Until([&hooks] { return bool(hooks.m_initTextures); });
    hooks.m_initTextures(m_serverUrl, m_criticalTextures, {this, &TextureParams::OnCriticalTexturesFound});
}

void TextureParams::OnCriticalTexturesFound(bool found) { ZT::Assert::Test(found, "Found missing critical textures!", this); }

const bool TextureParams::g_described = engine::Describe<TextureParams>("TextureParams");
