#pragma once
// The help desk of the desktop: every question leads to the page that explains the game, in the player's browser.
#include "platform/clients/IHelpDesk.h"

class HelpPages : public IHelpDesk {
public:
    void ShowFAQs(const engine::Value& configuration) override;
    void ShowFAQSection(const std::string&, const engine::Value& configuration) override { ShowFAQs(configuration); }
    void ShowSingleFAQ(const std::string&, const engine::Value& configuration) override { ShowFAQs(configuration); }
    void ShowConversation(const engine::Value& configuration) override { ShowFAQs(configuration); }
    void Install(const std::string&, const std::string&, const std::string&, const engine::Value&) override {}
    void Login(const std::string&, const std::string&, const std::string&) override {}
    void LeaveBreadcrumb(const std::string&) override {}
    void RegisterDeviceToken(const std::string&) override {}
    void HandlePush(const engine::Value&) override {}
    void OnApplicationQuit() override {}
};
