/*
 * Draws buttons for the player's open quests and for the quest definitions, and turns a press into
 * a "hackQuests" transaction. Nothing is changed locally here: the request is submitted and the
 * panel closes. The section is registered on start and has to be taken out again on destruction,
 * because its callback points at this component.
 */
#include "devtools/diagnostics/QuestDebugPanel.h"
#include "devtools/panel/DebugGui.h"
#include "devtools/panel/DebugPanelView.h"
#include "engine/core/Describe.h"
#include "gamedata/goals/QuestParams.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"

static constexpr const char* SECTION = "Quests";

void QuestDebugPanel::Start() { DebugPanel::RegisterSection(SECTION, 10, {this, &QuestDebugPanel::OnRenderDebugBuffGUI}); }
void QuestDebugPanel::OnDestroy() { DebugPanel::UnregisterSection(SECTION); }

static void Ask(const engine::Value& body)
{
    std::make_shared<GenericServerTransactionLogic>("hackQuests", body)->Submit();
    DebugPanelView::Close();
}
static void Create(const std::string& id, double start)
{
    Ask(engine::Value::NewObject({{"quest_action", "create"}, {"quest_def_id", id}, {"start_ts", start}}));
}

// A quest that finishes exactly now is already over. One with a later start passes if its
// definition is found and is shown early; an unknown definition means no.
bool QuestDebugPanel::MayExpire(const PlayerEvents::Quest& quest, double now)
{
    if (quest.m_finishTime <= now) return false;
    const auto definition = QuestParams::Instance()->GetQuestDef(quest.m_defId);
    return now >= quest.m_startTime || (definition && definition->m_showEarly);
}

void QuestDebugPanel::OnRenderDebugBuffGUI()
{
    constexpr double EARLY = 3600;
    const auto player = PlayerData::GetEvents();
    // Both the player's events and the quest definitions are needed below, so the section ends
    // here while either is missing.
    if (!player || !QuestParams::Instance()) return DebugGui::Label("Nobody has logged in yet.");
    const double now = ServerTime::GetCurrentTimeInSeconds();
    DebugGui::Label("Active Quests");
    for (const auto& quest : PlayerEvents::Quests(player->GetQuests()))
        if (MayExpire(*quest, now) && DebugGui::Button(fmt::format("Expire {} {}", quest->m_id, quest->m_defId)))
            Ask(engine::Value::NewObject({{"quest_action", "expire"}, {"quest_id", quest->m_id}}));
    DebugGui::Label("New Quest");
    for (const auto& definition : QuestParams::Instance()->m_quests) {
        // Starts an hour ahead, 3600 seconds, so that the quest is in its early phase when it is
        // created.
        if (definition->m_showEarly && DebugGui::Button("Early " + definition->m_id)) Create(definition->m_id, now + EARLY);
        if (DebugGui::Button(definition->m_id)) Create(definition->m_id, now);
    }
}

const bool QuestDebugPanel::g_described = engine::Describe<QuestDebugPanel>("QuestDebugPanel");
