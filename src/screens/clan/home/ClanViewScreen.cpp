#include "screens/clan/home/ClanViewScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/ui/widgets/InputField.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/PlayerRaidData.h"
#include "requests/ClanEntryRequests.h"
#include "screens/clan/home/ClanRows.h"
#include "screens/clan/home/JoinClan.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/UiUtils.h"

using engine::Value;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

void ClanViewScreen::Start()
{
    m_requestJoinMsgEntry->SetFilter([](const std::string& text, int index, char32_t added) {
        constexpr int LONGEST = 65;
        return ZT::StringUtils::ValidateTextInput(text, index, added, LONGEST, true, true);
    });
}

void ClanViewScreen::Init(int clanId, const std::string& name, const std::string& ownerName, int numMembers, int symbol, int score,
                          int titan, const std::string& joinCriteria)
{
    m_clanId = clanId;
    m_dd->SetVariable("clan_id", clanId);
    m_dd->SetVariable("name", name);
    m_dd->SetVariable("owner_name", ownerName);
    m_dd->SetVariable("num_members", numMembers);
    m_dd->SetVariable("symbol", symbol);
    m_dd->SetVariable("score", score);
    m_dd->SetVariable("titan", titan);
    m_dd->SetVariable("type", ClanJoinText(joinCriteria == "E"));
    m_dd->SetVariable("motto", "");
    m_dd->SetVariable("show_request_dialog", false);
    SetJoinState(joinCriteria == "E");
    if (Clan().TryGetClanData(clanId)) return ShowData();
    m_dd->SetVariable("state", "BUSY");
    m_memberList->Populate(Value::NewList());
    std::make_shared<GetClanDataLogic>(clanId)->Submit({this, [this, clanId](TransactionLogic&) {
                                                            if (clanId == m_clanId) ShowData(); // else it shows another one by now
                                                        }});
}

void ClanViewScreen::SetJoinState(bool isOpen)
{
    const auto state = [&] {
        if (Clan().IsPlayerInClan()) return "CannotJoin";
        if (isOpen) return "CanJoin";
        return Clan().HasInviteRequestPending(m_clanId) ? "RequestSent" : "CanRequestJoin";
    };
    m_dd->SetVariable("join_state", state());
}

void ClanViewScreen::ShowData()
{
    m_dd->SetVariable("state", "READY");
    const auto clan = Clan().TryGetClanData(m_clanId);
    m_requiredTrophies = clan ? clan->m_reqTrophies : 0;
    if (clan) ShowClan(*clan);
}

void ClanViewScreen::ShowClan(const ClanData& clan)
{
    const bool isOpen = clan.m_joinCriteria == ClanData::eJoinCriteria::EVERYONE;
    m_dd->SetVariable("owner_name", clan.GetOwnerName());
    m_dd->SetVariable("num_members", int(clan.m_members.size()));
    m_dd->SetVariable("score", clan.m_score);
    m_dd->SetVariable("type", ClanJoinText(isOpen));
    m_dd->SetVariable("motto", clan.m_motto);
    m_dd->SetVariable("req_trophies", clan.m_reqTrophies);
    m_dd->SetVariable("lang_code", clan.m_languageCode);
    m_dd->SetVariable("symbol", clan.m_symbol);
    m_dd->SetVariable("titan", int(std::floor(clan.m_titanDifficulty)));
    SetJoinState(isOpen);
    m_memberList->Populate(Value::NewList(clan.m_members));
    ZT::UiUtils::ForceRebuildLayoutImmediate(engine::RectTransform::Of(*m_memberList));
}

// Who isn't is told what is missing.
bool ClanViewScreen::IsGoodEnough() const
{
    if (m_dd->GetString("state", "") != "READY") return false; // what it asks for isn't known yet
    const int trophies = PlayerData::GetRaidData()->Score();
    if (trophies >= m_requiredTrophies) return true;
    const std::string missing = ZT::Localization::Format(
        "TEXT_NotEnoughTrophiesToJoinClan", ZT::StringUtils::GetNiceNumber(m_requiredTrophies), ZT::StringUtils::GetNiceNumber(trophies));
    ConfirmationDialog::Instance()->Tell("TEXT_JoinClanFailedTitle", missing);
    return false;
}

void ClanViewScreen::OnJoinClan()
{
    if (!IsGoodEnough()) return;
    JoinClan(m_clanId, [] {
        ZT::SendFlowEvent("ON_BACK", "overlay");
        ZT::SendFlowEvent("ON_JOIN_CLAN", "game");
    });
}

void ClanViewScreen::OnShowRequestDialog()
{
    if (IsGoodEnough()) m_dd->SetVariable("show_request_dialog", true);
}

void ClanViewScreen::OnHideRequestDialog() { m_dd->SetVariable("show_request_dialog", false); }

void ClanViewScreen::OnBackButton()
{
    m_dd->GetBool("show_request_dialog", false) ? OnHideRequestDialog() : ZT::SendFlowEvent("ON_BACK", ZT::FlowStackOf(Owner()));
}

void ClanViewScreen::OnSendJoinRequest()
{
    std::string message(engine::Trimmed(m_requestJoinMsgEntry->Text()));
    if (message.empty()) message = ZT::Localization::Get("TEXT_Clan_RequestDefaultMsg");
    std::make_shared<RequestClanInviteLogic>(m_clanId, message)->Submit();
    m_dd->SetVariable("join_state", "RequestSent");
    OnHideRequestDialog();
    Clan().StoreInviteRequest(m_clanId);
}

const bool ClanViewScreen::g_described = engine::Describe<ClanViewScreen>("ClanViewScreen")
                                             .Set<&ClanViewScreen::m_memberList>("members")
                                             .Set<&ClanViewScreen::m_requestJoinMsgEntry>("message")
                                             .On<&ClanViewScreen::OnJoinClan>("OnJoinClan")
                                             .On<&ClanViewScreen::OnShowRequestDialog>("OnShowRequestDialog")
                                             .On<&ClanViewScreen::OnHideRequestDialog>("OnHideRequestDialog")
                                             .On<&ClanViewScreen::OnSendJoinRequest>("OnSendJoinRequest")
                                             .On<&ClanViewScreen::OnBackButton>("OnBackButton")
                                             .Requires<ZT::Variables>();

void ViewClan::OnViewClan()
{
    const ZT::Variables& shown = *GetAbove<ZT::Variables>();
    ClanViewScreen::OpenOn("overlay", shown.GetInt(m_clanIdVariable, -1), shown.GetString(m_clanNameVariable, ""),
                           shown.GetString(m_ownerNameVariable, ""), shown.GetInt(m_numMembersVariable, -1),
                           shown.GetInt(m_symbolVariable, -1), shown.GetInt(m_scoreVariable, -1), shown.GetInt(m_titanVariable, 0),
                           shown.GetString(m_joinCriteriaVariable, ""));
}

void ViewClan::OnViewClanBasic()
{
    const ZT::Variables& shown = *GetAbove<ZT::Variables>();
    ClanViewScreen::OpenOn("overlay", shown.GetInt(m_clanIdVariable, -1), shown.GetString(m_clanNameVariable, ""),
                           shown.GetInt(m_symbolVariable, -1));
}

const bool ViewClan::g_described = engine::Describe<ViewClan>("ViewClan")
                                       .Set<&ViewClan::m_clanIdVariable>("clan_id")
                                       .Set<&ViewClan::m_clanNameVariable>("name")
                                       .Set<&ViewClan::m_ownerNameVariable>("owner_name")
                                       .Set<&ViewClan::m_numMembersVariable>("num_members")
                                       .Set<&ViewClan::m_symbolVariable>("symbol")
                                       .Set<&ViewClan::m_scoreVariable>("score")
                                       .Set<&ViewClan::m_titanVariable>("titan")
                                       .Set<&ViewClan::m_joinCriteriaVariable>("join_criteria")
                                       .On<&ViewClan::OnViewClan>("OnViewClan")
                                       .On<&ViewClan::OnViewClanBasic>("OnViewClanBasic");
