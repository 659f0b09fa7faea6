#pragma once
// A car's next level: what it changes, what it costs, and the components in the car's slots.
#include "engine/core/Value.h"
#include "gamedata/ResourceCollection.h"
#include "player/roster/RosterData.h"
#include "ui/screens/SingletonFEScreen.h"

namespace engine {
class Graph;
}
namespace ZT {
class Variables;
}

class CarLevelUpScreen : public ZT::SingletonFEScreen<CarLevelUpScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_LEVEL_UP_CAR";
    using Dictionary = engine::Ref<ZT::Variables>; // of what was pressed
    RosterData::CarPtr m_car;                      // who opens the screen sets it

    void Init(RosterData::CarPtr car) { m_car = std::move(car); }
    void Refresh();
    void OnLevelUp();
    void OnInstallInSlot(Dictionary slot);
    void OnBack();
    static void ShowCar(ZT::Variables& dd, const RosterData::Car& car);                 // as it is now
    static engine::Value DescribeSlot(const BuffSlotDefinition& definition, int index); // what belongs into it, and what it does then

    void Awake() override;

private:
    void OnTransitionInFinished();
    engine::Value DescribeSlots(int& openSlots) const;
    static void ShowStats(ZT::Variables& dd, const RosterData::Car& car, int level, const std::string& suffix);
    const char* WhyNot() const; // it can't rise: "Available" when it can
    void ShowCost();
    void ShowResource(eResourceType type, const std::string& name);
    void OnCanAfford(bool canAfford);
    engine::Ref<engine::Graph> m_fsm;
    ResourceCollection m_cost; // of the next level
    static const bool g_described;
};
