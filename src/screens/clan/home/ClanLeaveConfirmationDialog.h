#pragma once
// Asks whether the player really wants to leave the clan. The answer comes once; the back key is a no.
#include "engine/core/Event.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class ClanLeaveConfirmationDialog : public ZT::ScreenSceneSingleton<ClanLeaveConfirmationDialog> {
public:
    void Init(int clanSymbol, const std::string& message, engine::Action<bool> callback); // and shows it
    void OnYesClicked() { Answer(true); }
    void OnNoClicked() { Answer(false); }

private:
    void Answer(bool yes);
    engine::Action<bool> m_callback;
    bool m_optionSelected = false;
    static const bool g_described;
};
