#pragma once
// Requests by which members keep up their clan's buffs, and take what these give to each of them.
#include "gamedata/GameEnums.h"
#include "server/TransactionLogic.h"
#include <vector>

class DonateToClanBuffLogic : public Request<"donateToClanBuff"> { // one token
public:
    DonateToClanBuffLogic(eClanBuffCategory category, bool isSmallToken) : m_category(category), m_isSmallToken(isSmallToken) {}

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;
    bool HandleResponse(const std::string& json) override;

private:
    const eClanBuffCategory m_category;
    const bool m_isSmallToken;
};

class CollectBuildTimeBuffLogic : public Request<"collectBuildTimeBuff"> { // all that is being built is finished sooner
public:
    std::vector<std::pair<int, float>> PlotBuildTime; // plots, and by how many seconds, once it is submitted

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;
};

class CollectCashVanBuffLogic : public Request<"collectCashVanBuff"> {
public:
    explicit CollectCashVanBuffLogic(int cash) : m_cash(cash) {} // as much as can be stored

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;

private:
    const int m_cash;
};
