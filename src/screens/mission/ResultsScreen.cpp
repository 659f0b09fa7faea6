#include "screens/mission/ResultsScreen.h"
#include "battle/actors/M3StageControl.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "mission/kinds/MissionKind.h"
#include "mission/MissionController.h"
#include "mission/screens/MissionPlace.h"
#include "player/roster/RosterData.h"
#include "screens/base/resources/NameGoods.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "server/buckets/ServerDataBucketController.h"
#include "sound/AudioMixerManager.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIResourceGridPopulator.h"
#include "ui/screens/FEScreenManager.h"

using engine::Value;

static constexpr int CLOSE = 2; // enemies that were left

static const SideMissionDefinition* SideMission(const CampaignMissionDefinition* mission)
{
    return dynamic_cast<const SideMissionDefinition*>(mission);
}

static const char* StageType()
{
    const auto stage = M3StageControl::Instance();
    if (!stage || ZT::FEScreenManager::Instance()->IsScreenOnStack("EditTeamScreen")) return "frontend";
    return stage->m_spawnEnemiesInCar ? "car" : "on_foot";
}

void ResultsScreen::OnTransitionInStarted()
{
    const MissionController& mission = *MissionController::Instance();
    if (const auto mixer = AudioMixerManager::Instance()) mixer->TransitionToSnapshot("no_sfx", 1);
    m_dd->SetVariable("rewards_title", "TEXT_ResourcesWon");
    m_dd->SetVariable("mission_state", mission.GetState());
    m_dd->SetVariable("banner", MissionPlace(mission).m_banner);
    m_dd->SetVariable("stage_type", StageType());
    const auto about = mission.GetScreens().m_results;
    if (about == MissionScreens::eResults::CAMPAIGN) ShowCampaignMission(mission);
    if (about == MissionScreens::eResults::QUEST) ShowQuestMission(mission);
    m_dd->SetVariable("show_give_up", ShowGiveUp);
    m_dd->SetVariable("show_next", ShowNext);
    if (mission.GetState() == eMissionState::Won)
        ShowWinnings();
    else
        ShowLoser();
}

// One of those who were there says what he thinks of it.
void ResultsScreen::ShowLoser()
{
    std::string driver = "pepper", comment = "TEXT_LostComment";
    if (const auto game = M3Game::Instance()) {
        std::vector<std::string> crew;
        for (const auto& hero : game->PlayerActors())
            if (hero) crew.push_back(hero->GetBattleActor()->Data()->GetDefId());
        if (!crew.empty()) driver = crew.front();
        if (game->EnemiesRemaining() > CLOSE) comment = "TEXT_LostCommentFar";
        if (crew.size() < RosterData::Team::MAX_TEAM_SIZE && PlayerData::GetRoster()->GetHeroCount() > int(crew.size()))
            comment = "TEXT_LostCommentSeats";
    }
    m_dd->SetVariable("driver", driver + "_hurt");
    m_dd->SetVariable("comment", comment);
}

// Each with what it was given for. One goal for all is told below the middle one.
static Value StarsOf(const CampaignMissionDefinition& mission)
{
    const Value goals = CampaignProgress::GetStarGoals(mission);
    if (goals.Size() != 1) return goals;
    const Value others = Value::NewObject({{"is_complete", goals[0]["is_complete"]}, {"description", ""}});
    return Value::NewList({others, goals[0], others});
}

void ResultsScreen::ShowCampaignMission(const MissionController& mission)
{
    m_dd->SetVariable("title", fmt::format("TEXT_District_{}", mission.DistrictIndex));
    m_dd->SetVariable("show_replay", ShowReplay || mission.GetState() != eMissionState::Won); // who has lost can always try again
    Value stars = Value::NewList();
    if (const auto played = mission.CurrentCampaignMission()) {
        const bool isSideMission = SideMission(played.get());
        m_dd->SetVariable("subtitle",
                          isSideMission ? "TEXT_SideMission" : ZT::Localization::Format("TEXT_MissionX", played->m_missionIndex + 1));
        if (CampaignProgress::GetStarChests(played->m_districtIndex)) stars = StarsOf(*played);
    } else if (const auto district = MissionParams::Instance()->GetDistrictDefinition(mission.DistrictIndex);
               district && !district->m_panels.empty()) {
        m_dd->SetVariable("banner", district->m_panels.front().m_image); // a lesson's mission has no stars of its own
    }
    ShowStars(stars);
}

void ResultsScreen::ShowQuestMission(const MissionController& mission)
{
    const MissionPlace place(mission);
    if (place.m_quest) m_dd->SetVariable("title", place.m_quest->GetName());
    if (place.m_questMission) m_dd->SetVariable("subtitle", place.m_questMission->m_name);
    m_dd->SetVariable("show_replay", ShowReplay && mission.GetState() == eMissionState::Lost);
    ShowStars(Value::NewList());
}

// Where there are none, the place is seen.
void ResultsScreen::ShowStars(const Value& stars)
{
    m_dd->SetVariable("star_levels", stars);
    m_dd->SetVariable("has_stars", stars.Size() > 0);
}

static ServerDataBucketController::Bucket Results() { return ServerDataBucketController::Instance()->GetBucket("mission.results"); }

static engine::Value ListOf(const ServerDataBucket& results, std::string_view key)
{
    const Value& list = results.GetObject(key);
    return list.IsList() ? list : Value::NewList();
}

void ResultsScreen::ShowWinnings()
{
    const auto results = Results();
    if (!results) return;
    const Value& heroes = results->GetObject("hero_rewards");
    const bool hasNewCrew = (heroes.IsList() || heroes.IsObject()) && heroes.Size() > 0;
    const bool hasBonus = results->ContainsKey("buff_hero_xp");
    m_dd->SetVariable("has_new_crewMembers", hasNewCrew);
    m_dd->SetVariable("has_buff_hero_xp", hasBonus);
    if (hasBonus) {
        SetState(eState::BuffHeroes);
        m_dd->SetVariable("buff_hero_xp_list", results->GetObject("buff_hero_xp"));
        m_dd->SetVariable("rewards", Value::NewObject());
    } else {
        ShowRewards();
    }
    if (!hasNewCrew) return;
    RosterData& roster = *PlayerData::GetRoster();
    RosterData::Heroes newHeroes;
    const Value heroUids = ListOf(*results, "new_hero_uids"), carUids = ListOf(*results, "new_car_uids");
    for (const Value& uid : heroUids.Items())
        if (auto hero = roster.GetHero(uid.AsText())) newHeroes.push_back(std::move(hero));
    roster.AddNewHeroes(newHeroes);
    RosterData::Cars newCars;
    for (const Value& uid : carUids.Items())
        if (auto car = roster.GetCar(uid.AsText())) newCars.push_back(std::move(car));
    roster.AddNewCars(newCars);
}

void ResultsScreen::ShowRewards()
{
    SetState(eState::Rewards);
    const auto results = Results();
    if (!results) return;
    m_dd->SetVariable("rewards", results->GetObject("rewards"));
    m_dd->SetVariable("hero_rewards", results->GetObject("hero_rewards"));
    if (const std::string lost = NameGoods(results->GetObject("no_room")); !lost.empty())
        m_dd->SetVariable("rewards_title", ZT::Localization::Format("TEXT_StoreRefused", lost));
}

void ResultsScreen::SetState(eState state)
{
    m_state = state;
    m_dd->SetVariable("state", state);
}

void ResultsScreen::OnSkipRewardTransition()
{
    for (const auto& row : Owner().GetAllBelow<ZT::UIResourceGridPopulator>()) row->TurnOffAnimation();
}

void ResultsScreen::OnReplayMissionClicked()
{
    MissionController& mission = *MissionController::Instance();
    mission.ShowFailedMissionTips = false;
    EditTeamScreen& team = *EditTeamScreen::Instance();
    team.Init(EditTeamScreen::eMode::BATTLE, RosterData::eAttackTeam::DEFAULT);
    const auto played = mission.CurrentCampaignMission();
    if (const SideMissionDefinition* side = SideMission(played.get()); side && !side->m_heroRestriction.empty())
        team.InitBespokeTeam(side->m_heroRestriction);
    ZT::SendFlowEvent("ON_REPLAY");
}

void ResultsScreen::OfferNext()
{
    ShowNext = true;
    m_dd->SetVariable("show_next", true);
}

void ResultsScreen::OnNext()
{
    const bool isCampaign = bool(MissionController::Instance()->CurrentCampaignMission());
    ZT::SendFlowEvent(isCampaign ? "ON_NEXT" : "ON_NEXT_QUEST");
}

const bool ResultsScreen::g_described = engine::Describe<ResultsScreen>("ResultsScreen")
                                            .On<&ResultsScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&ResultsScreen::OnBuffXpShown>("OnBuffXpShown")
                                            .On<&ResultsScreen::OnSkipRewardTransition>("OnSkipRewardTransition")
                                            .On<&ResultsScreen::OnReplayMissionClicked>("OnReplayMissionClicked")
                                            .On<&ResultsScreen::OnNext>("OnNext");
