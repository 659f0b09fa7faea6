#pragma once
// What the player has subscribed to, VIP above all, with a reward for each of its days.
#include "engine/core/Enum.h"
#include "player/PlayerModel.h"
#include <memory>
#include <string>
#include <vector>

struct SubscriptionDefinition;

class SubscriptionData {
public:
    enum class eState { BUY, COLLECT, WAITING, FULLY_COLLECTED };
    explicit SubscriptionData(std::string type) : m_type(std::move(type)) {}
    const std::string& GetType() const { return m_type; }
    std::shared_ptr<const SubscriptionDefinition> GetDefinition() const;
    bool IsActive() const;
    int GetDaysRemaining() const;
    double GetFinishTime() const { return m_finishTime; } // by the server's clock
    int GetDaysToCollect() const { return m_days; }
    eState GetState(double& nextChangeTime) const; // when it will be another one, 0 when that depends on the player
    void Read(ZT::DictReader& reader);

private:
    std::string m_type;
    double m_collectTime = 0, m_finishTime = 0;
    int m_days = 0; // rewards still to be collected
};
ENUM_NAMES(SubscriptionData::eState, BUY, COLLECT, WAITING, FULLY_COLLECTED)

class PlayerSubscriptions : public PlayerModel {
public:
    PlayerSubscriptions();
    engine::Event<> m_subscriptionsUpdatedEvent;
    std::shared_ptr<SubscriptionData> GetSubscription(const std::string& type); // an empty one when the server told of none
    int GetSubscriptionDays(std::string_view type) const;
    bool HasActiveSub(const std::string& type) { return GetSubscription(type)->IsActive(); }

private:
    void SetAllSubscriptions(ZT::DictReader& reader);
    void SetSubscription(ZT::DictReader& reader);
    void ReadSubscription(ZT::DictReader& reader);
    std::vector<std::shared_ptr<SubscriptionData>> m_subscriptions;
};

namespace PlayerData {
PlayerSubscriptions* GetSubscriptions();
}
