#pragma once
// Knows how the graphics driver takes packed textures, by the list of what it can do beyond the standard.
#include "engine/core/Enum.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <string_view>

class GLExtManager : public ZT::SceneSingleton<GLExtManager> {
public:
    enum class eTexCompression { DXT, ATC, PVR, ATI_3DC };
    static eTexCompression CompressionOf(std::string_view extensions); // separated by blanks
    eTexCompression GetTextureCompression() const;                     // as reports name it: the last kind counts as the first
    bool SupportsETC1() const { return m_supportsETC1; }
    void LogToBI() const; // the whole list

    void Awake() override;

private:
    eTexCompression m_texCompression = eTexCompression::DXT;
    std::string m_extensions;
    bool m_supportsETC1 = false;
    static const bool g_described;
};
ENUM_NAMES(GLExtManager::eTexCompression, DXT, ATC, PVR, ATI_3DC)
