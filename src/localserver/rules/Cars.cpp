// The garage: cars grow, get components, and end in the scrapyard.
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/CarParams.h"
#include "localserver/rules/Rules.h"
#include "rules/CarGrowth.h"

using engine::Value;

struct Car {
    Value m_state;
    std::shared_ptr<const CarDefinition> m_definition;
    std::shared_ptr<const CarLevelDefinition> m_levels;
    Car(Call& call, std::string_view uid)
        : m_state(call.Player().Cars()[uid]), m_definition(CarParams::Instance()->GetCarDef(m_state["d"].ToText())),
          m_levels(m_definition ? CarParams::Instance()->GetCarLevelDef(m_definition->m_rarity) : nullptr)
    {
        if (!m_levels) throw Refusal("there is no such car");
    }
    int Level() const { return m_state["l"].ToInt32(); }
    const BuffSlotDefinition& Slot(size_t slot) const { return m_definition->m_buffSlots[slot]; }
    void Install(size_t slot)
    {
        const Value& slots = m_state["b"];
        while (slots.Size() <= slot) slots.Add("");
        slots[slot] = engine::EnumText(Slot(slot).m_componentId);
    }
};

static void LevelUpCar(Call& call)
{
    Car car(call, call.Text("car_uid"));
    const int next = car.Level() + 1;
    const auto cost = CarGrowth::GetCost(*car.m_definition, *car.m_levels, next);
    if (!cost) throw Refusal("the car can't grow any further");
    const Value& scrapyard = call.State()["base"]["scrapyard"][0];
    if (!CarGrowth::IsAllowed(car.Level(), scrapyard.IsObject() ? scrapyard["level"].ToInt32() : -1))
        throw Refusal("the scrapyard is too small");
    call.Player().Take(*cost);
    if (const int slot = CarGrowth::GetSlotOpenedAt(*car.m_definition, *car.m_levels, next); slot >= 0) car.Install(size_t(slot));
    car.m_state.Set("l", next);
    call.PushResources();
}

static void InstallCarComponent(Call& call)
{
    Car car(call, call.Text("car_uid"));
    const size_t slot = size_t(call.Number("buff_slot"));
    if (slot >= car.m_definition->m_buffSlots.size()) throw Refusal("the car has no such slot");
    const bool isFree = call.m_body["is_free"].ToBool() && !Account::Bit(call.State()["tutorial"], COMPONENT_LESSON);
    if (!isFree) call.Player().Take(engine::EnumText(car.Slot(slot).m_componentId), car.Slot(slot).m_numComsRequired);
    car.Install(slot);
    call.PushResources();
}

static void SalvageCar(Call& call)
{
    const Value rewards = Value::NewObject();
    for (const Value& uid : call.m_body["car_uids"].Items()) {
        const Car car(call, uid.AsText());
        AddTo(rewards, Value::NewObject({{"cubes", car.m_levels->GetCubes(car.Level())}}));
        const std::string& own = car.m_definition->m_salvageLootDef;
        const std::string& loot = own.empty() ? car.m_levels->m_salvageLootDef : own;
        call.Player().Cars().Remove(uid.AsText());
        if (loot.empty()) continue;
        const Value parts = call.m_host.GetLoot().Draw(loot);
        parts.Remove("cubes"); // as many come as the press has promised
        AddTo(rewards, parts);
    }
    call.Give(rewards);
    call.m_own.Set("rewards", call.WithoutLost(rewards));
}

const Rules& CarRules()
{
    static const Rules RULES = {{"levelUpCar", LevelUpCar}, {"installCarComponent", InstallCarComponent}, {"salvageCar", SalvageCar}};
    return RULES;
}
