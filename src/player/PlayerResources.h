#pragma once
// How much the player has of everything, and the fuels that come back by themselves. The server sets it; requests change it at once by the
// operations that begin with "_".
#include "gamedata/ResourceCollection.h"
#include "player/PlayerModel.h"
#include "rules/FuelTank.h"
#include <array>
#include <string>
#include <vector>

namespace engine {
class Value;
}

class PlayerResources : public PlayerModel {
public:
    using eFuelType = ::eFuelType;

    PlayerResources();
    static const std::vector<eResourceType>& ResourceTypes(); // all of them

    engine::Event<> m_resourcesUpdatedEvent;
    void SignalResourcesUpdated() { m_resourcesUpdatedEvent(); }

    int GetResource(eResourceType type) const { return size_t(type) < m_resources.size() ? m_resources[size_t(type)] : 0; }
    bool CanAfford(const ResourceCollection& cost) const;
    bool CanAfford(const ResourceCollection::Item& item) const { return GetResource(item.m_resourceType) >= item.m_amount; }
    int GetQuantityAffordable(const ResourceCollection& cost) const; // how often it can be paid
    static bool IsAscensionItem(eResourceType type) { return type >= eResourceType::a1_1 && type <= eResourceType::a4_7; }

    // A fuel's timer is the time at which it was empty, 0 when it is full.
    int GetFuel(eFuelType type) const;
    int GetFuel(eFuelType type, float& waitTime) const; // seconds until the next unit, 0 when it is full
    int GetFuel(eFuelType type, int max, float refill, float& waitTime) const;
    static int GetFuel(double timer, int max, float refill, float& waitTime);
    static void GetFuelParams(eFuelType type, int& max, float& refill);
    double GetTimeForFuel(eFuelType type, int target) const; // when it will hold that much
    static eFuelType GetFuelTypeForFlask(eResourceType flask);
    static eResourceType GetFlaskTypeForFuel(eFuelType type);

    void _SetResource(eResourceType type, int amount, bool sendUpdateSignal = true);
    void _SpendResource(eResourceType type, int amount, bool sendUpdateSignal = true); // nobody asks whether it is there
    void _SpendResources(const ResourceCollection& cost, bool sendUpdateSignal = true);
    void _RewardResource(eResourceType type, int amount, bool sendUpdateSignal = true); // as much as can be stored
    void _RewardResource(const ResourceCollection& reward, bool sendUpdateSignal = true);
    void _FillFuel(eFuelType fuelType, bool sendUpdateSignal = true);
    void _EmptyFuel(eFuelType fuelType, bool sendUpdateSignal = true);

private:
    using Amounts = std::array<int, size_t(eResourceType::NUM)>;
    using Timers = std::array<double, size_t(eFuelType::NUM)>;
    void SetPlayerResources(ZT::DictReader& reader);
    void UpdatePlayerResources(ZT::DictReader& reader);
    void LogResourcesChanged(ZT::DictReader& reader);
    void ReadResources(ZT::DictReader& reader, Amounts resources, Timers timers, bool sendSignal);
    void LogEmptiedFuels(const Timers& before) const;
    void AddHeldAmounts(const engine::Value& event) const;
    void SignalIf(bool wanted)
    {
        if (wanted) m_resourcesUpdatedEvent();
    }
    Amounts m_resources{};
    Timers m_fuelTimers{};
};

namespace PlayerData {
PlayerResources* GetResources();
}
