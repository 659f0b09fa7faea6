/*
 * Builds the document of a new player, and queries and changes the one that an Account holds. The
 * request's time goes in through SetTime first, since GetStorage, and through it Add, judges
 * builders by it. Resources, counters and uids are branches of the same document, so a change
 * shows in State at once. Flags and small levels are packed into lists of bytes, which the static
 * helpers at the end read and write.
 */
#include "localserver/Account.h"
#include "gamedata/heroes/LevelingParams.h"
#include "rules/BaseWork.h"
#include <fmt/format.h>
#include <random>

using engine::Value;

// Joins four random numbers, each padded with zeros to eight hex digits, so that the key keeps its
// length of 32 characters when a number is small.
static std::string RandomKey()
{
    std::random_device random;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random());
}

static Value NewHero(std::string_view definition) { return Value::NewObject({{"d", definition}, {"a", 0}, {"x", 0}, {"s", 0}}); }
static Value NewEquipment(std::string_view definition) { return Value::NewObject({{"d", definition}, {"x", 0}, {"a", 0}}); }

// The crew stands in the order of its rarity: the rarest first. Teachers are there for the first lessons.
static Value FirstCrew(int& nextUid)
{
    // With uids counted from 1, the crew gets h1 to h5 and the teachers h6 to h9.
    static constexpr const char *CREW[] = {"pepper", "moss", "nan", "luna", "bea"},
                                *TEACHERS[] = {"dummy_red", "dummy_green", "dummy_blue", "dummy_purple"};
    const Value heroes = Value::NewObject(), team = Value::NewList();
    for (const char* definition : CREW) {
        const std::string uid = fmt::format("h{}", nextUid++);
        heroes.Set(uid, NewHero(definition));
        team.Add(uid);
    }
    // Teachers join the roster but not the team.
    for (const char* definition : TEACHERS) heroes.Set(fmt::format("h{}", nextUid++), NewHero(definition));
    const Value teams = Value::NewObject({{"1", team},
                                          {"def", "1"},
                                          {"items", Value::NewObject({{"1", Value::NewList({"", "", "", ""})}})},
                                          {"cars", Value::NewObject({{"1", Value::NewList({"", "", "", "", ""})}})}});
    // The other teams start as empty lists, up to the number that LevelingParams allows, so that
    // table has to be loaded before an account is made.
    for (int other = 2; other <= LevelingParams::Instance()->m_maxTeams; ++other) teams.Set(std::to_string(other), Value::NewList());
    return Value::NewObject({{"capacity", 0}, {"heroes", heroes}, {"cars", Value::NewObject()}, {"teams", teams}});
}

static Value FirstEquipment(int& nextUid)
{
    const Value items = Value::NewObject();
    // Goes on with the count that FirstCrew left: after h9 come e10 and e11.
    for (const char* definition : {"gloves_common", "boots_common"}) items.Set(fmt::format("e{}", nextUid++), NewEquipment(definition));
    return Value::NewObject({{"items", items}, {"slots", Value::NewObject()}});
}

// The first cash farm is built in a lesson.
static Value FirstBase(double now, bool hasCashFarm)
{
    // Buildings of a kind form a list, even when there is just one; an empty list means that none
    // is built.
    const auto building = [&](int plot) { return Value::NewList({Value::NewObject({{"plot", plot}, {"level", 0}, {"farm_ts", now}})}); };
    return Value::NewObject({{"stronghold", building(0)},
                             {"cash_farm", hasCashFarm ? building(1) : Value::NewList()},
                             {"metal_farm", building(2)},
                             {"builders", Value::NewList()},
                             {"training_research", Value::NewList({128})},
                             {"crafting_research", Value::NewList({128})}});
}

// A player who knows the game starts with the lessons marked as done and with the cash farm. Both
// hang on the same flag, because otherwise the lesson builds the farm.
Value Account::NewState(int id, double now, bool knowsTheGame)
{
    int nextUid = 1;
    const Value state = Value::NewObject();
    state.Set("id", id);
    state.Set("key", fmt::format("{}:{}", id, RandomKey()));
    state.Set("name", "");
    state.Set("created", now);
    state.Set("level", 0);
    state.Set("campaign", 0);
    state.Set("played", Value::NewObject({{"play_time", 0.}, {"days_active", 0}, {"until", 0.}})); // seconds; when he was last seen playing
    state.Set("avatar", -1);
    // Three full bytes and the top three bits of 224 make 24 + 3 = 27 lessons, bits 0 to 26.
    state.Set("tutorial", knowsTheGame ? Value::NewList({255, 255, 255, 224}) : Value::NewList()); // a bit for each lesson that is done
    // Enough for a few calls, and for the first hero to ascend.
    state.Set(
        "resources",
        Value::NewObject(
            {{"gems", 50}, {"cash", 600}, {"metal", 1500}, {"recruits", 20}, {"xp", 0}, {"summon_tokens", 3}, {"a1_1", 2}, {"a1_2", 1}}));
    state.Set("base", FirstBase(now, knowsTheGame));
    state.Set("roster", FirstCrew(nextUid));
    state.Set("equipment", FirstEquipment(nextUid));
    // Has to follow the crew and the equipment, which both advance the count. It is 12 here, and
    // NewUid goes on from there.
    state.Set("next_uid", nextUid);
    state.Set("clan_buffs", Value::NewObject({{"build_time", 0.}, {"cash_van", 0.}, {"titan_fuel", 0.}})); // when they were last taken
    state.Set("progress", Value::NewObject({{"campaign_stars", Value::NewList()},
                                            {"side_mission_stars", Value::NewList()},
                                            {"star_chests_claimed", Value::NewList()}}));
    state.Set("chests", Value::NewObject({{"hero_chest", Value::NewObject({{"count", 0}, {"target", 15}})},
                                          {"enemy_chest", Value::NewObject({{"count", 0}, {"target", 60}})}}));
    state.Set("raid", Value::NewObject({{"score", 0}}));
    state.Set("raids", Value::NewList());
    state.Set("daily_reward", Value::NewObject({{"daily_reward", 0}, {"daily_reward_ts", 0}}));
    state.Set("counters", Value::NewObject());
    state.Set("achievements", Value::NewObject());
    state.Set("tasks", Value::NewObject());
    state.Set("quests", Value::NewList());
    state.Set("market", Value::NewObject());
    state.Set("offers_taken", Value::NewObject());
    state.Set("subscriptions", Value::NewList());
    state.Set("mail", Value::NewList());
    state.Set("letters", 0);
    state.Set("unknown",
              Value::NewObject({{"heroes", Value::NewObject()}, {"cars", Value::NewObject()}, {"equipment", Value::NewObject()}}));
    return state;
}

// Gives the most that the stores can hold of a resource. A name that isn't a resource, or a
// resource without a store, has no limit and gets the largest int.
int Account::GetStorage(std::string_view resource) const
{
    const auto type = engine::ParseEnum<eResourceType>(resource);
    const eBuildingType store = type ? BaseWork::GetStore(*type) : eBuildingType::NUM;
    if (store == eBuildingType::NUM) return std::numeric_limits<int>::max();
    const Value& base = m_state["base"];
    std::vector<int> levels;
    for (const Value& one : base[engine::EnumText(store)].Items()) levels.push_back(one["level"].ToInt32());
    // A builder who is done by m_now counts as one more level for his building: with levels 3 and
    // 5 and a finished builder at index 1, the storage is worked out from 3 and 6. A negative
    // index becomes a huge size_t and fails the check against the size, as does one past the end.
    for (const Value& builder : base["builders"].Items())
        if (const auto index = size_t(builder["index"].ToInt32());
            builder["type"].AsText() == engine::EnumText(store) && builder["ts"].ToDouble() <= m_now && index < levels.size())
            ++levels[index];
    return BaseWork::GetStorage(*type, levels);
}

// What the game does too: a gift cuts an overfull store.
void Account::Add(std::string_view resource, int amount)
{
    const int held = Held(resource);
    // The limit is never below what is held, so a gain can't reduce it: with room for 1000, 900 +
    // 300 gives 1000, while 1200 + 300 stays 1200. A negative amount has no upper limit to heed
    // and stops at 0.
    const int most = amount > 0 ? std::max(GetStorage(resource), held) : std::numeric_limits<int>::max();
    // The sum is made in 64 bits, so that a large gain can't overflow before it is clamped.
    m_state["resources"].Set(resource, int(std::clamp<int64_t>(int64_t(held) + amount, 0, most)));
}

void Account::Take(std::string_view resource, int amount)
{
    const int held = Held(resource);
    // A negative amount is refused too, as subtracting it would add to the resource. The check
    // comes before the write, so a refused amount leaves this resource untouched.
    if (amount < 0 || held < amount) throw Refusal(fmt::format("{} {} cost more than the {} that are there", amount, resource, held));
    m_state["resources"].Set(resource, held - amount);
}

void Account::Take(const ResourceCollection& cost)
{
    for (const auto& item : cost.m_items) Take(engine::EnumText(item.m_resourceType), item.m_amount);
}

void Account::Take(const Value& cost)
{
    // Entries whose key isn't the name of a resource are passed over, so a cost may carry other
    // things beside them.
    for (const auto [resource, amount] : cost.Entries())
        if (engine::ParseEnum<eResourceType>(resource)) Take(resource, amount.ToInt32());
}

// Counters don't go down: a negative amount counts as 0.
void Account::Count(std::string_view counter, int amount) { m_state["counters"].Set(counter, Counted(counter) + std::max(amount, 0)); }

// All kinds draw from one count, so a number isn't given out twice: after h12 the next car is c13.
// The count is part of the document and goes on when the account is loaded again.
std::string Account::NewUid(char kind)
{
    const int number = GetNumber("next_uid");
    SetNumber("next_uid", number + 1);
    return fmt::format("{}{}", kind, number);
}

std::string Account::AddHero(std::string_view definition)
{
    const std::string uid = NewUid('h');
    Heroes().Set(uid, NewHero(definition));
    return uid;
}

std::string Account::AddCar(std::string_view definition)
{
    const std::string uid = NewUid('c');
    Cars().Set(uid, Value::NewObject({{"d", definition}, {"l", 0}, {"b", Value::NewList()}}));
    return uid;
}

std::string Account::AddEquipment(std::string_view definition)
{
    const std::string uid = NewUid('e');
    Equipment().Set(uid, NewEquipment(definition));
    return uid;
}

void Account::RemoveHero(std::string_view uid)
{
    Heroes().Remove(uid);
    // Slots are filed under the hero's uid and go with him. The items themselves stay in the
    // account.
    m_state["equipment"]["slots"].Remove(uid);
}

// Gives the first entry of that type, or null. The pointer leads into the account's own list, so a
// change made through it changes the account.
Value* Account::FindSubscription(std::string_view type) const
{
    for (Value& one : m_state["subscriptions"].Items())
        if (one["type"].AsText() == type) return &one;
    return nullptr;
}

bool Account::HasSubscription(std::string_view type, double now) const
{
    const Value* subscription = FindSubscription(type);
    // The end is exclusive: at finish_time itself the subscription is over.
    return subscription && now < (*subscription)["finish_time"].ToDouble();
}

// Bytes past the end read as 0, so a short or empty list means that the remaining flags aren't
// set.
static int Byte(const Value& bytes, int bit) { return size_t(bit / 8) < bytes.Size() ? bytes[size_t(bit / 8)].ToInt32() : 0; }
// Bit 0 is the highest of the first byte. Bit 10 lies in byte 1, and is shifted down by 7 - 2 = 5.
bool Account::Bit(const Value& bytes, int bit) { return Byte(bytes, bit) >> (7 - bit % 8) & 1; }

// Fills the list with zero bytes until it reaches the bit, also when the bit is being cleared.
// Setting bit 10 in an empty list leaves two bytes, 0 and 32. The change goes into the caller's
// list, though it is passed as const.
void Account::SetBit(const Value& bytes, int bit, bool set)
{
    while (bytes.Size() <= size_t(bit / 8)) bytes.Add(0);
    const int mask = 1 << (7 - bit % 8);
    bytes[size_t(bit / 8)] = Value(set ? Byte(bytes, bit) | mask : Byte(bytes, bit) & ~mask);
}

// The lower bit of a level comes first, against the order of bits within a byte. Index 3 uses bits
// 6 and 7, so a lone byte of 1 reads as level 2 there.
int Account::Level(const Value& bytes, int index) { return int(Bit(bytes, index * 2)) + 2 * int(Bit(bytes, index * 2 + 1)); }

// Two bits hold levels 0 to 3. Higher bits are dropped, so 4 would be stored as 0.
void Account::SetLevel(const Value& bytes, int index, int level)
{
    SetBit(bytes, index * 2, level & 1);
    SetBit(bytes, index * 2 + 1, level & 2);
}
