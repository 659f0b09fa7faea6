#include "foundation/text/LocalizationInit.h"
#include "engine/content/TextFile.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "foundation/Debug.h"
#include "foundation/text/Locale.h"
#include "foundation/text/Localization.h"

namespace ZT {

struct Readiness {
    bool m_isReady = false;
};
static const engine::WorldLocal<Readiness> g_ready;

bool LocalizationInit::ready() { return g_ready->m_isReady; }

static std::shared_ptr<engine::TextFile> LoadTable(const std::string& language)
{
    return engine::Assets::Load<engine::TextFile>("Localisation/" + language);
}

void LocalizationInit::Awake()
{
    if (ready()) return;
    m_lang = Locale::GetLanguage();
    std::shared_ptr<engine::TextFile> table = LoadTable(m_lang);
    if (!table) table = LoadTable(m_lang = "en");
    if (!table) {
        Debug::LogError("Failed to find string table");
        return;
    }
    m_version = int64_t(table->Text().size());
    m_cacheFilename = engine::PlayerFolder() + "/Localisation/" + m_lang + ".txt";
    const int64_t cachedLength = engine::FileSize(m_cacheFilename);
    const bool isCacheLonger = cachedLength > m_version;
    if (isCacheLonger) m_version = cachedLength;
    Localization::Set(m_lang, isCacheLonger ? engine::ReadFile(m_cacheFilename) : table->Text(), false);
    g_ready->m_isReady = true;
}

const bool LocalizationInit::g_described =
    engine::Describe<LocalizationInit>("ZT.LocalizationInit").Set<&LocalizationInit::m_debugLanguage>("debug_language");

}
