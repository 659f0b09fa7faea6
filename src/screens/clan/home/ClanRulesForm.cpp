#include "screens/clan/home/ClanRulesForm.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/ui/widgets/InputField.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/settings/TextureParams.h"
#include "rules/ClanSign.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/scrolling/ScrollSnapRect.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value;
using eJoinCriteria = ClanData::eJoinCriteria;

static constexpr int TROPHIES_STEP = 200;

static void Limit(engine::InputField& field, int length, bool allowPunctuation)
{
    field.SetFilter([=](const std::string& text, int index, char32_t added) {
        return ZT::StringUtils::ValidateTextInput(text, index, added, length, allowPunctuation, true);
    });
}

static void Trim(engine::InputField& field) { field.SetText(engine::Trimmed(field.Text())); }

void ClanRulesForm::Awake()
{
    Limit(*m_nameEntry, ClanSign::LONGEST_NAME, false);
    Limit(*m_mottoEntry, ClanSign::LONGEST_MOTTO, true);
    m_nameEntry->m_onEndEdit.Add(this, [this](const std::string&) { OnNameEntered(); });
    m_mottoEntry->m_onEndEdit.Add(this, [this](const std::string&) { OnMottoEntered(); });
}

void ClanRulesForm::OnNameEntered() { Trim(*m_nameEntry); }
void ClanRulesForm::OnMottoEntered() { Trim(*m_mottoEntry); }

void ClanRulesForm::ShowWords(const ClanProfile& profile)
{
    m_nameEntry->SetText(profile.m_name);
    m_mottoEntry->SetText(profile.m_motto);
}

void ClanRulesForm::Fill(const Picker& picker, const Value& pages, int page)
{
    picker->GetBelow<ZT::UIGridPopulator>(true)->Populate(pages);
    picker->m_startingPage = page;
    picker->Refresh();
}

void ClanRulesForm::ShowChoices(const ClanProfile& profile)
{
    const Value symbols = Value::NewList(), trophies = Value::NewList(), languages = Value::NewList();
    for (int symbol = 1; symbol <= TextureParams::Instance()->m_numDefaultClanSymbols; ++symbol)
        symbols.Add(Value::NewObject({{"symbol", symbol}}));
    Fill(m_symbolPageSnapper, symbols, profile.m_symbol - 1);

    const Value criteria = Value::NewList(
        {Value::NewObject({{"join_criteria_desc", "TEXT_ClanJoin_Open"}, {"join_criteria", eJoinCriteria::EVERYONE}}),
         Value::NewObject({{"join_criteria_desc", "TEXT_ClanJoin_InviteOnly"}, {"join_criteria", eJoinCriteria::INVITE_ONLY}})});
    Fill(m_joinCriteriaPageSnapper, criteria, profile.m_joinCriteria == eJoinCriteria::INVITE_ONLY);

    for (int needed = 0; needed <= ClanSign::MOST_TROPHIES; needed += TROPHIES_STEP)
        trophies.Add(Value::NewObject({{"num_trophies", needed}}));
    Fill(m_reqTrophiesPageSnapper, trophies, profile.m_reqTrophies / TROPHIES_STEP);

    const std::vector<std::string>& codes = ClientTweakParams::Instance()->m_clanLanguages;
    for (const std::string& code : codes)
        languages.Add(Value::NewObject({{"lang_code", code}, {"lang_name", "TEXT_LanguageName_" + code}}));
    const auto chosen = std::ranges::find(codes, profile.m_languageCode);
    Fill(m_languagesPageSnapper, languages, chosen == codes.end() ? 0 : int(chosen - codes.begin()));
}

ClanProfile ClanRulesForm::Read() const
{
    const std::vector<std::string>& codes = ClientTweakParams::Instance()->m_clanLanguages;
    const size_t language = size_t(m_languagesPageSnapper->GetCurrentPage());
    return {.m_name = m_nameEntry->Text(),
            .m_motto = m_mottoEntry->Text(),
            .m_joinCriteria = m_joinCriteriaPageSnapper->GetCurrentPage() == 0 ? eJoinCriteria::EVERYONE : eJoinCriteria::INVITE_ONLY,
            .m_symbol = m_symbolPageSnapper->GetCurrentPage() + 1,
            .m_reqTrophies = m_reqTrophiesPageSnapper->GetCurrentPage() * TROPHIES_STEP,
            .m_languageCode = language < codes.size() ? codes[language] : ""};
}

const bool ClanRulesForm::g_described = engine::Describe<ClanRulesForm>("ClanRulesForm")
                                            .Set<&ClanRulesForm::m_symbolPageSnapper>("symbols")
                                            .Set<&ClanRulesForm::m_joinCriteriaPageSnapper>("join")
                                            .Set<&ClanRulesForm::m_reqTrophiesPageSnapper>("trophies")
                                            .Set<&ClanRulesForm::m_languagesPageSnapper>("languages")
                                            .Set<&ClanRulesForm::m_nameEntry>("name")
                                            .Set<&ClanRulesForm::m_mottoEntry>("motto")
                                            .On<&ClanRulesForm::OnNameEntered>("OnNameEntered")
                                            .On<&ClanRulesForm::OnMottoEntered>("OnMottoEntered");

void TellRefusedWords(ClanSettingsLogic::eResult result)
{
    const auto tell = [](const char* title, const char* message) { ConfirmationDialog::Instance()->Tell(title, message, "game"); };
    using enum ClanSettingsLogic::eResult;
    switch (result) {
    case NAME_NOT_AVAILABLE: return tell("TEXT_ClanNameNotAvailable", "TEXT_ClanNameAlreadyTaken");
    case NAME_NOT_PERMITTED: return tell("TEXT_ClanNameNotPermitted", "TEXT_CheckClanNameLanguage");
    case MOTTO_NOT_PERMITTED: return tell("TEXT_ClanMottoNotPermitted", "TEXT_CheckClanMottoLanguage");
    default: return;
    }
}
