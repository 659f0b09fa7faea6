#include "screens/clan/home/FindCreateClanScreen.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/InputField.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/ResourceCollection.h"
#include "player/clan/PlayerClanData.h"
#include "rules/ClanSign.h"
#include "screens/clan/home/ClanRulesForm.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/GenericServerTransactionLogic.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value;

void FindCreateClanScreen::Awake()
{
    m_dd = Get<ZT::Variables>();
    m_form = GetBelow<ClanRulesForm>(true);
    m_searchEntry->SetFilter([](const std::string& text, int index, char32_t added) {
        return ZT::StringUtils::ValidateTextInput(text, index, added, ClanSign::LONGEST_NAME, false, true);
    });
    m_searchEntry->m_onEnter.Add(this, &FindCreateClanScreen::OnSearchClicked);
}

void FindCreateClanScreen::OnTransitionInStarted()
{
    m_form->ShowChoices({.m_symbol = 1});
    m_dd->SetVariable("gem_cost", EconomyParams::Instance()->m_createClanGemCost);
    OnJoinTab();
    ShowRecruitingClans(true);
    ZT::WhileShown(this, PlayerData::GetClanData()->m_playerUpdatedEvents, &FindCreateClanScreen::OnPlayerUpdated);
}

// Who has knocked is let in while he looks at others. Who joins by himself is led there by what he has pressed.
void FindCreateClanScreen::OnPlayerUpdated()
{
    const PlayerClanData& clan = *PlayerData::GetClanData();
    if (!clan.HasInviteRequestPending(clan.GetClanId())) return;
    ZT::SendFlowEvent("ON_BACK", "overlay");
    ZT::SendFlowEvent("ON_JOIN_CLAN", "game");
}

void FindCreateClanScreen::OnJoinTab() { m_dd->SetVariable("tab", "Join"); }
void FindCreateClanScreen::OnCreateTab() { m_dd->SetVariable("tab", "Create"); }

// Finding one

void FindCreateClanScreen::ShowRecruitingClans(bool mayAsk)
{
    const auto clans = ServerDataBucketController::Instance()->GetBucket("clans.recruiting");
    const bool isKnown = clans && clans->IsDataValid();
    m_dd->SetVariable("is_busy", !isKnown && mayAsk);
    if (isKnown || !mayAsk) return ShowClans(isKnown ? clans->GetObject("clans") : Value());
    ShowClans({});
    std::make_shared<GenericServerTransactionLogic>("getRecruitingClans")->Submit({this, [this](TransactionLogic&) {
                                                                                       ShowRecruitingClans(false);
                                                                                   }});
}

void FindCreateClanScreen::ShowClans(const Value& clans)
{
    m_clanPopulator->Populate(clans);
    m_dd->SetVariable("num_clans", clans.Size());
}

void FindCreateClanScreen::OnSearchClicked()
{
    if (m_searchEntry->Text().empty()) return;
    m_dd->SetVariable("is_busy", true);
    std::make_shared<FindClanByNameLogic>(m_searchEntry->Text())
        ->Submit({this, [this](TransactionLogic& logic) {
                      m_dd->SetVariable("is_busy", false);
                      if (logic.HasSucceded()) ShowClans(static_cast<FindClanByNameLogic&>(logic).GetClanDatas());
                  }});
}

// Founding one

void FindCreateClanScreen::Create(bool rejectBadWords)
{
    const ResourceCollection cost{{{eResourceType::gems, EconomyParams::Instance()->m_createClanGemCost}}};
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::BUY_SUMMON, cost, {this, [this, rejectBadWords](bool canAfford) {
                                                                                       if (canAfford) SendProfile(rejectBadWords);
                                                                                   }});
}

void FindCreateClanScreen::SendProfile(bool rejectBadWords)
{
    std::make_shared<CreateClanLogic>(m_form->Read(), rejectBadWords)->Submit({this, &FindCreateClanScreen::CreateClanCallback});
    ZT::SendFlowEvent("ON_CREATE_CLAN");
}

void FindCreateClanScreen::CreateClanCallback(TransactionLogic& logic)
{
    const auto result = static_cast<CreateClanLogic&>(logic).GetResult();
    if (result == CreateClanLogic::eResult::SUCCESS) return ZT::SendFlowEvent("ON_SUCCESS");
    StartTask(TellFailure(result));
}

engine::Task FindCreateClanScreen::TellFailure(CreateClanLogic::eResult result)
{
    using enum CreateClanLogic::eResult;
    ZT::SendFlowEvent("ON_FAILED");
    co_await engine::Until([] { return !ZT::FEScreenManager::Instance()->IsTransitioning(); });
    if (result != NAME_NEEDS_CONFIRM && result != MOTTO_NEEDS_CONFIRM) co_return TellRefusedWords(result);
    const auto answer = [this](bool yes) {
        if (yes) Create(false);
    };
    ConfirmationDialog::Instance()->Ask("TEXT_AreYouSure", "TEXT_ClanConfirmMottoLanguage", "TEXT_Confirm", "TEXT_Back", "game",
                                        {this, answer});
}

const bool FindCreateClanScreen::g_described = engine::Describe<FindCreateClanScreen>("FindCreateClanScreen")
                                                   .Set<&FindCreateClanScreen::m_clanPopulator>("clans")
                                                   .Set<&FindCreateClanScreen::m_searchEntry>("search")
                                                   .On<&FindCreateClanScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                   .On<&FindCreateClanScreen::OnJoinTab>("OnJoinTab")
                                                   .On<&FindCreateClanScreen::OnCreateTab>("OnCreateTab")
                                                   .On<&FindCreateClanScreen::OnSearchClicked>("OnSearchClicked")
                                                   .On<&FindCreateClanScreen::OnCreateClicked>("OnCreateClicked")
                                                   .Requires<ZT::Variables>();
