/*
 * Holds the data of one bucket, replaced by SetData or merged by UpdateData, and tells the
 * listeners after either. Both end in the UpdateData without arguments, which stamps the time
 * before the signal and the callbacks go out. Getters without a default read through Need, which
 * throws for a missing key.
 */
#include "server/buckets/ServerDataBucket.h"
#include "engine/core/World.h"
#include "foundation/scene/SigslotController.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/ServerTime.h"

using engine::Value;

static constexpr double NEVER = -0.9; // and everything below

// With m_validUntil 100 the data is valid at 99 and no longer at 100; NEVER_EXPIRES, -1, lies
// below NEVER and skips the clock.
bool ServerDataBucket::IsDataValid() const
{
    return HasData() && (m_validUntil <= NEVER || m_validUntil > ServerTime::GetCurrentTimeInSeconds());
}

void ServerDataBucket::SetData(double timeout, const Value& data)
{
    m_data = data;
    m_validUntil = timeout;
    UpdateData();
}

void ServerDataBucket::UpdateData(const Value& data)
{
    // Data with a = 1, b = 2 updated with b = 3 keeps a = 1; after Clear the new data is taken
    // whole.
    if (HasData())
        for (const auto [key, value] : data.Entries()) m_data.Set(key, value);
    else
        m_data = data;
    UpdateData();
}

void ServerDataBucket::UpdateData()
{
    m_updatedTime = engine::World::Current().GetClock().RealTime();
    SendUpdatedMessages();
}

void ServerDataBucket::SendUpdatedMessages()
{
    const auto self = shared_from_this(); // a receiver may remove it
    if (const auto signals = ZT::SigslotController::Instance()) signals->SendSignal(ServerDataBucketController::UPDATED_SIGNAL, self);
    // A copy, because a callback may register or unregister, which would change the list during
    // the loop.
    const Callbacks called = *m_updatedCallbacks;
    for (const OnBucketUpdatedDelegate& callback : called) callback(*this);
    // Works on the shared list after the loop and drops callbacks whose target is gone.
    std::erase_if(*m_updatedCallbacks, [](const auto& callback) { return !callback; });
}

const Value& ServerDataBucket::Need(std::string_view key) const
{
    const Value* found = m_data.Find(key);
    if (!found) throw engine::ValueError(fmt::format("the bucket {} has no {}", m_id, key));
    return *found;
}

std::string ServerDataBucket::GetString(std::string_view key, std::string_view defaultVal) const
{
    // The default is for a missing key only: a value that is no text gives an empty string.
    return ContainsKey(key) ? GetString(key) : std::string(defaultVal);
}

std::vector<std::string> ServerDataBucket::GetStringList(std::string_view key) const
{
    std::vector<std::string> list;
    for (const Value& item : Need(key).Items()) list.emplace_back(item.AsText());
    return list;
}

std::vector<int> ServerDataBucket::GetIntList(std::string_view key) const
{
    std::vector<int> list;
    for (const Value& item : Need(key).Items()) list.push_back(item.ToInt32());
    return list;
}

// Null is for a value of another kind; a missing key throws in Need.
Value ServerDataBucket::GetArrayList(std::string_view key) const { return Need(key).IsList() ? Need(key) : Value(); }
