#pragma once
// Asks yes or no, or shows a notice with one button. The answer comes once: true for yes, false for no or the back key.
//
//     ConfirmationDialog::Instance()->Ask("TEXT_Quit", "TEXT_QuitAsk", "TEXT_Quit", "TEXT_Stay", "overlay", {this, &Settings::OnQuitAnswered});
//     ConfirmationDialog::Instance()->Tell("TEXT_Store", "TEXT_StoreInactive");
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include <string>

namespace ZT {
class FEScreen;
class Variables;
}

class ConfirmationDialog : public engine::Component {
public:
    enum class eDialogType : int32_t { GANG, ASSOCIATE, DEFAULT, TERMS_OF_SERVICE, GEMS_SPEND, ADVERT_PREFS };
    using Callback = engine::Action<bool>;

    static engine::Ref<ConfirmationDialog> Instance();

    // Texts are keys. Without a no option there is one button only. The stack is "overlay" in the front end and "game" in a mission.
    void Init(eDialogType type, const std::string& title, const std::string& message, const std::string& yesOption,
              const std::string& noOption, const std::string& stack, Callback callback = {});
    void Ask(const std::string& title, const std::string& message, const std::string& yesOption, const std::string& noOption,
             const std::string& stack, Callback callback = {})
    {
        Init(eDialogType::DEFAULT, title, message, yesOption, noOption, stack, std::move(callback));
    }
    void Tell(const std::string& title, const std::string& message, const std::string& stack = "overlay", Callback callback = {})
    {
        Ask(title, message, "TEXT_OK", "", stack, std::move(callback));
    }
    void InitNoShow(eDialogType type, const std::string& title, const std::string& message, const std::string& yesOption,
                    const std::string& noOption, Callback callback = {});
    void InitGang(const std::string& gang_id, const std::string& title, const std::string& message, const std::string& yesOption,
                  const std::string& noOption, const std::string& stack, Callback callback = {});
    // Asks to spend gems; for none it answers yes at once.
    void InitGems(const std::string& title, const std::string& message, int gemsAmount, const std::string& stack, Callback callback = {});

    void PreferNo(); // after asking: no is what most players want, so it stands where yes usually does

    void OnYesClicked();
    void OnNoClicked();
    void OnBackButton();
    void Close(); // without an answer
    void ShowTermsOfService();
    void ShowPrivacyPolicy();

    void Awake() override;

private:
    void Answer(bool yes);
    eDialogType m_dialogType = eDialogType::DEFAULT;
    bool m_hasNoOption = false, m_optionSelected = false;
    engine::Ref<ZT::FEScreen> m_screen;
    engine::Ref<ZT::Variables> m_dd;
    Callback m_callback;
    static const bool g_described;
};
ENUM_NAMES(ConfirmationDialog::eDialogType, GANG, ASSOCIATE, DEFAULT, TERMS_OF_SERVICE, GEMS_SPEND, ADVERT_PREFS)
