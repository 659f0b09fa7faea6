#pragma once
// Requests by which members keep up their clan's buffs, and take what these give to each of them.
#include "gamedata/GameEnums.h"
#include "server/TransactionLogic.h"
#include <map>

class DonateToClanBuffLogic : public TransactionLogic { // one token
public:
    DonateToClanBuffLogic(eClanBuffCategory category, bool isSmallToken) : m_category(category), m_isSmallToken(isSmallToken) {}
    std::string_view GetHandlerID() const override { return "donateToClanBuff"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;
    bool HandleResponse(const std::string& json) override;

private:
    const eClanBuffCategory m_category;
    const bool m_isSmallToken;
};

class CollectBuildTimeBuffLogic : public TransactionLogic { // all that is being built is finished sooner
public:
    std::string_view GetHandlerID() const override { return "collectBuildTimeBuff"; }
    std::map<int, float> PlotBuildTime; // by how many seconds, once it is submitted

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;
    bool HandleResponse(const std::string&) override { return true; }
};

class CollectCashVanBuffLogic : public TransactionLogic {
public:
    explicit CollectCashVanBuffLogic(int cash) : m_cash(cash) {} // as much as can be stored
    std::string_view GetHandlerID() const override { return "collectCashVanBuff"; }

protected:
    void GetData(ZT::DictWriter& writer) override;
    void Apply() override;
    bool HandleResponse(const std::string&) override { return true; }

private:
    const int m_cash;
};
