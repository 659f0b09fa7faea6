/*
 * Takes the driver's extension list once, on waking, and derives two answers from it by looking
 * for known names: the kind of packed textures and whether ETC1 works. Later calls read those
 * stored answers, and the analytics event adds the single extension names from the same list.
 * Until Awake has run, the list is empty, the kind is DXT and ETC1 counts as missing.
 */
#include "device/GLExtManager.h"
#include "device/Device.h"
#include "engine/core/Describe.h"
#include "engine/device/Machine.h"
#include "foundation/text/StringUtils.h"
#include "report/AnalyticsTracker.h"

using engine::Value;

void GLExtManager::Awake()
{
    SceneSingleton::Awake();
    m_extensions = engine::Machine::Current().Graphics().extensions;
    m_texCompression = CompressionOf(m_extensions);
    m_supportsETC1 = m_extensions.find("GL_OES_compressed_ETC1_RGB8_texture") != std::string::npos;
}

// The order of the table decides: a driver that lists both PVRTC and ATC counts as PVR. Without a
// match the result is DXT, also for an empty list.
GLExtManager::eTexCompression GLExtManager::CompressionOf(std::string_view extensions)
{
    using enum eTexCompression;
    for (const auto& [name, kind] :
         std::initializer_list<std::pair<const char*, eTexCompression>>{{"GL_IMG_texture_compression_pvrtc", PVR},
                                                                        {"GL_AMD_compressed_ATC_texture", ATC},
                                                                        {"GL_ATI_texture_compression_atitc", ATC},
                                                                        {"GL_AMD_compressed_3DC_texture", ATI_3DC}})
        if (extensions.find(name) != extensions.npos) return kind;
    return DXT;
}

GLExtManager::eTexCompression GLExtManager::GetTextureCompression() const
{
    // ATI_3DC is folded into DXT here, while m_texCompression keeps the difference.
    return m_texCompression == eTexCompression::ATI_3DC ? eTexCompression::DXT : m_texCompression;
}

void GLExtManager::LogToBI() const
{
    const auto tracker = AnalyticsTracker::Instance();
    if (!tracker || m_extensions.empty()) return;
    const Value facts = tracker->GetParamsDictionary();
    facts.Set("gles_ver", Device::Instance().GetGlesVersion());
    facts.Set("tex_comp", engine::EnumText(GetTextureCompression()));
    facts.Set("supports_etc1", m_supportsETC1);
    // Two blanks in a row or one at the end give empty pieces, which must not become keys.
    for (const std::string& name : ZT::StringUtils::Split(m_extensions, ' '))
        if (!name.empty()) facts.Set(name, "true");
    tracker->LogEvent("gl_extensions", facts);
}

const bool GLExtManager::g_described = engine::Describe<GLExtManager>("GLExtManager");
