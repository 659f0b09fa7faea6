#pragma once
// Tells where the player heard of the game.
#include "server/TransactionLogic.h"

class RecordInstallReferrer : public TransactionLogic {
public:
    explicit RecordInstallReferrer(const std::string& installReferrer) { m_data.Serialise("install_referrer", installReferrer); }
    std::string_view GetHandlerID() const override { return "recordInstallReferrer"; }
};
