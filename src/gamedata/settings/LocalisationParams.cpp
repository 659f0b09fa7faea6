#include "gamedata/settings/LocalisationParams.h"
#include "engine/content/TextFile.h"
#include "engine/core/Describe.h"
#include "engine/storage/Files.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/ByteReader.h"
#include "foundation/text/Locale.h"
#include <filesystem>

using ZT::Locale, ZT::Localization;

void LocalisationParams::ClearEmptyIds()
{
    const Locale::Languages usual;
    m_supportedLanguages = usual.m_codes;
    m_languageNames = usual.m_names;
}

void LocalisationParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("supported_languages", m_supportedLanguages);
    serialiser.Serialise("language_names", m_languageNames);
    if (serialiser.IsReading())
        ReadTexts(serialiser);
    else
        WriteTexts(serialiser);
}

void LocalisationParams::ReadTexts(ZT::DictSerialiser& serialiser) const
{
    Locale::SetSupportedLanguages(m_supportedLanguages, m_languageNames);
    const std::string language = Locale::GetLanguage();
    const engine::Value table = serialiser.GetHashtable()[language];
    Localization::Texts texts;
    for (const auto [key, text] : table.Entries()) texts.emplace(key, text.AsText());
    Localization::Set(language, std::move(texts), true);
}

void LocalisationParams::WriteTexts(ZT::DictSerialiser& serialiser) const
{
    ZT::Assert::Throw(m_supportedLanguages.size() == m_languageNames.size(), "supported languages and names need to match");
    engine::World& world = engine::World::Current();
    for (const std::string& file : engine::ListFiles(world.Options().content + "/texts", "*.txt")) {
        const std::string language = std::filesystem::path(file).stem();
        const Localization::Texts texts = ZT::ByteReader::Open(file).ReadDictionary();
        std::map<std::string, std::string> inOrder(texts.begin(), texts.end());
        serialiser.Serialise(language, inOrder);
        for (const auto& table : world.FindAll<ICheckLocalisation>(true)) table->CheckLocalisation(language, texts);
    }
}

const bool LocalisationParams::g_described = engine::Describe<LocalisationParams>("LocalisationParams");
