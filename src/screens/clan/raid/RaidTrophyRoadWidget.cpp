#include "screens/clan/raid/RaidTrophyRoadWidget.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/ui/canvas/Canvas.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "player/versus/PlayerRaidData.h"
#include "ui/lists/ItemTypes.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/variables/FsmVariableUtils.h"

using engine::RectTransform, engine::Vector2, ZT::Variables;

// What stands at the road

RaidTrophyRoadItem::eState RaidTrophyRoadItem::GetState(int tier) const
{
    return Tier == tier ? eState::CURRENT : Tier < tier ? eState::PASSED : eState::LOCKED;
}

void RaidTrophyRoadItem::Init(int thisTier, int currentTier, int trophyTarget, float x)
{
    Tier = thisTier;
    m_fsm = Get<engine::Graph>();
    UpdateState(currentTier);
    m_fsm->SetState(engine::EnumText(m_state));
    m_dd = Get<Variables>();
    m_dd->SetVariable("tier", thisTier);
    m_dd->SetVariable("target", trophyTarget);
    RectTransform& place = RectTransform::Of(*this);
    place.SetAnchors({x, 0.5f}, {x, 0.5f});
    place.SetAnchoredPosition({});
}

void RaidTrophyRoadItem::UpdateState(int newTier)
{
    m_state = GetState(newTier);
    ZT::FsmVariableUtils::SetVaraibleFromObject(*m_fsm, "state", engine::EnumText(m_state));
}

Vector2 RaidTrophyRoadItem::GetAnchorPosition() const { return RectTransform::Of(*this).AnchorMin(); }

void RaidTrophyRoadChest::Init(int level, const RaidParams::RewardTierDefinition& tier, int currentTier, float x)
{
    RaidTrophyRoadItem::Init(level, currentTier, tier.m_trophyTarget, x);
}

void RaidTrophyRoadBounty::Init(int tierLevel, const RaidParams::BountyTierDefinition& tier, int currentTier, float x)
{
    RaidTrophyRoadItem::Init(tierLevel, currentTier, tier.m_trophyTarget, x);
    m_dd->SetVariable("metal", tier.m_metal);
}

// The road

void RaidTrophyRoadWidget::Init()
{
    constexpr const char* SHOWN = "raid_score";
    const int score = PlayerData::GetRaidData()->Score(), shown = ZT::PerPlayerPrefs::GetInt(SHOWN, -1);
    ZT::PerPlayerPrefs::SetInt(SHOWN, score);
    Init(shown < 0 ? score : shown, score);
}

// A road needs two chests to lead from one to the other.
void RaidTrophyRoadWidget::Init(int trophies, int targetTropies)
{
    const RaidParams& params = *RaidParams::Instance();
    const auto& chests = params.m_chestTiers;
    const auto& bounties = params.m_bountyTiers;
    const bool isRoad = chests.size() >= 2 && !bounties.empty();
    Stop(m_progress);
    Owner().SetActive(isRoad);
    if (!isRoad) return;

    m_dd = Get<Variables>();
    int chestTier = -1, bountyTier = -1;
    CreateItems(m_chests, m_chestTemplate, chests.size());
    CreateItems(m_bounties, m_bountyTemplate, bounties.size() - 1);
    Measure();
    const int currentChest = params.GetChestTier(trophies), currentBounty = params.GetBountyTier(trophies);
    for (size_t i = 0; i < chests.size(); ++i) m_chests[i]->Init(int(i), chests[i], currentChest, m_segmentWidth * float(i) / m_roadWidth);
    for (size_t i = 1; i < bounties.size(); ++i)
        m_bounties[i - 1]->Init(int(i), bounties[i], currentBounty, GetTrophyAnchorPosition(bounties[i].m_trophyTarget).x);
    ShowCount(trophies, chestTier, bountyTier);
    const int change = targetTropies - trophies;
    m_dd->SetVariable("change", fmt::format("{:+}", change));
    m_dd->SetVariable("change_state", change > 0 ? "WON" : change < 0 ? "LOST" : "NONE");
    PlaceOnRoad(*m_progressArrow, GetTrophyAnchorPosition(trophies));
    MoveRoad(-GetRoadPosition(currentChest));
    if (trophies != targetTropies) StartTask(m_progress, UpdateProgress(trophies, targetTropies));
}

template <class T>
void RaidTrophyRoadWidget::CreateItems(std::vector<engine::Ref<T>>& items, const engine::Ref<engine::SceneObject>& original,
                                       size_t count) const
{
    ZT::HideTemplate(original);
    while (items.size() < count) items.push_back(engine::World::Current().InstantiateAsleep(*original, &m_road->Owner()).template Get<T>());
    for (size_t i = 0; i < items.size(); ++i) items[i]->Owner().SetActive(i < count);
    m_progressArrow->Owner().SetSiblingIndex(int(m_road->Owner().ChildCount()) - 1); // it drives past all of them
}

void RaidTrophyRoadWidget::Measure()
{
    m_screenWidth = GetAbove<engine::Canvas>()->Root().GetRect().Size().x;
    m_chestWidth = RectTransform::Of(*m_chests.front()).Size().x;
    m_segmentWidth = m_screenWidth - m_chestWidth;
    m_roadWidth = m_segmentWidth * float(RaidParams::Instance()->m_chestTiers.size() - 1);
    m_road->SetSizeAlong(engine::eAxis::Horizontal, m_roadWidth);
}

void RaidTrophyRoadWidget::PlaceOnRoad(RectTransform& item, Vector2 anchor) const
{
    item.SetAnchors(anchor, anchor);
    item.SetAnchoredPosition({});
}

void RaidTrophyRoadWidget::MoveRoad(float x) const { m_road->SetLocalPosition({x, 0, 0}); }

// Between two chests it lies where the trophies lie between their targets.
Vector2 RaidTrophyRoadWidget::GetTrophyAnchorPosition(int trophies) const
{
    const auto& tiers = RaidParams::Instance()->m_chestTiers;
    const size_t tier = size_t(RaidParams::Instance()->GetChestTier(trophies));
    if (tier + 1 >= tiers.size()) return m_chests[tiers.size() - 1]->GetAnchorPosition();
    const float share =
        ZT::MathUtils::InverseLerp(float(tiers[tier].m_trophyTarget), float(tiers[tier + 1].m_trophyTarget), float(trophies));
    return Lerp(m_chests[tier]->GetAnchorPosition(), m_chests[tier + 1]->GetAnchorPosition(), share);
}

float RaidTrophyRoadWidget::GetRoadPosition(int chestTier) const
{
    const int last = int(RaidParams::Instance()->m_chestTiers.size()) - 2;
    return m_segmentWidth * (0.5f + float(std::min(chestTier, last)));
}

// The tiers are those on show.
void RaidTrophyRoadWidget::ShowCount(int trophies, int& chestTier, int& bountyTier)
{
    const RaidParams& params = *RaidParams::Instance();
    m_dd->SetVariable("trophies", trophies);
    if (const int tier = params.GetChestTier(trophies); std::exchange(chestTier, tier) != tier) {
        m_dd->SetVariable("chest_tier", tier);
        for (const auto& chest : m_chests) chest->UpdateState(tier);
    }
    if (const int tier = params.GetBountyTier(trophies); std::exchange(bountyTier, tier) != tier) {
        m_dd->SetVariable("metal_per_enemy", params.m_bountyTiers[size_t(tier)].m_metal);
        for (const auto& bounty : m_bounties) bounty->UpdateState(tier);
    }
}

engine::Task RaidTrophyRoadWidget::UpdateProgress(int trophies, int targetTropies)
{
    constexpr float SPEED = 0.5f; // of the whole way, each second
    const RaidParams& params = *RaidParams::Instance();
    co_await engine::Until([] { return !ZT::FEScreenManager::Instance()->IsTransitioning(); });
    co_await engine::Seconds(m_animationStartDelay);
    const Vector2 fromAnchor = m_progressArrow->AnchorMin(), toAnchor = GetTrophyAnchorPosition(targetTropies);
    const float fromRoad = m_road->LocalPosition().x, toRoad = -GetRoadPosition(params.GetChestTier(targetTropies));
    int chestTier = params.GetChestTier(trophies), bountyTier = params.GetBountyTier(trophies);
    for (float way = 0; way < 1;) {
        way = ZT::MathUtils::MoveTowards(way, 1, engine::World::Current().DeltaTime() * SPEED);
        PlaceOnRoad(*m_progressArrow, Lerp(fromAnchor, toAnchor, way));
        MoveRoad(engine::Lerp(fromRoad, toRoad, way));
        ShowCount(int(engine::Lerp(float(trophies), float(targetTropies), way)), chestTier, bountyTier);
        co_await engine::NextFrame();
    }
}

const bool RaidTrophyRoadItem::g_described =
    engine::Describe<RaidTrophyRoadItem>("RaidTrophyRoadItem").Requires<Variables>().Requires<engine::Graph>();
const bool RaidTrophyRoadChest::g_described = engine::Describe<RaidTrophyRoadChest>("RaidTrophyRoadChest");
const bool RaidTrophyRoadBounty::g_described = engine::Describe<RaidTrophyRoadBounty>("RaidTrophyRoadBounty");
const bool RaidTrophyRoadWidget::g_described = engine::Describe<RaidTrophyRoadWidget>("RaidTrophyRoadWidget")
                                                   .Set<&RaidTrophyRoadWidget::m_road>("road")
                                                   .Set<&RaidTrophyRoadWidget::m_progressArrow>("arrow")
                                                   .Set<&RaidTrophyRoadWidget::m_chestTemplate>("chest")
                                                   .Set<&RaidTrophyRoadWidget::m_bountyTemplate>("bounty")
                                                   .Set<&RaidTrophyRoadWidget::m_animationStartDelay>("delay")
                                                   .Requires<Variables>();
