// The wheel that gives more experience. The server has drawn already: the wheel stops where it says so.
#include "app/ads/AdvertManager.h"
#include "app/GameManager.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/maths/MathUtils.h"
#include "gamedata/base/EconomyParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "report/Analytics.h"
#include "requests/RosterRequests.h"
#include "rules/Feeding.h"
#include "screens/crew/heroes/HeroLeveledUpScreen.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/tween/UITweener.h"

using engine::Value, ZT::UITweener;

static constexpr float FROM_EDGE = 0.005f; // of a segment
static constexpr float SLOWDOWN = 1.25f, LEAST_SPEED = 0.01f;
static constexpr float LEAST_MARKER_SPEED = 0.1f, LEAST_MARKER_SPEED_AT_END = 0.15f; // the marker's ticks don't get slower than that
static const auto& Chances() { return LevelingParams::Instance()->m_bonusXpChances; }
static float DeltaTime() { return engine::World::Current().DeltaTime(); }
static float Wrap(float position) { return position - std::floor(position); }

void HeroLeveledUpScreen::StartWheel(const LevelUpHeroLogic& logic)
{
    m_rerollCost = EconomyParams::Instance()->m_bonusXpRerollCost;
    m_lastBonusPercent = m_initialBonus = logic.XpBonusPercent();
    m_bonusXp = 0;
    m_dd->SetVariable("bonus_xp_percent", m_lastBonusPercent);
    m_dd->SetVariable("bonus_reroll_gem_cost", m_rerollCost);
    PopulateWheel(0, m_initialSpinDelay);
    SetSpinTarget();
    m_dd->SetVariable("state", "busy_bonus_xp");
}

void HeroLeveledUpScreen::PopulateWheel(int lastPercent, float spinDelay)
{
    m_dd->SetVariable("bonus_xp_state", "busy");
    m_minBonusPercent = Feeding::GetLeastBonus(lastPercent);
    const Value segments = Value::NewList();
    const size_t count = Chances().size();
    float start = 0;
    for (size_t i = 0; i < count; ++i) {
        const float end = i + 1 == count ? 1 : start + Chances()[i].m_visualChance;
        segments.Insert(0, Value::NewObject({{"percent", Feeding::GetBonus(Chances()[i], m_minBonusPercent)},
                                             {"cumulative_chance", end},
                                             {"avg_chance", (start + end) / 2},
                                             {"start", start},
                                             {"share", end - start},
                                             {"index", int(i)},
                                             {"reverse_index", int(count - 1 - i)}}));
        start = end;
    }
    m_dd->SetVariable("wheel_segments", segments);
    m_spinTarget = -1;
    StartTask(m_spinning, SpinWheel(spinDelay));
}

// Anywhere within the segments that show what was drawn.
void HeroLeveledUpScreen::SetSpinTarget()
{
    m_isLastBonusSegment = false;
    float runStart = 0, end = 0;
    int shown = -1;
    const size_t count = Chances().size();
    for (size_t i = 0; i < count; ++i) {
        const int percent = Feeding::GetBonus(Chances()[i], m_minBonusPercent);
        if (percent > m_lastBonusPercent) break;
        if (percent != shown) runStart = end;
        shown = percent;
        m_isLastBonusSegment = i + 1 == count;
        end = m_isLastBonusSegment ? 1 : end + Chances()[i].m_visualChance;
    }
    m_spinTarget = std::max(0.0f, engine::World::Current().GetRandom().Range(runStart + FROM_EDGE, std::max(runStart, end - FROM_EDGE)));
    float segmentEnd = 0;
    size_t target = 0;
    while (target + 1 < count && (segmentEnd += Chances()[target].m_visualChance) <= m_spinTarget) ++target;
    m_dd->SetVariable("wheel_target_segment", int(target));
}

void HeroLeveledUpScreen::TurnTo(float position, float speed, float leastSpeed)
{
    constexpr float PEGS = 24; // that the marker slips over
    const auto pegAt = [](float turn) { return int(Wrap(turn) * PEGS); };
    const auto sounds = SoundManager2D::Instance();
    if (sounds && pegAt(position) != pegAt(m_bonusWheel->LocalRotation().EulerAngles().z / 360)) sounds->PlaySound("tick");
    m_bonusWheel->SetLocalRotation(engine::Quaternion::Euler({0, 0, position * 360}));
    m_wheelMarkerTween->duration = m_defaultMarkerDuration / std::max(leastSpeed, speed);
}

engine::Task HeroLeveledUpScreen::SpinWheel(float spinDelay)
{
    if (spinDelay > 0) co_await engine::Seconds(spinDelay);
    m_wheelMarkerTween->style = UITweener::Style::Loop;
    m_wheelMarkerTween->SetEnabled(true);
    float speed = 0, position = Wrap(m_bonusWheel->LocalRotation().EulerAngles().z / 360);
    for (float time = 0; time < m_spinUpTime + m_idleSpinTime || m_spinTarget < 0; time += DeltaTime()) {
        if (time < m_spinUpTime) speed = std::min(1.0f, speed + DeltaTime() / m_spinUpTime);
        position = Wrap(position - speed * DeltaTime());
        TurnTo(position, speed, LEAST_MARKER_SPEED);
        co_await engine::NextFrame();
    }
    co_await SlowDown(position);
    m_wheelMarkerTween->style = UITweener::Style::Once;
    OfferChoice();
}

engine::Task HeroLeveledUpScreen::SlowDown(float position)
{
    float remaining = position - m_spinTarget;
    while (remaining < m_minSpinDown) ++remaining;
    while (remaining > 0) {
        const float slow = ZT::MathUtils::InverseLerp(1, 0, remaining * SLOWDOWN), speed = 1 - slow * slow;
        remaining = std::max(0.0f, remaining - std::max(speed, LEAST_SPEED) * DeltaTime());
        TurnTo(m_spinTarget + remaining, speed, LEAST_MARKER_SPEED_AT_END);
        // The marker's last tick ends as the wheel stops.
        UITweener& marker = *m_wheelMarkerTween;
        const float left = remaining / ((speed + LEAST_SPEED) * 0.5f);
        if (marker.duration > left) marker.style = UITweener::Style::Once;
        if (marker.style == UITweener::Style::Once) marker.duration = left / std::max(0.01f, 1 - marker.tweenFactor());
        co_await engine::NextFrame();
    }
}

void HeroLeveledUpScreen::OfferChoice()
{
    const auto adverts = AdvertManager::Instance();
    const bool isAdvertThere =
        (adverts && adverts->IsRewardedVideoAvailable()) || ClientTweakParams::Instance()->m_enableAdUnavailableDebug;
    m_dd->SetVariable("advert_state", !m_canWatchAdvert ? "off" : isAdvertThere ? "Available" : "Unavailable");
    m_dd->SetVariable("next_min_bonus_xp_percent", m_lastBonusPercent + LevelingParams::Instance()->m_minBonusXpPercentIncrease);
    m_bonusXp += m_heroData->m_xp - m_upgradedHeroData.m_xp;
    m_dd->SetVariable("bonus_xp_amount", m_bonusXp);
    m_upgradedHeroData.m_xp = m_heroData->m_xp;
    m_dd->SetVariable("bonus_xp_state", m_isLastBonusSegment || m_heroData->IsMaxLevel() ? "accept_only" : "choice");
}

void HeroLeveledUpScreen::UpdateHeroWithBonusXp()
{
    StartTask(DripFeedXp(m_upgradedHeroData.m_xp));
    m_dd->SetVariable("training_xp_buff_enabled", false); // what is shown now has it all
    ShowChanges();
}

// Once more

void HeroLeveledUpScreen::Reroll(int gems)
{
    const auto request = std::make_shared<RerollLevelUpBonusLogic>(*m_heroData, gems);
    request->Submit({this, &HeroLeveledUpScreen::OnRerolled});
    m_lastRerollWasAdvert = gems == 0;
    ++(m_lastRerollWasAdvert ? m_numAdRerolls : m_numGemRerolls);
    PopulateWheel(m_lastBonusPercent, 0);
}

void HeroLeveledUpScreen::RerollBonusGems()
{
    ResourceCollection cost;
    cost.SetResource(eResourceType::gems, m_rerollCost);
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::BONUS_XP_REROLL, cost, {this, &HeroLeveledUpScreen::OnCanAffordReroll},
                               true);
}

void HeroLeveledUpScreen::OnCanAffordReroll(bool canAfford)
{
    if (canAfford && !m_spinning) Reroll(m_rerollCost);
}

void HeroLeveledUpScreen::RerollBonusAdvert()
{
    if (!m_canWatchAdvert || m_isAdvertAwaited || m_spinning) return;
    m_isAdvertAwaited = true;
    AdvertManager::Instance()->ShowRewardedVideo({this, &HeroLeveledUpScreen::OnAdvertAnswered}, "XP Wheel");
}

// A video that was closed early may answer much later, when nobody waits any more.
void HeroLeveledUpScreen::OnAdvertAnswered(bool isWatched)
{
    if (!std::exchange(m_isAdvertAwaited, false)) return Debug::LogError("Duplicate ShowRewardedVideo callback", this);
    if (m_hasExited) return Debug::LogError("RerollBonusAdvert ShowRewardedVideo callback after exit screen", this);
    m_lastAdvertWasSuccessful = isWatched;
    if (!isWatched) {
        if (AdvertManager::Instance()->IsRewardedVideoAvailable() || !ClientTweakParams::Instance()->m_enableAdUnavailableDebug)
            return ConfirmationDialog::Instance()->Tell("", "TEXT_AdvertUnavailableMessage");
        ++m_wheelRerollsFree;
    }
    m_canWatchAdvert = false;
    Reroll(0);
}

void HeroLeveledUpScreen::OnRerolled(TransactionLogic& logic)
{
    m_lastBonusPercent = static_cast<RerollLevelUpBonusLogic&>(logic).XpBonusPercent();
    m_dd->SetVariable("bonus_xp_percent", m_lastBonusPercent);
    if (m_lastRerollWasAdvert && m_lastAdvertWasSuccessful)
        Analytics::Log("ad_watched", Value::NewObject({{"ad_reward_amount", m_lastBonusPercent}, {"reward", "XP Wheel"}}));
    SetSpinTarget();
}
