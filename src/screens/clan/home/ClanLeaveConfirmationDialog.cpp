#include "screens/clan/home/ClanLeaveConfirmationDialog.h"
#include "engine/core/Describe.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

void ClanLeaveConfirmationDialog::Init(int clanSymbol, const std::string& message, engine::Action<bool> callback)
{
    m_dd->SetVariable("message", message);
    m_dd->SetVariable("symbol", clanSymbol);
    m_optionSelected = false;
    m_callback = std::move(callback);
    ZT::FEScreenManager::Instance()->PushScreen(Name(), "game");
}

void ClanLeaveConfirmationDialog::Answer(bool yes)
{
    if (std::exchange(m_optionSelected, true)) return;
    ZT::FEScreenManager::Instance()->RemoveScreen(Name(), Get<ZT::FEScreen>()->StackName());
    std::exchange(m_callback, {})(yes);
}

const bool ClanLeaveConfirmationDialog::g_described = engine::Describe<ClanLeaveConfirmationDialog>("ClanLeaveConfirmationDialog")
                                                          .On<&ClanLeaveConfirmationDialog::OnYesClicked>("OnYesClicked")
                                                          .On<&ClanLeaveConfirmationDialog::OnNoClicked>("OnNoClicked")
                                                          .On<&ClanLeaveConfirmationDialog::OnNoClicked>("OnBackButton")
                                                          .Requires<ZT::Variables>();
