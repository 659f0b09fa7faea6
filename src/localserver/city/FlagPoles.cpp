#include "localserver/city/FlagPoles.h"
#include "localserver/city/City.h"
#include <algorithm>
#include <cmath>

using engine::Value;
using enum eClanBuffCategory;

static constexpr double HOUR = 3600;
static constexpr eClanBuffCategory ALL[] = {titan, hq, war};

static const FlagBank::Definition& DefinitionOf(eClanBuffCategory category)
{
    return *ClanBuffParams::Instance()->GetCategoryDefinition(category);
}

FlagPoles::FlagPoles(City& city) : m_city(city)
{
    if (!city.m_state.Contains("flags")) {
        constexpr int LEAST = 12, MOST = 30; // hours that the others have banked
        city.m_state.Set("flags", Value::NewObject());
        m_state = city.m_state["flags"];
        const bool hasOthers = !city.OthersIn(city.OwnClan()).empty();
        for (const auto category : ALL)
            Write(category, hasOthers && category != war
                                ? FlagBank{.m_expires = std::floor(city.m_now + city.NextDice().Range(LEAST, MOST) * HOUR), .m_level = 0}
                                : FlagBank());
    }
    m_state = city.m_state["flags"];
}

FlagBank FlagPoles::Read(eClanBuffCategory category) const
{
    const Value& kept = m_state[engine::EnumText(category)];
    FlagBank bank{kept["expire_ts"].ToDouble(), kept["activate"].ToInt32(), kept["level"].ToInt32()};
    bank.UpdateLevel(DefinitionOf(category), m_city.m_now);
    return bank;
}

// Later news have a higher lock, also when the player comes back to a clan.
void FlagPoles::Write(eClanBuffCategory category, const FlagBank& bank)
{
    m_state.Set(
        engine::EnumText(category),
        Value::NewObject(
            {{"expire_ts", bank.m_expires}, {"activate", bank.m_collected}, {"level", bank.m_level}, {"lock", m_city.NextNumber()}}));
}

void FlagPoles::Give(eClanBuffCategory category, int id, int flags)
{
    const auto& definition = DefinitionOf(category);
    if (definition.m_levels.empty()) return;
    FlagBank bank = Read(category);
    const int before = bank.m_level;
    bank.Give(definition, flags, m_city.m_now);
    Write(category, bank);
    m_city.FlagsChanged();

    const int last = int(definition.m_levels.size()) - 1;
    const bool isNew = bank.m_level > before;
    const int segment = definition.GetLevelSegment(std::max(bank.m_expires - m_city.m_now, 0.));
    const std::string effect =
        engine::EnumText(definition.m_levels[size_t(std::clamp(isNew ? bank.m_level : segment, 0, last))].m_buffType);
    Announce(category, id, flags >= ClanBuffParams::Instance()->m_largeTokenValue, effect);
    constexpr double IS_PROUD = 0.4;
    if (isNew && !m_city.IsPlayer(id) && double(m_city.NextDice().Value01()) < IS_PROUD)
        m_city.Remark(City::CLAN, "flag", m_city.m_book.text("TEXT_BuffType_" + effect), id, m_city.NextDice().Range(5, 60));
}

// Who gives one after the other is named once. Older lines make room, or they would crowd out what the leaders say.
void FlagPoles::Announce(eClanBuffCategory category, int id, bool areMany, const std::string& effect)
{
    constexpr double SAME_GIFT = 600;
    const Value& lines = m_city.m_state[City::NOTICES];
    const std::string name = engine::EnumText(category);
    for (size_t place = lines.Size(); place-- > 0;) {
        const Value line = lines[place];
        const double age = m_city.m_now - line["ts"].ToDouble();
        if (!line["type"].AsText().starts_with("buff")) continue;
        if (age < SAME_GIFT && line["player_id"] == Value(id) && line["category"].AsText() == name) return;
        if (age > HOUR) lines.RemoveAt(place);
    }
    m_city.Say(
        City::NOTICES, id, areMany ? "buff_lg" : "buff",
        Value::NewObject({{"category", name}, {"name", m_city.Find(id).name}, {"buff_id", effect}, {"message", "TEXT_Chat_GaveFlags"}}));
}

bool FlagPoles::IsOn(eClanBuffCategory category, eClanBuffType effect)
{
    const Value* player = m_city.FindMember(m_city.OwnClan(), m_city.m_player.id);
    if (!player || m_city.m_now < (*player)["join_ts"].ToDouble() + ClanBuffParams::Instance()->m_clanJoinNoBuffTime) return false;
    const auto& levels = DefinitionOf(category).m_levels;
    const auto level = std::ranges::find(levels, effect, &FlagBank::Definition::Level::m_buffType);
    return level != levels.end() && Read(category).m_level >= int(level - levels.begin());
}

Value FlagPoles::Describe(eClanBuffCategory category) const
{
    const FlagBank bank = Read(category);
    const std::string name = engine::EnumText(category);
    const Value told = m_state[name].Copy();
    told.Set("category", name);
    told.Set("clan_id", m_city.OwnClan());
    told.Set("level", bank.m_level);
    return told;
}

Value FlagPoles::DescribeAll() const
{
    const Value buffs = Value::NewList();
    for (const auto category : ALL) buffs.Add(Describe(category));
    return Value::NewObject({{"clan_id", m_city.OwnClan()}, {"buffs", buffs}});
}

// Some at a time. A large clan keeps two effects on without the player, a small one hardly one.
void FlagPoles::PassMoment(engine::Random dice)
{
    constexpr double MOST = 0.1;
    constexpr int FEWEST = 22, MOST_FLAGS = 44;
    const double chance = dice.Value01();
    if (chance > MOST || chance > 0.008 * std::pow(m_city.CountAwake(&People::Temper::helps), 0.6)) return;
    const std::string_view war = m_city.m_state["war"]["phase"].AsText();
    const bool isWar = war == "PREPARE" || war == "MATCHMAKE" || war == "ACTIVE";
    const int giver = m_city.ChooseAwake(&People::Temper::helps, dice);
    const eClanBuffCategory category = ALL[dice.Range(0, isWar ? 3 : 2)];
    if (giver) Give(category, giver, dice.Range(FEWEST, MOST_FLAGS));
}
