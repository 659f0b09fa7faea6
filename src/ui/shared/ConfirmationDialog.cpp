/*
 * Fills the variables of a dialog screen, pushes that screen onto a stack and hands the player's
 * choice to a callback. Each question goes through InitNoShow, which clears what the last one left
 * behind; gangs and gems add their own variables after that. A press ends in Answer, which removes
 * the screen, blocks further presses and calls back. There is one callback at a time, so a new
 * question replaces one that still waits, whose asker then hears nothing.
 */
#include "ui/shared/ConfirmationDialog.h"
#include "engine/core/Describe.h"
#include "engine/ui/Texts.h"
#include "foundation/text/Localization.h"
#include "gamedata/GameEnums.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "server/http/HttpUtils.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"

using ZT::Localization;

static const engine::WorldLocal<engine::Ref<ConfirmationDialog>> g_instance;

engine::Ref<ConfirmationDialog> ConfirmationDialog::Instance() { return *g_instance; }

void ConfirmationDialog::Awake()
{
    *g_instance = this;
    m_screen = Get<ZT::FEScreen>();
    m_dd = Get<ZT::Variables>();
}

void ConfirmationDialog::InitNoShow(eDialogType type, const std::string& title, const std::string& message, const std::string& yesOption,
                                    const std::string& noOption, Callback callback)
{
    m_dialogType = type;
    m_hasNoOption = !noOption.empty();
    // Button texts are translated and put in capitals here, but those of ADVERT_PREFS go to the
    // screen as given. An empty key isn't looked up. Title and message are passed on untouched.
    const auto option = [type](const std::string& key) {
        return type == eDialogType::ADVERT_PREFS || key.empty() ? key : engine::Texts::ToUpper(Localization::Get(key));
    };
    m_dd->SetVariable("title", title);
    m_dd->SetVariable("message", message);
    m_dd->SetVariable("has_no_button", m_hasNoOption);
    // PreferNo and InitGems turn these on after this call, so they must be cleared here or they
    // would stay for the next question.
    m_dd->SetVariable("prefers_no", false);
    m_dd->SetVariable("has_gems_button", false);
    m_dd->SetVariable("show_gems_balance", false);
    m_dd->SetVariable("type", type);
    m_dd->SetVariable("yes_option", option(yesOption));
    m_dd->SetVariable("no_option", option(noOption));
    m_optionSelected = false;
    m_callback = std::move(callback);
}

void ConfirmationDialog::Init(eDialogType type, const std::string& title, const std::string& message, const std::string& yesOption,
                              const std::string& noOption, const std::string& stack, Callback callback)
{
    InitNoShow(type, title, message, yesOption, noOption, std::move(callback));
    ZT::FEScreenManager::Instance()->PushScreen(Name(), stack);
}

void ConfirmationDialog::InitGang(const std::string& gang_id, const std::string& title, const std::string& message,
                                  const std::string& yesOption, const std::string& noOption, const std::string& stack, Callback callback)
{
    Init(eDialogType::GANG, title, message, yesOption, noOption, stack, std::move(callback));
    m_dd->SetVariable("id", gang_id);
}

void ConfirmationDialog::InitGems(const std::string& title, const std::string& message, int gemsAmount, const std::string& stack,
                                  Callback callback)
{
    // The callback runs inside this call and no screen is pushed, so the caller must be ready for
    // an answer before InitGems returns.
    if (gemsAmount <= 0) return callback(true);
    // The price takes the place of the yes text. With an empty no text m_hasNoOption is false, so
    // the back key gives no answer.
    Init(eDialogType::GEMS_SPEND, title, message, std::to_string(gemsAmount), "", stack, std::move(callback));
    m_dd->SetVariable("has_gems_button", true);
    m_dd->SetVariable("show_gems_balance", true);
    m_dd->SetVariable("gems_balance", PlayerData::GetResources()->GetResource(eResourceType::gems));
}

void ConfirmationDialog::PreferNo()
{
    // Only the screen's variable changes. m_hasNoOption stays as it was, so the back key still
    // answers no.
    m_dd->SetVariable("has_no_button", false);
    m_dd->SetVariable("prefers_no", true);
}

// Answers

void ConfirmationDialog::OnYesClicked()
{
    if (m_optionSelected) return;
    if (m_dialogType == eDialogType::TERMS_OF_SERVICE) PlayerData::TermsOfServiceConfirmed();
    Answer(true);
}

void ConfirmationDialog::OnNoClicked()
{
    if (!m_optionSelected) Answer(false);
}

void ConfirmationDialog::OnBackButton()
{
    if (m_hasNoOption) OnNoClicked(); // what has one button takes a press
}

void ConfirmationDialog::Answer(bool yes)
{
    ZT::FEScreenManager::Instance()->RemoveScreen(m_screen);
    // Set before the callback runs: a next question asked from there sets it to false again, and
    // setting it afterwards would block that question's buttons. For the same reason the member is
    // emptied before the call, not after it.
    m_optionSelected = true;
    std::exchange(m_callback, {})(yes); // it may ask the next question
}

void ConfirmationDialog::Close()
{
    ZT::FEScreenManager::Instance()->RemoveScreen(m_screen);
    m_callback = {};
}

void ConfirmationDialog::ShowTermsOfService() { HttpUtils::OpenWebPage(Localization::Get("TEXT_TermsOfService_URL")); }
void ConfirmationDialog::ShowPrivacyPolicy() { HttpUtils::OpenWebPage(Localization::Get("TEXT_PrivacyPolicy_URL")); }

const bool ConfirmationDialog::g_described = engine::Describe<ConfirmationDialog>("ConfirmationDialog")
                                                 .On<&ConfirmationDialog::OnYesClicked>("OnYesClicked")
                                                 .On<&ConfirmationDialog::OnNoClicked>("OnNoClicked")
                                                 .On<&ConfirmationDialog::OnBackButton>("OnBackButton")
                                                 .On<&ConfirmationDialog::ShowTermsOfService>("ShowTermsOfService")
                                                 .On<&ConfirmationDialog::ShowPrivacyPolicy>("ShowPrivacyPolicy")
                                                 .Requires<ZT::FEScreen>()
                                                 .Requires<ZT::Variables>();
