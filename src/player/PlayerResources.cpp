/*
 * Holds the player's amounts and fuel timers, which change by pushes and, ahead of them, by the
 * "_" operations. Fuel isn't kept as a count: FuelTank works it out from a timer, the server's
 * clock and the player's level. A push is read into copies that replace the state once all is
 * read; then emptied fuels are logged, listeners are signalled and a level-up is requested if due.
 * Gains and spending that the server reports go to analytics.
 */
#include "player/PlayerResources.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/base/BaseData.h"
#include "player/OwnRequests.h"
#include "player/SoundNumbers.h"
#include "player/WhoPlays.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

using engine::EnumText, engine::Value;
static constexpr size_t NUM_RESOURCES = size_t(eResourceType::NUM), NUM_FUELS = size_t(PlayerResources::eFuelType::NUM);
static constexpr int SPENDING_SERVICES = 1032; // product analytics and attribution

PlayerResources::PlayerResources()
{
    Handle("setPlayerResources", &PlayerResources::SetPlayerResources);
    Handle("updatePlayerResources", &PlayerResources::UpdatePlayerResources);
    Handle("logResourcesChanged", &PlayerResources::LogResourcesChanged);
}

const std::vector<eResourceType>& PlayerResources::ResourceTypes()
{
    // Built on the first call and kept, so the returned reference stays valid.
    static const std::vector<eResourceType> ALL = [] {
        std::vector<eResourceType> all;
        for (size_t type = 0; type < NUM_RESOURCES; ++type) all.push_back(eResourceType(type));
        return all;
    }();
    return ALL;
}

bool PlayerResources::CanAfford(const ResourceCollection& cost) const
{
    // Each entry is compared by itself with what is held, so this suits a cost that names a
    // resource once. An empty cost is affordable.
    return std::ranges::all_of(cost.m_items, [this](const auto& item) { return CanAfford(item); });
}

int PlayerResources::GetQuantityAffordable(const ResourceCollection& cost) const
{
    // The scarcest resource decides: 100 cash and 5 gems pay a cost of 30 cash and 2 gems min(3,
    // 2) = 2 times. A cost without positive amounts leaves the largest int.
    int quantity = std::numeric_limits<int>::max();
    for (const auto& item : cost.m_items)
        if (item.m_amount > 0) quantity = std::min(quantity, GetResource(item.m_resourceType) / item.m_amount);
    return quantity;
}

// Fuel

void PlayerResources::GetFuelParams(eFuelType type, int& max, float& refill)
{
    const FuelTank tank = FuelTank::Of(type, PlayerData::GetLevel());
    max = tank.m_max, refill = tank.m_refill;
}

int PlayerResources::GetFuel(double timer, int max, float refill, float& waitTime)
{
    return FuelTank{max, refill}.Count(timer, ServerTime::GetCurrentTimeInSeconds(), waitTime);
}

int PlayerResources::GetFuel(eFuelType type, int max, float refill, float& waitTime) const
{
    // A type without a timer is treated as timer 0, the same value that _FillFuel sets.
    return GetFuel(size_t(type) < NUM_FUELS ? m_fuelTimers[size_t(type)] : 0, max, refill, waitTime);
}

int PlayerResources::GetFuel(eFuelType type, float& waitTime) const
{
    int max = 0;
    float refill = 0;
    GetFuelParams(type, max, refill);
    return GetFuel(type, max, refill, waitTime);
}

int PlayerResources::GetFuel(eFuelType type) const
{
    float waitTime = 0;
    return GetFuel(type, waitTime);
}

double PlayerResources::GetTimeForFuel(eFuelType type, int target) const
{
    int max = 0;
    float refill = 0;
    GetFuelParams(type, max, refill);
    // The timer is the moment at which the tank was empty, and refill the seconds for one unit:
    // from 1000 at 300 each, the third unit is there at 1900.
    return m_fuelTimers.at(size_t(type)) + double(refill * float(target));
}

PlayerResources::eFuelType PlayerResources::GetFuelTypeForFlask(eResourceType flask)
{
    const auto fuel = GetFuelForFlask(flask);
    if (!fuel) Debug::LogErrorCat(EnumText(flask), " is not a flask type!");
    // Campaign fuel stands in after the error, so the caller still gets a type that has a timer.
    return fuel.value_or(eFuelType::campaign_fuel);
}

eResourceType PlayerResources::GetFlaskTypeForFuel(eFuelType type)
{
    if (type == eFuelType::titan_fuel) return eResourceType::titan_flasks;
    if (type == eFuelType::raid_fuel) return eResourceType::raid_flasks;
    if (type != eFuelType::campaign_fuel) Debug::LogErrorCat(EnumText(type), " does not have a flask");
    return eResourceType::campaign_flasks;
}

// Changes before the server answers

void PlayerResources::_SetResource(eResourceType type, int amount, bool sendUpdateSignal)
{
    if (size_t(type) < NUM_RESOURCES) m_resources[size_t(type)] = amount;
    SignalIf(sendUpdateSignal);
}

void PlayerResources::_SpendResource(eResourceType type, int amount, bool sendUpdateSignal)
{
    // Reckoned in 64 bits so that the subtraction can't overflow. The result may be negative:
    // spending 8 of 5 leaves -3.
    const int64_t left = int64_t(GetResource(type)) - amount;
    _SetResource(type, int(std::max<int64_t>(left, -LARGEST_AMOUNT)), sendUpdateSignal);
}

void PlayerResources::_SpendResources(const ResourceCollection& cost, bool sendUpdateSignal)
{
    // The single steps stay silent, so listeners hear once, when the whole cost is taken.
    for (const auto& item : cost.m_items) _SpendResource(item.m_resourceType, item.m_amount, false);
    SignalIf(sendUpdateSignal);
}

void PlayerResources::_RewardResource(eResourceType type, int amount, bool sendUpdateSignal)
{
    // With room for 100, 90 plus 20 gives 100, while 130 held already stays 130.
    const int held = GetResource(type), most = std::max(PlayerData::GetBase()->GetMaxStorage(type), held); // a gift never takes anything
    _SetResource(type, int(std::min<int64_t>(int64_t(held) + amount, most)), sendUpdateSignal);
}

void PlayerResources::_RewardResource(const ResourceCollection& reward, bool sendUpdateSignal)
{
    for (const auto& item : reward.m_items) _RewardResource(item.m_resourceType, item.m_amount, false);
    SignalIf(sendUpdateSignal);
}

void PlayerResources::_FillFuel(eFuelType fuelType, bool sendUpdateSignal)
{
    m_fuelTimers.at(size_t(fuelType)) = 0;
    SignalIf(sendUpdateSignal);
}

void PlayerResources::_EmptyFuel(eFuelType fuelType, bool sendUpdateSignal)
{
    // Starting the timer now makes the count 0, and refilling begins at this moment.
    m_fuelTimers.at(size_t(fuelType)) = ServerTime::GetCurrentTimeInSeconds();
    SignalIf(sendUpdateSignal);
}

// What the server pushes

static std::string_view CurrentRequest() // whose reply tells it
{
    const TransactionLogic* request = ServerTransactionController::Instance()->GetCurrentTransaction();
    return request ? request->GetHandlerID() : std::string_view();
}

// A set starts from zeros, so what it leaves out is lost and signals unless told otherwise. An
// update starts from what is held and signals only if "update" says so.
void PlayerResources::SetPlayerResources(ZT::DictReader& reader) { ReadResources(reader, {}, {}, true); }
void PlayerResources::UpdatePlayerResources(ZT::DictReader& reader) { ReadResources(reader, m_resources, m_fuelTimers, false); }

// What isn't told is as it is given here. Nothing changes when anything of it can't be read.
void PlayerResources::ReadResources(ZT::DictReader& reader, Amounts resources, Timers timers, bool sendSignal)
{
    for (size_t type = 0; type < NUM_RESOURCES; ++type)
        SerialiseWithin(reader, EnumText(eResourceType(type)), resources[type], -LARGEST_AMOUNT, LARGEST_AMOUNT);
    // For a set these are zeros, not the held timers, so LogEmptiedFuels skips them all.
    const Timers before = timers;
    for (size_t fuel = 0; fuel < NUM_FUELS; ++fuel) reader.Serialise(EnumText(eFuelType(fuel)), timers[fuel]);
    reader.Serialise("update", sendSignal);
    m_resources = resources;
    m_fuelTimers = timers;
    // Must follow the assignment, since it compares the old timers with the ones now held.
    LogEmptiedFuels(before);
    SignalIf(sendSignal);
    PlayerLevelUpLogic::SubmitWhenDue();
}

void PlayerResources::LogEmptiedFuels(const Timers& before) const
{
    for (size_t fuel = 0; fuel < NUM_FUELS; ++fuel) {
        const eFuelType type = eFuelType(fuel);
        int max = 0;
        float refill = 0, waitTime = 0;
        GetFuelParams(type, max, refill);
        // Logs only a fuel that had units by its old timer and has none by the new one. At 2000
        // with 300 seconds a unit, a timer moved from 1000 to 1900 takes it from 3 to 0.
        if (before[fuel] <= 0 || type == eFuelType::daily_summon || GetFuel(before[fuel], max, refill, waitTime) <= 0 || GetFuel(type) != 0)
            continue;
        Analytics::Log("out_of_fuel", Value::NewObject({{"fuel_type", EnumText(type)}, {"source", CurrentRequest()}}));
    }
}

void PlayerResources::AddHeldAmounts(const Value& event) const
{
    for (const eResourceType type : {eResourceType::gems, eResourceType::cash, eResourceType::metal, eResourceType::recruits})
        event.Set(EnumText(type), GetResource(type));
}

void PlayerResources::LogResourcesChanged(ZT::DictReader& reader)
{
    static constexpr std::string_view SESSION_REASONS[] = {"login", "createAccount", "resumeGame"};
    Analytics::DoUserUpdate();
    reader.IterateArray("resources", [&](int, ZT::DictReader* change) {
        if (!change) return;
        std::string type, reason;
        int amount = 0, balance = 0;
        change->Serialise("type", type);
        SerialiseWithin(*change, "amount", amount, -LARGEST_AMOUNT, LARGEST_AMOUNT);
        change->Serialise("reason", reason);
        change->Serialise("balance", balance);
        if (type.empty() || amount == 0) return;
        // The amount goes out without its sign; the event's name tells spending from gaining.
        const Value event = Value::NewObject({{"currency_type", type}, {"amount", std::abs(amount)}, {"balance", balance}});
        AddHeldAmounts(event);
        if (amount < 0) {
            event.Set("source", CurrentRequest());
            event.Set("item", reason);
            Analytics::Log("currency_spent", event, SPENDING_SERVICES);
            if (const auto events = AeoEvents::Instance()) events->OnResourceSpend(type);
            return;
        }
        // What is credited with these reasons isn't logged as a gain.
        if (std::ranges::find(SESSION_REASONS, reason) != std::end(SESSION_REASONS)) return;
        event.Set("source", reason);
        const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
        Analytics::LogCurrencyGained("currency_gained", event, SPENDING_SERVICES, reason, type, amount,
                                     tweaks.m_currencyGainedLogBatchDelay);
        // Copied because the event is a shared handle that the delayed batch may still hold.
        if (tweaks.m_sendDebugCurrencyGainedLogs) Analytics::Log("currency_gained_debug", event.Copy());
    });
}
