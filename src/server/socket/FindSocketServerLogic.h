#pragma once
// Asks the game server for the addresses of the lasting connection.
#include "foundation/serialiser/DictReader.h"
#include "server/TransactionLogic.h"
#include <vector>

class FindSocketServerLogic : public Request<"findSocketServerLogic"> {
public:
    const std::vector<std::string>& GetUrls() const { return m_urls; }
    bool ShouldLogAfterSocketConnect() const { return false; }

protected:
    bool HandleResponse(const std::string& json) override
    {
        ZT::DictReader(json).Serialise("urls", m_urls);
        return true;
    }

private:
    std::vector<std::string> m_urls;
};
