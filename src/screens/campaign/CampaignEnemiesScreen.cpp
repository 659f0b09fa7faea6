#include "screens/campaign/CampaignEnemiesScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/text/Localization.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/goals/PlayerEvents.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/EnemyWidget.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value, ZT::Localization;

void CampaignEnemiesScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_enemyWidgets = Owner().GetAllBelow<EnemyWidget>(true);
}

void CampaignEnemiesScreen::OnTransitionInStarted()
{
    const MissionDefinition& mission = *MissionController::Instance()->CurrentMission;
    ShowEnemies(mission);
    ShowPlace(mission);
    m_dd->SetVariable("mission_id", mission.m_id);
    const auto campaignMission = MissionController::Instance()->CurrentCampaignMission();
    ShowHint(mission.m_id, campaignMission ? ShowCampaignMission(*campaignMission) : ShowQuestMission());
}

void CampaignEnemiesScreen::ShowPlace(const MissionDefinition& mission)
{
    const auto structure = MissionParams::Instance()->FindStructure(mission.m_structure);
    m_dd->SetVariable("banner", structure ? structure->m_banner : "");
    if (!structure || structure->m_stages.empty()) return;
    const auto locale = MissionParams::Instance()->GetLocaleDefinition(structure->m_stages[0].m_locale);
    if (locale) m_dd->SetVariable("background", locale->m_environmentScene + "_night");
}

// Who waits there

// Two rows that grow from the middle: the front of the list is the left end.
class EnemyRow {
public:
    explicit EnemyRow(std::vector<std::string> middle) : m_order(std::move(middle)) {}
    bool Contains(const std::string& id) const { return std::ranges::find(m_order, id) != m_order.end(); }
    void AddLeft(const std::string& id)
    {
        m_order.insert(m_order.begin(), id);
        ++m_left;
    }
    void AddRight(const std::string& id)
    {
        m_order.push_back(id);
        ++m_right;
    }
    void AddToShorter(const std::string& id) { m_left <= m_right ? AddLeft(id) : AddRight(id); }
    void AddToShorter(const std::vector<std::string>& block)
    {
        const bool isLeft = m_left <= m_right;
        for (const std::string& id : block) isLeft ? AddLeft(id) : AddRight(id);
    }
    std::vector<std::string> Take() { return std::move(m_order); }

private:
    std::vector<std::string> m_order;
    int m_left = 0, m_right = 0;
};

std::vector<std::string> CampaignEnemiesScreen::OrderEnemies(const MissionDefinition& mission)
{
    struct Block {
        eElement m_element;
        std::vector<std::string> m_ids;
    };
    const auto elementOf = [](const std::string& id) {
        const auto enemy = EnemyParams::Instance()->FindEnemyDefinition(id);
        return enemy ? enemy->m_element : eElement::Empty;
    };
    std::vector<std::string> bosses;
    for (const MissionEnemy& boss : mission.m_bosses) bosses.push_back(boss.m_id);
    const eElement first = bosses.empty() ? eElement::Empty : elementOf(bosses.front());
    const eElement last = bosses.empty() ? eElement::Empty : elementOf(bosses.back());
    EnemyRow row(std::move(bosses));
    std::vector<Block> blocks;
    const auto add = [&](const std::string& id) {
        const eElement element = elementOf(id);
        if (element == eElement::Empty || row.Contains(id)) return;
        if (element == first) return first == last ? row.AddToShorter(id) : row.AddLeft(id);
        if (element == last) return row.AddRight(id);
        auto block = std::ranges::find(blocks, element, &Block::m_element);
        if (block == blocks.end()) block = blocks.insert(block, {element, {}});
        if (std::ranges::find(block->m_ids, id) == block->m_ids.end()) block->m_ids.push_back(id);
    };
    for (const std::string& id : mission.m_enemies) add(id);
    for (const std::string& id : mission.m_bossMobEnemies) add(id);

    // The last and smallest block is dealt to both sides.
    std::ranges::stable_sort(blocks, std::greater(), [](const Block& block) { return block.m_ids.size(); });
    for (size_t i = 0; i + 1 < blocks.size(); ++i) row.AddToShorter(blocks[i].m_ids);
    if (!blocks.empty())
        for (const std::string& id : blocks.back().m_ids) row.AddToShorter(id);
    return row.Take();
}

void CampaignEnemiesScreen::ShowEnemies(const MissionDefinition& mission)
{
    const std::vector<std::string> order = OrderEnemies(mission);
    m_dd->SetVariable("enemy_count", int(order.size()));
    if (order.empty()) return;
    const std::string& leaderId = mission.m_bosses.empty() ? order[order.size() / 2] : mission.m_bosses[0].m_id;
    if (const auto leader = EnemyParams::Instance()->FindEnemyDefinition(leaderId)) ShowLeader(mission, *leader);
    for (size_t i = 0; i < m_enemyWidgets.size(); ++i) {
        const std::string id = i < order.size() ? order[i] : "";
        m_enemyWidgets[i]->Init(id, std::ranges::find(mission.m_bosses, id, &MissionEnemy::m_id) != mission.m_bosses.end(), false);
    }
}

// A boss stands for itself, the others for their gang. Beside the road somebody tells why the player should go there.
void CampaignEnemiesScreen::ShowLeader(const MissionDefinition& mission, const EnemyDefinition& leader)
{
    const auto* ofCampaign = dynamic_cast<const CampaignMissionDefinition*>(&mission);
    const std::string district = ofCampaign ? std::to_string(ofCampaign->m_districtIndex) : "";
    std::string headline = "TEXT_Gang_" + district, reason = "TEXT_GangReason_" + district;
    if (const std::string bossReason = "TEXT_BossReason_" + leader.m_image; !ofCampaign || Localization::Exists(bossReason)) {
        headline = leader.GetName();
        reason = bossReason;
    }
    if (const std::string request = "TEXT_SideMission_" + mission.m_id; Localization::Exists(request)) reason = request;
    m_dd->SetVariable("leader", EnemyWidget::GetPicture(leader));
    m_dd->SetVariable("headline", headline);
    m_dd->SetVariable("reason", Localization::Exists(reason) ? reason : "");
}

// What mission it is

int CampaignEnemiesScreen::ShowCampaignMission(const CampaignMissionDefinition& mission)
{
    const bool isMain = CampaignProgress::IsMain(mission), hasStars = bool(CampaignProgress::GetStarChests(mission.m_districtIndex));
    m_dd->SetVariable("district_name", "TEXT_District");
    m_dd->SetVariable("stage_name", isMain ? "TEXT_Mission" : "TEXT_SideMission");
    m_dd->SetVariable("is_numeric_district", true);
    m_dd->SetVariable("is_numeric_mission", isMain);
    m_dd->SetVariable("district_id", MissionController::Instance()->DistrictIndex);
    m_dd->SetVariable("stage_id", mission.m_missionIndex + 1);
    m_dd->SetVariable("is_special_mission", mission.m_isSpecial || !mission.m_3dTemplate.empty());
    m_dd->SetVariable("has_stars", hasStars);
    if (hasStars) {
        m_dd->SetVariable("star_levels", CampaignProgress::GetStarGoals(mission));
        m_dd->SetVariable("stars", CampaignProgress::GetStars(mission));
    }
    return mission.m_campaignIndex;
}

int CampaignEnemiesScreen::ShowQuestMission()
{
    const MissionController& controller = *MissionController::Instance();
    m_dd->SetVariable("is_numeric_district", false);
    m_dd->SetVariable("is_numeric_mission", false);
    m_dd->SetVariable("has_stars", false);
    m_dd->SetVariable("is_special_mission", false);
    const int anyHint = engine::World::Current().GetRandom().Range(0, 1000);
    const auto quest = PlayerData::GetEvents()->GetQuest(controller.DistrictIndex);
    if (!quest) { // it ends with its last mission
        ZT::SendFlowEvent("ON_BACK");
        return anyHint;
    }
    m_dd->SetVariable("district_name", "TEXT_Quest_" + quest->m_defId);
    const auto definition = QuestParams::Instance()->GetQuestDef(quest->m_defId);
    m_dd->SetVariable("stage_name", definition->m_missions.at(size_t(controller.MissionIndex())).m_name);
    return anyHint;
}

void CampaignEnemiesScreen::ShowHint(const std::string& missionId, int seed)
{
    const std::string hint = CampaignProgress::FindHint(missionId, seed);
    if (!hint.empty()) m_dd->SetVariable("hint", hint);
    m_dd->SetVariable("has_hint", !hint.empty());
}

// Ways on

void CampaignEnemiesScreen::ZoomOnNextTransition() { m_dd->SetVariable("do_zoom_transition", true); }

void CampaignEnemiesScreen::OnExitScreen()
{
    m_dd->SetVariable("do_zoom_transition", false);
    EditTeamScreen& teams = *EditTeamScreen::Instance();
    teams.Init(EditTeamScreen::eMode::BATTLE, RosterData::eAttackTeam::DEFAULT);
    if (const std::string& restriction = CampaignProgress::GetHeroRestriction(*MissionController::Instance()->CurrentMission);
        !restriction.empty())
        teams.InitBespokeTeam(restriction);
    ZT::SendFlowEvent("ON_EDIT_TEAM");
}

void CampaignEnemiesScreen::OnBack()
{
    ZoomOnNextTransition();
    ZT::SendFlowEvent("ON_BACK");
}

const bool CampaignEnemiesScreen::g_described = engine::Describe<CampaignEnemiesScreen>("CampaignEnemiesScreen")
                                                    .On<&CampaignEnemiesScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                    .On<&CampaignEnemiesScreen::OnExitScreen>("OnExitScreen")
                                                    .On<&CampaignEnemiesScreen::OnBack>("OnBack")
                                                    .On<&CampaignEnemiesScreen::OnBack>("OnBackButton")
                                                    .Requires<ZT::Variables>();
