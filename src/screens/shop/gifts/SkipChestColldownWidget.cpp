#include "screens/shop/gifts/SkipChestColldownWidget.h"
#include "engine/core/Describe.h"
#include "rules/SkipPrice.h"
#include "screens/shop/gifts/ChestWidget.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

static engine::Ref<engine::SceneObject> Selected() { return ZT::FEScreenManager::Instance()->currentSelectedSceneObject(); }

void SkipChestColldownWidget::Awake() { m_dd = Get<ZT::Variables>(); }

void SkipChestColldownWidget::OnShow(PlayerStats::MissionChest::eType chest, Callback skipCallback)
{
    m_chest = chest;
    m_skipCallback = std::move(skipCallback);
    m_selection = Selected();
    Owner().SetActive(true);
    Populate();
}

void SkipChestColldownWidget::Populate()
{
    const double end = ChestWidget::FindChest(m_chest).m_cooldownTS, now = ServerTime::GetCurrentTimeInSeconds();
    if (end <= now) return Owner().SetActive(false);
    m_gems = GetSkipPrice(EconomyParams::eTimerType::ChestCooldown, end, now);
    m_dd->SetVariable("gems", m_gems);
}

void SkipChestColldownWidget::Update()
{
    Populate();
    const auto selected = Selected();
    if (selected != m_selection && (!selected || !selected->IsBelow(Owner()))) ZT::FEScreenManager::Instance()->CloseNote(*this);
}

void SkipChestColldownWidget::OnSkipClicked()
{
    Owner().SetActive(false);
    m_skipCallback(m_gems);
}

const bool SkipChestColldownWidget::g_described = engine::Describe<SkipChestColldownWidget>("SkipChestColldownWidget")
                                                      .On<&SkipChestColldownWidget::OnTransitionInStarted>("OnTransitionInStarted")
                                                      .On<&SkipChestColldownWidget::OnSkipClicked>("OnSkipClicked")
                                                      .Requires<ZT::Variables>();
