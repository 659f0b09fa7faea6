#pragma once
// Somebody says a line. It goes with a tap, after a time, or when it is dismissed.
#include "engine/core/Event.h"
#include "engine/ui/pointer/Handlers.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class CharacterPopupScreen : public ZT::SingletonFEScreen<CharacterPopupScreen>, public engine::IPointerClickHandler {
public:
    using Callback = engine::Action<>;

    void Init(const std::string& message, bool clickToDismiss, int timeout, Callback callback);            // -1 seconds: it stays
    void InitCutscene(const std::string& scriptName, bool clickToDismiss, int timeout, Callback callback); // the script's first line
    void Dismiss();
    void OnTap();

    void OnPointerClick(engine::PointerEventData&) override { OnTap(); }

private:
    void OnUpdateCurrent();
    bool m_clickToDismiss = false;
    double m_timeout = -1; // real time
    Callback m_callback;
    static const bool g_described;
};
