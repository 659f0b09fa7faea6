#include "mission/screens/MissionFailedTipsDialog.h"
#include "engine/core/Describe.h"
#include "ui/flow/FEFlowController.h"

static void Send(std::string_view event) { ZT::FEFlowController::Instance()->SendFlowEvent(event); }

void MissionFailedTipsDialog::OnBack() { Send("ON_BACK"); }
void MissionFailedTipsDialog::OnSummon() { Send("ON_SUMMON"); }
void MissionFailedTipsDialog::OnLevelUp() { Send("ON_LEVEL_UP"); }

const bool MissionFailedTipsDialog::g_described = engine::Describe<MissionFailedTipsDialog>("MissionFailedTipsDialog")
                                                      .On<&MissionFailedTipsDialog::OnBack>("OnBack")
                                                      .On<&MissionFailedTipsDialog::OnBack>("OnBackButton")
                                                      .On<&MissionFailedTipsDialog::OnSummon>("OnSummon")
                                                      .On<&MissionFailedTipsDialog::OnLevelUp>("OnLevelUp");
