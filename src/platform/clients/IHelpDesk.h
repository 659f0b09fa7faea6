#pragma once
// The help desk: questions and answers, and talks with its people. The desktop has no client of it, so there may be none.
#include "engine/core/Value.h"
#include "engine/core/WorldLocal.h"
#include <memory>
#include <string>

class IHelpDesk {
public:
    virtual ~IHelpDesk() = default;
    static IHelpDesk* Find() { return g_client->get(); }
    static void Use(std::shared_ptr<IHelpDesk> client) { *g_client = std::move(client); }

    virtual void Install(const std::string& apiKey, const std::string& domain, const std::string& appId,
                         const engine::Value& configuration) = 0;
    virtual void Login(const std::string& identifier, const std::string& name, const std::string& email) = 0;
    virtual void ShowFAQs(const engine::Value& configuration) = 0;
    virtual void ShowFAQSection(const std::string& section, const engine::Value& configuration) = 0;
    virtual void ShowSingleFAQ(const std::string& question, const engine::Value& configuration) = 0;
    virtual void ShowConversation(const engine::Value& configuration) = 0;
    virtual void LeaveBreadcrumb(const std::string& breadcrumb) = 0;
    virtual void RegisterDeviceToken(const std::string& token) = 0; // a secret
    virtual void HandlePush(const engine::Value& data) = 0;
    virtual void OnApplicationQuit() = 0;

private:
    static inline const engine::WorldLocal<std::shared_ptr<IHelpDesk>> g_client;
};
