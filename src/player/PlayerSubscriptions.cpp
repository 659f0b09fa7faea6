#include "player/PlayerSubscriptions.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/shop/IapParams.h"
#include "server/ServerTime.h"

static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

std::shared_ptr<const SubscriptionDefinition> SubscriptionData::GetDefinition() const
{
    return IapParams::Instance()->GetSubscriptionByType(m_type);
}

bool SubscriptionData::IsActive() const { return GetDefinition() && Now() < m_finishTime; }
int SubscriptionData::GetDaysRemaining() const
{
    return int(std::clamp((m_finishTime - Now()) * double(ZT::MathUtils::SECONDS_TO_DAYS), 0., 1e9));
}

SubscriptionData::eState SubscriptionData::GetState(double& nextChangeTime) const
{
    const double now = Now();
    nextChangeTime = 0;
    if (m_days != 0) {
        if (now > m_collectTime) return eState::COLLECT;
        nextChangeTime = m_collectTime;
        return eState::WAITING;
    }
    if (now >= m_finishTime) return eState::BUY;
    nextChangeTime = m_finishTime;
    return eState::FULLY_COLLECTED;
}

void SubscriptionData::Read(ZT::DictReader& reader)
{
    reader.Serialise("type", m_type);
    reader.Serialise("collect_time", m_collectTime);
    reader.Serialise("finish_time", m_finishTime);
    reader.Serialise("days", m_days);
}

PlayerSubscriptions::PlayerSubscriptions()
{
    Handle("setAllSubscriptions", &PlayerSubscriptions::SetAllSubscriptions);
    Handle("setSubscription", &PlayerSubscriptions::SetSubscription);
}

void PlayerSubscriptions::SetAllSubscriptions(ZT::DictReader& reader)
{
    reader.IterateArray("subscriptions", [&](int, ZT::DictReader* subscription) {
        if (subscription) ReadSubscription(*subscription);
    });
    m_subscriptionsUpdatedEvent();
}

void PlayerSubscriptions::SetSubscription(ZT::DictReader& reader)
{
    ReadSubscription(reader);
    m_subscriptionsUpdatedEvent();
}

void PlayerSubscriptions::ReadSubscription(ZT::DictReader& reader)
{
    std::string type;
    reader.Serialise("type", type);
    GetSubscription(type)->Read(reader);
}

std::shared_ptr<SubscriptionData> PlayerSubscriptions::GetSubscription(const std::string& type)
{
    for (const auto& known : m_subscriptions)
        if (known->GetType() == type) return known;
    return m_subscriptions.emplace_back(std::make_shared<SubscriptionData>(type));
}

int PlayerSubscriptions::GetSubscriptionDays(std::string_view type) const
{
    for (const auto& known : m_subscriptions)
        if (known->GetType() == type) return known->GetDaysRemaining();
    return 0;
}
