#include "screens/base/quests/QuestMissionSelectScreen.h"
#include "engine/core/Describe.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/CutSceneParams.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "mission/screens/CutSceneScreen.h"
#include "player/PlayerResources.h"
#include "screens/base/resources/ResourceWidget.h"
#include "screens/campaign/CampaignEnemiesScreen.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/TopBar.h"

using engine::Value, ZT::Variables;

static constexpr int LONGEST_WITH_POINTERS = 5; // missions
static constexpr size_t REMEMBERED_CUTSCENES = 20;
static const char* const SEEN_CUTSCENES = "quest_cutscenes";

// A mission

void QuestMissionButton::OnInitItem(const Value& data)
{
    const auto quest = data["quest"].AsRecord<PlayerEvents::Quest>();
    if (quest) Init(*quest, data["index"].ToInt32(), data["list_index"].ToInt32());
}

void QuestMissionButton::Init(const PlayerEvents::Quest& quest, int missionIndex, int listIndex)
{
    Owner().SetActive(true);
    m_questIndex = quest.m_id;
    m_missionIndex = missionIndex;
    const auto& questMission =
        NeedRow(QuestParams::Instance()->GetQuestDef(quest.m_defId), quest.m_defId).m_missions.at(size_t(missionIndex));
    m_mission = FindRow(MissionParams::Instance()->m_questMissions, &QuestMissionDefinition::m_id, questMission.m_missionId);
    m_available = missionIndex == quest.m_progress && m_mission;

    Variables& dd = *Get<Variables>();
    dd.SetVariable("index", missionIndex);
    dd.SetVariable("list_index", listIndex);
    dd.SetVariable("name", questMission.m_name);
    dd.SetVariable("rewards", ResourceWidget::ListOf(questMission.m_rewards));
    if (m_mission) {
        dd.SetVariable("fuel", m_mission->m_fuelCost);
        dd.SetVariable("team_power", m_mission->m_targetTeamPower);
        ShowAffordability();
        ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &QuestMissionButton::ShowAffordability);
    }
    dd.SetVariable("state", missionIndex == quest.m_progress ? "Unlocked" : missionIndex < quest.m_progress ? "Completed" : "Locked");
}

void QuestMissionButton::ShowAffordability()
{
    const int fuel = PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::campaign_fuel);
    Get<Variables>()->SetVariable("can_afford", fuel >= m_mission->m_fuelCost);
}

void QuestMissionButton::OnSelect()
{
    if (!m_available) return;
    MissionController::Instance()->InitQuest(m_questIndex, m_missionIndex, m_mission->m_id);
    CampaignEnemiesScreen::Instance()->ZoomOnNextTransition();
    EditTeamScreen::Open(EditTeamScreen::eMode::BATTLE, RosterData::eAttackTeam::DEFAULT);
}

void QuestMissionButton::Hide() { Owner().SetActive(false); }

const bool QuestMissionButton::g_described =
    engine::Describe<QuestMissionButton>("QuestMissionButton").On<&QuestMissionButton::OnSelect>("OnSelect").Requires<Variables>();

// The quest

void QuestMissionSelectScreen::OnTransitionInStarted()
{
    const auto quest = PlayerData::GetEvents()->GetQuest(MissionController::Instance()->DistrictIndex);
    const auto definition = quest ? QuestParams::Instance()->GetQuestDef(quest->m_defId) : nullptr;
    if (!definition) return ZT::SendFlowEvent("ON_BACK"); // it has ended
    m_dd->SetVariable("id", quest->m_defId);
    m_dd->SetVariable("name", quest->GetName());
    m_dd->SetVariable("finish_time", quest->m_finishTime);
    m_dd->SetVariable("district_background_index", 0);

    const Value list = Value::NewList();
    const int missions = int(definition->m_missions.size());
    for (int i = 0; i < missions; ++i) {
        if (i > 0 && missions <= LONGEST_WITH_POINTERS)
            list.Add(Value::NewObject({{"type", "pointer"}, {"is_locked", quest->m_progress < i}, {"list_index", list.Size()}}));
        list.Add(Value::NewObject({{"type", i == quest->m_progress ? "active_mission" : "mission"},
                                   {"quest", Value(quest)},
                                   {"index", i},
                                   {"list_index", list.Size()}}));
    }
    m_missionPopulator->Populate(list);
    ChooseCutscene(*quest, missions);
    m_dd->SetVariable("show_ui", m_cutscene.empty());
    if (const auto bar = TopBar::Instance()) bar->SetBackAction([] { ZT::SendFlowEvent("ON_BACK"); });
}

// Each stage of each quest has one, which is shown once.
void QuestMissionSelectScreen::ChooseCutscene(const PlayerEvents::Quest& quest, int missions)
{
    m_cutscene.clear();
    const std::string stage = quest.m_progress == 0 ? "pre" : quest.m_progress == missions ? "post" : std::to_string(quest.m_progress);
    const std::string script = "quest_" + quest.m_defId + "_" + stage;
    if (!CutSceneParams::Instance()->HasCutScene(script)) return;
    std::vector<std::string> seen = // with an empty one behind the last comma
        ZT::StringUtils::Split(ZT::PerPlayerPrefs::GetString(SEEN_CUTSCENES), ',');
    const std::string key = fmt::format("{}_{}", quest.m_id, quest.m_progress);
    if (std::ranges::find(seen, key) != seen.end()) return;
    seen.push_back(key);
    if (seen.size() > REMEMBERED_CUTSCENES) seen.erase(seen.begin());
    std::string text;
    for (const std::string& piece : seen) text += piece + ",";
    ZT::PerPlayerPrefs::SetString(SEEN_CUTSCENES, text);
    if (const auto bar = TopBar::Instance()) bar->SetWidgetFlags(false, false, false, false, false, false);
    m_cutscene = script;
}

void QuestMissionSelectScreen::OnTransitionInFinished()
{
    if (m_cutscene.empty()) return;
    CutSceneScreen::Instance()->Init(std::exchange(m_cutscene, {}), {this, &QuestMissionSelectScreen::ShowContent});
    ZT::FEScreenManager::Instance()->PushScreen("CutSceneScreen");
}

void QuestMissionSelectScreen::ShowContent()
{
    m_dd->SetVariable("show_ui", true);
    if (const auto bar = TopBar::Instance()) bar->SetWidgetFlags(true, true, false, true, false, true);
    ZT::FEScreenManager::Instance()->RemoveScreen("CutSceneScreen");
}

const bool QuestMissionSelectScreen::g_described = engine::Describe<QuestMissionSelectScreen>("QuestMissionSelectScreen")
                                                       .Set<&QuestMissionSelectScreen::m_missionPopulator>("missions")
                                                       .On<&QuestMissionSelectScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                       .On<&QuestMissionSelectScreen::OnTransitionInFinished>("OnTransitionInFinished")
                                                       .Requires<Variables>();
