#include "screens/shop/gifts/ChestWidget.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "player/Mailbox.h"
#include "player/PlayerResources.h"
#include "player/versus/PlayerRaidData.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "screens/shop/gifts/SkipChestColldownWidget.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTimeWait.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FELayer.h"
#include "ui/shared/PopupDescriptionWidget.h"

using engine::EnumText, engine::Value;
using eState = PlayerStats::MissionChest::eState;

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

const PlayerStats::MissionChest& ChestWidget::FindChest(Chest::eType type)
{
    const PlayerStats& stats = *PlayerData::GetStats();
    return type == Chest::eType::hero_chest ? stats.m_heroChest : stats.m_enemyChest;
}

void ChestWidget::Awake()
{
    m_dd = Get<ZT::Variables>();
    m_skipWidget = GetBelow<SkipChestColldownWidget>(true);
    m_descriptionWidget = GetBelow<PopupDescriptionWidget>(true);
}

void ChestWidget::OnEnable()
{
    const auto layer = GetAbove<ZT::FELayer>();
    if (layer && layer->IsInitialised() && PlayerData::Instance()) Refresh();
}

void ChestWidget::Refresh()
{
    if (!m_dd) Awake();
    const Chest& chest = GetChest();
    m_isBusy = false;
    if (m_type == Chest::eType::hero_chest) m_dd->SetVariable("tier", PlayerData::GetRaidData()->GetChestTier(), false);
    ShowTexts();
    m_dd->SetVariable("state", chest.State, false);
    m_dd->SetVariable("color", EnumText(chest.m_color), false);
    m_dd->SetVariable("target", chest.m_target, false);
    m_dd->SetVariable("count", chest.m_count, false);
    m_dd->SetVariable("cooldown_ts", chest.m_cooldownTS, false);
    StopTasks();
    if (chest.State == eState::ACTIVE)
        m_dd->SetVariable("progress", chest.m_target > 0 ? float(chest.m_count) / float(chest.m_target) : 0.0f, false);
    if (chest.State == eState::COOLDOWN) StartTask(WaitForCooldown());
    m_dd->UpdateVariables();
}

void ChestWidget::ShowTexts()
{
    const bool isHeroes = m_type == Chest::eType::hero_chest;
    const eElement color = GetChest().m_color;
    const std::string kind = isHeroes ? "Heroes" : color == eElement::NUM ? "Enemies" : "Enemies" + EnumText(color);
    m_dd->SetVariable("title", "TEXT_ChestTitle_" + kind, false);
    m_dd->SetVariable("description", "TEXT_ChestDesc_" + kind + (isHeroes ? "New" : ""), false);
}

void ChestWidget::SetBusy()
{
    m_isBusy = true;
    m_dd->SetVariable("state", "BUSY");
}

// What is pressed

void ChestWidget::OnClick()
{
    if (m_isBusy) return;
    switch (GetChest().State) {
    case eState::COOLDOWN: return m_skipWidget->OnShow(m_type, {this, &ChestWidget::OnSkipCooldownClicked});
    case eState::ACTIVE: return m_descriptionWidget->OnShow();
    case eState::COMPLETE: return Collect();
    }
}

void ChestWidget::Collect()
{
    SetBusy();
    const auto request = Request("collectChest");
    request->Submit();
    const eElement color = GetChest().m_color;
    Analytics::Log("chest_collect", Value::NewObject({{"chest_type", EnumText(m_type)},
                                                      {"chest_special", color == eElement::NUM ? "Normal" : EnumText(color)}}));
    WaitFor(request);
}

void ChestWidget::OnSkipCooldownClicked(int gems)
{
    if (m_isBusy || GetChest().State != eState::COOLDOWN) return;
    m_skipGems = gems;
    ResourceCollection cost;
    cost.SetResource(eResourceType::gems, gems);
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::SKIP_CHEST_COOLDOWN, cost, {this, &ChestWidget::OnCanAffordSkip}, true);
}

void ChestWidget::OnCanAffordSkip(bool canAfford)
{
    if (!canAfford || m_isBusy || GetChest().State != eState::COOLDOWN) return;
    SetBusy();
    const auto request = Request("skipChestCooldown");
    request->AddData("gems", m_skipGems);
    request->Submit();
    PlayerData::GetResources()->_SpendResource(eResourceType::gems, m_skipGems);
    Analytics::Log("chest_skip", Value::NewObject({{"chest_type", EnumText(m_type)},
                                                   {"gems", m_skipGems},
                                                   {"currency_type", "gems"},
                                                   {"currency_amount", m_skipGems},
                                                   {"duration_remaining", int(GetChest().m_cooldownTS - Now())}}));
    WaitFor(request);
}

// Requests

std::shared_ptr<GenericServerTransactionLogic> ChestWidget::Request(const char* handler) const
{
    const auto request = std::make_shared<GenericServerTransactionLogic>(handler);
    request->AddData("chest_type", EnumText(m_type));
    return request;
}

void ChestWidget::WaitFor(const std::shared_ptr<GenericServerTransactionLogic>& request)
{
    BusyTransactionDialog::Show(request, {this, [this](TransactionLogic*) { ChestUpdated(); }});
}

engine::Task ChestWidget::WaitForCooldown()
{
    co_await engine::NextFrame(); // whoever refreshes tells the listeners first
    co_await ServerTimeAfter(std::max(GetChest().m_cooldownTS, m_nextUpdateTS));
    if (GetChest().State != eState::COOLDOWN) co_return Refresh();
    m_nextUpdateTS = Now() + UPDATE_PAUSE;
    SetBusy();
    Request("updateChest")->Submit({this, [this](TransactionLogic&) { ChestUpdated(); }});
}

void ChestWidget::ChestUpdated()
{
    if (PlayerData::GetMailbox()->HasMail("chest_collect")) ZT::SendFlowEvent("ON_CHECK_MAIL");
    Refresh();
}

const bool ChestWidget::g_described = engine::Describe<ChestWidget>("ChestWidget")
                                          .Set<&ChestWidget::m_type>("type")
                                          .On<&ChestWidget::OnClick>("OnClick")
                                          .Requires<ZT::Variables>();
