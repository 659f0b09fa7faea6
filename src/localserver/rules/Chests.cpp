// The chests that fill with whom the player beats: one with gang members, one with rivals. An opened one rests for a while.
#include "gamedata/base/ResourceParams.h"
#include "gamedata/clan/RaidParams.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/rules/Rules.h"
#include "rules/SkipPrice.h"

using engine::Value;

static constexpr double REST = 8 * 3600;

static const Value& Chest(Call& call)
{
    const Value& chest = call.State()["chests"][call.Text("chest_type")];
    if (!chest.IsObject()) throw Refusal("there is no such chest");
    return chest;
}

// One in three of the gangs' chests wants a colour.
static void StartAnew(Call& call, const Value& chest)
{
    chest.Set("count", 0);
    chest.Remove("ts");
    chest.Remove("color");
    constexpr int COLOURS = 5;
    if (call.Text("chest_type") == "enemy_chest" && call.Dice().Range(0, 3) == 0)
        chest.Set("color", engine::EnumText(eElement(call.Dice().Range(0, COLOURS))));
    call.PushCounters();
}

static eElement ColourOf(const std::string& item)
{
    if (const auto resource = engine::ParseEnum<eResourceType>(item)) {
        const auto definition = ResourceParams::Instance()->GetItemDef(*resource);
        return definition ? definition->m_element : eElement::NUM;
    }
    const auto equipment = EquipmentParams::Instance()->GetItemDef(item);
    return equipment ? equipment->m_element : eElement::NUM;
}

static Value Open(Call& call, const Value& chest)
{
    if (call.Text("chest_type") == "hero_chest") {
        const RaidParams& raids = *RaidParams::Instance();
        return call.m_host.GetLoot().Draw(raids.m_chestTiers.at(size_t(raids.GetChestTier(TrophiesOf(call.Player())))).m_lootId);
    }
    const auto& missions = MissionParams::Instance()->m_missions;
    const size_t next = std::min(size_t(call.Player().GetNumber("campaign")), missions.size() - 1);
    const auto wanted = engine::ParseEnum<eElement>(chest["color"].AsText());
    return call.m_host.GetLoot().Draw(fmt::format("gang_{}", missions[next]->m_seasonIndex + 1), [&](const std::string& item) {
        const eElement colour = ColourOf(item);
        return int(!wanted || colour == eElement::NUM || colour == *wanted);
    });
}

void FillChest(Call& call, std::string_view type, int beaten)
{
    const Value& chest = call.State()["chests"][type];
    if (chest["ts"].ToDouble() > 0) return; // it rests
    chest.Set("count", std::min(chest["count"].ToInt32() + beaten, chest["target"].ToInt32()));
}

static void CollectChest(Call& call)
{
    const Value& chest = Chest(call);
    if (chest["ts"].ToDouble() > 0 || chest["count"].ToInt32() < chest["target"].ToInt32()) return call.PushCounters();
    const Value prize = Open(call, chest);
    chest.Set("ts", call.m_now + REST);
    call.PushCounters();
    if (prize.Size()) call.SendMail(fmt::format("{}:{:.0f}", call.Text("chest_type"), call.m_now), "chest_collect", prize);
}

static void UpdateChest(Call& call)
{
    const Value& chest = Chest(call);
    if (chest["ts"].ToDouble() > 0 && call.IsOver(chest["ts"].ToDouble()))
        StartAnew(call, chest);
    else
        call.PushCounters();
}

static void SkipChestCooldown(Call& call)
{
    const Value& chest = Chest(call);
    if (chest["ts"].ToDouble() <= 0) throw Refusal("the chest isn't resting");
    PayToSkip(call, call.Number("gems"),
              GetSkipPrice(EconomyParams::eTimerType::ChestCooldown, chest["ts"].ToDouble(), call.m_now + PRICE_IS_SHOWN));
    StartAnew(call, chest);
    call.PushResources();
}

const Rules& ChestRules()
{
    static const Rules RULES = {{"collectChest", CollectChest}, {"updateChest", UpdateChest}, {"skipChestCooldown", SkipChestCooldown}};
    return RULES;
}
