#include "screens/crew/heroes/HeroLeveledUpScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/ui/Texts.h"
#include "foundation/text/Localization.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerStats.h"
#include "player/Lessons.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "requests/RosterRequests.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/HeroLevelUpScreen.h"
#include "screens/crew/heroes/XpBar.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/tween/UITweener.h"
#include <fmt/ranges.h>

using engine::EnumText, engine::Value, ZT::Localization;

static constexpr float DRIP_SPEED = 2, SKIP_SPEED = 20; // in how many parts of a second one hero's experience runs in
static constexpr float SKIPPED_CLIP_SPEED = 10;

static RosterData& Roster() { return *PlayerData::GetRoster(); }
static void PlaySound(const std::string& sound)
{
    if (const auto sounds = SoundManager2D::Instance(); sounds && !sound.empty()) sounds->PlaySound(sound);
}
static int TotalXp(const RosterHero& hero)
{
    return LevelingParams::Instance()->GetRarityDef(hero.GetRarity())->GetTotalXp(hero.m_ascension);
}

void HeroLeveledUpScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_fsm = Get<engine::Graph>();
    for (const auto& place : m_feederPanelRoot->Children())
        if (const auto panel = place->GetBelow<ZT::Variables>(true))
            m_feederPanels.push_back({panel, panel->GetTransform().LocalPosition()});
    m_defaultMarkerDuration = m_wheelMarkerTween->duration;
    m_wheelMarkerTween->SetEnabled(false);
}

void HeroLeveledUpScreen::OnTransitionInStarted()
{
    ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &HeroLeveledUpScreen::ShowGems);
    ShowGems();
}

void HeroLeveledUpScreen::ShowGems() { m_dd->SetVariable("gems", PlayerData::GetResources()->GetResource(eResourceType::gems)); }

// What will come

void HeroLeveledUpScreen::Init(RosterData::HeroPtr heroData, const RosterData::Heroes& feeders, bool hasXpBuff, bool hasSpecialChanceBuff)
{
    Stop(m_feeding); // what was waited for before
    Stop(m_spinning);
    m_heroData = std::move(heroData);
    m_feeders = feeders;
    m_hasXpBuff = hasXpBuff;
    m_hasSpecialChanceBuff = hasSpecialChanceBuff;
    m_skip = m_isSent = m_hasExited = m_isAdvertAwaited = false;
    m_canWatchAdvert = !Lessons::Current().IsLessonRunning();
    m_wheelRerollsFree = m_numAdRerolls = m_numGemRerolls = m_lastBonusPercent = m_initialBonus = 0;
    m_bonusWheelUnavailable = PlayerData::GetLevel() < ClientTweakParams::Instance()->m_xpWheelUnlockPlayerLevel;
    const RosterHero& hero = *m_heroData;
    m_heroStartLevel = hero.GetLevel();
    PlaceFeeders();

    m_oldHeroData = m_currentHeroData = m_upgradedHeroData = hero;
    m_upgradedHeroData.m_xp = std::min(TotalXp(hero), hero.m_xp + HeroLevelUpScreen::GetFeederXp(hero, feeders));
    const HeroDefinition& definition = NeedRow(hero.GetDefinition(), hero.m_defId);
    m_dd->SetVariable("special_skill_level", hero.m_specialSkillLevel + 1);
    m_dd->SetVariable("special_skill_upgraded", "");
    m_dd->SetVariable("name", hero.GetName());
    m_dd->SetVariable("stars", int(hero.GetRarity()) + 1);
    m_dd->SetVariable("color", EnumText(hero.GetElement()));
    m_dd->SetVariable("id", hero.m_defId);
    m_dd->SetVariable("special_type", definition.GetSpecialName());
    m_dd->SetVariable("special_image", definition.m_specialImage);
    m_dd->SetVariable("is_special_maxed", hero.IsMaxSpecialSkill());
    m_dd->SetVariable("state", "preview");
    m_dd->SetVariable("can_cancel", CanCancel);
    m_dd->SetVariable("num_heroes", int(feeders.size()));
    m_dd->SetVariable("num_taught", 0);
    m_dd->SetVariable("bonus_xp_state", "off");
    ShowChanges();
    m_dd->SetVariable("training_xp_buff_enabled", m_hasXpBuff);
    m_dd->SetVariable("training_special_chance_buff_enabled", m_hasSpecialChanceBuff);
    HeroLevelUpScreen::ShowChances(*m_dd, hero, feeders, m_hasXpBuff, m_hasSpecialChanceBuff);
    UpdateStats();
}

void HeroLeveledUpScreen::PlaceFeeders()
{
    for (size_t i = 0; i < m_feederPanels.size(); ++i) {
        const auto& [dd, start] = m_feederPanels[i];
        dd->Owner().SetActive(i < m_feeders.size());
        if (i >= m_feeders.size()) continue;
        dd->GetTransform().SetLocalPosition(start);
        dd->SetVariable("id", m_feeders[i]->m_defId);
        dd->SetVariable("color", EnumText(m_feeders[i]->GetElement()));
    }
}

void HeroLeveledUpScreen::ShowChanges()
{
    const RosterHero &before = m_oldHeroData, &after = m_upgradedHeroData;
    m_dd->SetVariable("level_change", after.GetLevel() - before.GetLevel());
    m_dd->SetVariable("xp_change", after.m_xp - before.m_xp);
    m_dd->SetVariable("attack_change", after.GetAttackStat() - before.GetAttackStat());
    m_dd->SetVariable("defense_change", after.GetDefenceStat() - before.GetDefenceStat());
    m_dd->SetVariable("health_change", after.GetHealthStat() - before.GetHealthStat());
}

void HeroLeveledUpScreen::UpdateStats()
{
    const RosterHero& hero = m_currentHeroData;
    const XpBar bar(hero, hero.m_xp);
    m_dd->SetVariable("level", hero.GetLevelString());
    m_dd->SetVariable("xp_max", bar.m_max);
    m_dd->SetVariable("xp", bar.m_xp);
    m_dd->SetVariable("xp_progress", hero.IsMaxLevel() ? 1 : bar.m_fill);
    m_dd->SetVariable("attack", hero.GetAttackStat());
    m_dd->SetVariable("defense", hero.GetDefenceStat());
    m_dd->SetVariable("health", hero.GetHealthStat());
}

// Learning

// A clan's buff may have ended since it was counted on. Then the player sees what is left, and decides again.
bool HeroLeveledUpScreen::IsBuffStillThere(bool& isWanted, eClanBuffType buff)
{
    if (!isWanted || PlayerData::GetClanData()->IsBuffEffectActive(eClanBuffCategory::hq, buff)) return true;
    isWanted = false;
    const std::string name = Localization::Get("TEXT_BuffType_" + std::string(EnumText(buff)));
    ConfirmationDialog::Instance()->Ask(engine::Texts::ToUpper(Localization::Get("TEXT_ClanBuffExpired_Title")),
                                        Localization::Format("TEXT_ClanBuffXExpired_Body", name), "TEXT_Yes", "TEXT_No", "overlay",
                                        {this, [this](bool goesOn) {
                                             Init(m_heroData, RosterData::Heroes(m_feeders), m_hasXpBuff, m_hasSpecialChanceBuff);
                                             if (goesOn) Confirm();
                                         }});
    return false;
}

void HeroLeveledUpScreen::Confirm()
{
    if (m_isSent || !IsBuffStillThere(m_hasXpBuff, eClanBuffType::training_xp) ||
        !IsBuffStillThere(m_hasSpecialChanceBuff, eClanBuffType::training_special_chance))
        return;
    m_isSent = true;
    m_dd->SetVariable("state", "busy");
    m_heroesFed = 0;
    m_targetXp = float(m_currentHeroData.m_xp);
    m_animation->Stop();
    m_animation->Play();
    for (const auto& clip : m_animation->States()) clip->SetSpeed(1);
    StartTask(m_feeding, FeedHeroes());
}

float HeroLeveledUpScreen::DripSpeed() const { return engine::World::Current().DeltaTime() * (m_skip ? SKIP_SPEED : DRIP_SPEED); }

engine::Task HeroLeveledUpScreen::FeedHeroes()
{
    const auto request = std::make_shared<LevelUpHeroLogic>(*m_heroData, m_feeders, m_hasXpBuff, m_hasSpecialChanceBuff,
                                                            m_bonusWheelUnavailable, m_upgradedHeroData.GetLevel() - m_heroStartLevel);
    request->Submit();
    co_await engine::Until([this] { return m_heroesFed >= int(m_feeders.size()); });
    for (float time = 0; time < 1; time += DripSpeed()) co_await engine::NextFrame();
    co_await engine::Until([request] { return request->HasSucceded(); });
    m_upgradedHeroData.m_xp = std::min(TotalXp(m_currentHeroData), int(std::floor(m_targetXp))); // with what the clan gave

    PlaySound(m_endSound);
    m_dd->SetVariable("special_skill_upgraded", request->GetSpecialSkillUpgraded());
    if (request->GetSpecialSkillUpgraded()) m_dd->SetVariable("special_skill_level", m_oldHeroData.m_specialSkillLevel + 2);
    if (m_currentHeroData.IsMaxLevel() || m_bonusWheelUnavailable)
        AcceptBonus();
    else
        StartWheel(*request);
}

void HeroLeveledUpScreen::FeedHero()
{
    const auto fed = size_t(m_heroesFed);
    if (fed >= m_feeders.size() || fed >= m_feederPanels.size()) return;
    m_dd->SetVariable("training_special_chance_buff_enabled", false);
    PlaySound(m_heroFeedSound);
    m_feederPanels[fed].m_dd->Owner().SetActive(false);
    if (m_fsm) m_fsm->SendEvent("ON_GAIN_XP");
    const float buff = m_hasXpBuff ? ClanBuffParams::Instance()->m_trainingXp : 1;
    const float lesson = float(m_feeders[fed]->GetFeederXpPower(m_heroData->GetElement())) * buff;
    m_targetXp += lesson;
    m_dd->SetVariable("lesson_xp", int(lesson));
    StartTask(DripFeedXp(std::min(TotalXp(m_currentHeroData), int(std::floor(m_targetXp)))));
    m_dd->SetVariable("num_taught", ++m_heroesFed);
}

engine::Task HeroLeveledUpScreen::DripFeedXp(int target)
{
    const int start = m_currentHeroData.m_xp;
    for (float time = 0; time < 1;) {
        co_await engine::NextFrame();
        time += DripSpeed();
        m_currentHeroData.m_xp = int(engine::Lerp(float(start), float(target), std::min(time, 1.0f)));
        UpdateStats();
    }
}

void HeroLeveledUpScreen::OnSkip()
{
    m_skip = true;
    for (const auto& clip : m_animation->States()) clip->SetSpeed(SKIPPED_CLIP_SPEED);
}

void HeroLeveledUpScreen::AcceptBonus()
{
    m_skip = false;
    m_dd->SetVariable("bonus_xp_state", "off");
    m_dd->SetVariable("state", "complete");
    PlayerData::GetStats()->OnLevelupCrewMember(*m_heroData, m_upgradedHeroData.GetLevel() - m_heroStartLevel);
}

// Leaving

void HeroLeveledUpScreen::LogLevelUp() const
{
    const RosterHero& hero = *m_heroData;
    const Value event = Value::NewObject({{"id", hero.m_defId},
                                          {"name", hero.GetName()},
                                          {"rarity", hero.GetRarity()},
                                          {"element", hero.GetElement()},
                                          {"level", m_upgradedHeroData.GetLevel() + 1},
                                          {"old_level", m_heroStartLevel + 1},
                                          {"level_total_feeders_used", int(m_feeders.size())}});
    std::vector<std::string> rareNames;
    for (int stars = 1; stars <= 5; ++stars)
        event.Set(fmt::format("level_{}_star_feeders_used", stars),
                  int(std::ranges::count_if(m_feeders, [stars](const auto& feeder) { return int(feeder->GetRarity()) + 1 == stars; })));
    for (const auto& feeder : m_feeders)
        if (feeder->GetRarity() >= eRarity::Rare) rareNames.push_back(feeder->GetName());
    event.Set("level_3_and_above_feeders_used", fmt::format("{}", fmt::join(rareNames, ",")));
    event.Set("cost", hero.GetCashCostPerFeeder() * int(m_feeders.size()));
    event.Set("cost_currency", "cash");
    event.Set("wheel_rerolls_ad", m_numAdRerolls);
    event.Set("wheel_rerolls_gems", m_numGemRerolls);
    event.Set("wheel_rerolls_free", m_wheelRerollsFree);
    event.Set("wheel_initial_bonus", m_initialBonus);
    event.Set("wheel_final_bonus", m_lastBonusPercent);
    Analytics::Log("hero_level_up", event);
}

void HeroLeveledUpScreen::OnExitScreen()
{
    if (m_isSent) LogLevelUp();
    m_hasExited = CanCancel = true;
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    const RosterData::HeroPtr hero = Roster().GetHero(m_heroData->m_id);
    if (!hero) {
        ZT::SendFlowEvent("ON_BACK");
    } else if (!hero->IsMaxLevel() || (hero->IsMaxAscension() && !hero->IsMaxSpecialSkill())) {
        if (m_isSent) HeroLevelUpScreen::Instance()->Init(hero); // else its choice stands as it was
        ZT::SendFlowEvent("ON_BACK");
    } else {
        HeroCardScreen::OpenBy("ON_MAX_LEVEL", hero, nullptr, HeroCardScreen::eMode::NORMAL);
    }
}

void HeroLeveledUpScreen::OnBackButton()
{
    const std::string state = m_dd->GetString("state");
    if (state == "busy") return OnSkip();
    if (state == "complete" || (state == "preview" && CanCancel)) OnExitScreen();
}

const bool HeroLeveledUpScreen::g_described = engine::Describe<HeroLeveledUpScreen>("HeroLeveledUpScreen")
                                                  .Set<&HeroLeveledUpScreen::m_feederPanelRoot>("feeders")
                                                  .Set<&HeroLeveledUpScreen::m_animation>("animation")
                                                  .Set<&HeroLeveledUpScreen::m_heroFeedSound>("feed_sound")
                                                  .Set<&HeroLeveledUpScreen::m_endSound>("end_sound")
                                                  .Set<&HeroLeveledUpScreen::m_bonusWheel>("wheel")
                                                  .Set<&HeroLeveledUpScreen::m_wheelMarkerTween>("marker")
                                                  .On<&HeroLeveledUpScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                  .On<&HeroLeveledUpScreen::Confirm>("Confirm")
                                                  .On<&HeroLeveledUpScreen::OnSkip>("OnSkip")
                                                  .On<&HeroLeveledUpScreen::OnExitScreen>("OnExitScreen")
                                                  .On<&HeroLeveledUpScreen::OnBackButton>("OnBackButton")
                                                  .On<&HeroLeveledUpScreen::FeedHero>("FeedHero")
                                                  .On<&HeroLeveledUpScreen::RerollBonusGems>("RerollBonusGems")
                                                  .On<&HeroLeveledUpScreen::RerollBonusAdvert>("RerollBonusAdvert")
                                                  .On<&HeroLeveledUpScreen::UpdateHeroWithBonusXp>("UpdateHeroWithBonusXp")
                                                  .On<&HeroLeveledUpScreen::AcceptBonus>("AcceptBonus")
                                                  .Requires<ZT::Variables>();
