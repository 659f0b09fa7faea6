#include "mission/screens/MissionFailedTipsDialog.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "ui/dd/UIDataDictionary.h"
#include "ui/flow/FEFlowController.h"

// Somebody in no team has time to teach.
static bool HasTeacher()
{
    const RosterData& roster = *PlayerData::GetRoster();
    return std::ranges::any_of(roster.GetHeroes(), [&](const auto& hero) {
        return !roster.IsLocked(*hero) && roster.GetFirstTeamIdContainingHero(hero->m_id).empty();
    });
}

void MissionFailedTipsDialog::OnTransitionInStarted()
{
    ZT::UIDataDictionary& dd = *Get<ZT::UIDataDictionary>();
    const int hints = std::max(ClientTweakParams::Instance()->m_numMissionHints, 1);
    dd.SetVariable("hint", fmt::format("TEXT_MissionHintRR_{}", engine::World::Current().GetRandom().Range(0, hints)));
    dd.SetVariable("can_level_up", HasTeacher());
}

void MissionFailedTipsDialog::OnBack() { ZT::SendFlowEvent("ON_BACK"); }
void MissionFailedTipsDialog::OnSummon() { ZT::SendFlowEvent("ON_SUMMON"); }
void MissionFailedTipsDialog::OnLevelUp() { ZT::SendFlowEvent("ON_LEVEL_UP"); }

const bool MissionFailedTipsDialog::g_described = engine::Describe<MissionFailedTipsDialog>("MissionFailedTipsDialog")
                                                      .On<&MissionFailedTipsDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                                      .On<&MissionFailedTipsDialog::OnBack>("OnBack")
                                                      .On<&MissionFailedTipsDialog::OnBack>("OnBackButton")
                                                      .On<&MissionFailedTipsDialog::OnSummon>("OnSummon")
                                                      .On<&MissionFailedTipsDialog::OnLevelUp>("OnLevelUp");
