#pragma once
// Asks for newer copies of the design tables, which come as pushed commands.
#include "server/TransactionLogic.h"

class GetGameParamsLogic : public TransactionLogic {
public:
    std::string_view GetHandlerID() const override { return "getGameParams"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
};
