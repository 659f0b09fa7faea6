#pragma once
// The system's window for a new e-mail. The desktop has none that takes attachments, so there may be none.
#include "engine/core/WorldLocal.h"
#include <memory>
#include <string>

class IMailComposer {
public:
    virtual ~IMailComposer() = default;
    static IMailComposer* Find() { return g_client->get(); }
    static void Use(std::shared_ptr<IMailComposer> client) { *g_client = std::move(client); }

    virtual void Open(const std::string& recipient, const std::string& subject, const std::string& plainBody,
                      const std::string& attachment = {}) = 0; // the path of a file

private:
    static inline const engine::WorldLocal<std::shared_ptr<IMailComposer>> g_client;
};
