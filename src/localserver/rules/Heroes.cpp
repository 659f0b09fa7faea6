// The crew: how heroes grow, and the teams.
#include "gamedata/base/EconomyParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/heroes/XpClimb.h"
#include "localserver/rules/Rules.h"

using engine::Value;

static Value Hero(Call& call, std::string_view uid)
{
    const Value hero = call.Player().Heroes()[uid];
    if (!hero.IsObject()) throw Refusal("there is no such hero");
    return hero;
}

struct Grown {
    std::shared_ptr<const HeroDefinition> m_definition;
    std::shared_ptr<const RarityDefinition> m_rarity;
    int m_ascension = 0, m_level = 0;
    explicit Grown(const Value& hero)
        : m_definition(HeroParams::Instance()->GetHeroDef(hero["d"].ToText())),
          m_rarity(m_definition ? LevelingParams::Instance()->GetRarityDef(m_definition->m_rarity) : nullptr),
          m_ascension(hero["a"].ToInt32()), m_level(XpClimb(m_rarity.get(), m_ascension, hero["x"].ToInt32()).m_level)
    {
        if (!m_rarity) throw Refusal("the tables don't know this hero");
    }
    int FeedsWith(eElement colour) const
    {
        int power = m_rarity->m_xpFeedPowerTrainer;
        if (!m_definition->IsTrainer()) {
            const int levels = XpClimb::GetLevelsBefore(*m_rarity, m_ascension) + m_level;
            power = m_rarity->m_xpFeedPowerBase + levels * m_rarity->m_xpFeedPowerGradient;
        }
        return m_definition->m_element == colour ? XpClimb::WithColourBonus(power) : power;
    }
};

// The wheel: each segment has its chance.
static int DrawBonus(Call& call, int above)
{
    const auto& chances = LevelingParams::Instance()->m_bonusXpChances;
    std::vector<LevelingParams::BonusXpChance> open;
    float all = 0;
    for (const auto& one : chances)
        if (one.m_percent > above) open.push_back(one), all += one.m_chance;
    if (open.empty()) return chances.empty() ? 0 : chances.back().m_percent;
    float drawn = call.Dice().Value01() * all;
    for (const auto& one : open)
        if ((drawn -= one.m_chance) <= 0) return one.m_percent;
    return open.back().m_percent;
}

static void SetXp(const Value& hero, int xp)
{
    const Grown grown(hero);
    hero.Set("x", std::min(xp, grown.m_rarity->GetTotalXp(grown.m_ascension)));
}

static void LevelUpHero(Call& call)
{
    const std::string uid = call.Text("hero_uid");
    const Value hero = Hero(call, uid);
    const Grown grown(hero);
    const LevelingParams& leveling = *LevelingParams::Instance();
    int fed = 0, chance = 0, count = 0;
    for (const Value& feederUid : call.m_body["feeder_uids"].Items()) {
        const Value feeder = call.Player().Heroes()[feederUid.AsText()];
        if (!feeder.IsObject() || feederUid.AsText() == uid) continue;
        const Grown one(feeder);
        const bool isSameColour = one.m_definition->m_element == grown.m_definition->m_element;
        fed += one.FeedsWith(grown.m_definition->m_element);
        chance += (int(one.m_definition->m_rarity) + 1) *
                  (isSameColour ? leveling.m_specialSkillChanceOnColor : leveling.m_specialSkillChanceOffColor);
        if (one.m_definition == grown.m_definition) chance += leveling.m_specialSkillChanceSameHero;
        call.Player().RemoveHero(feederUid.AsText());
        ++count;
    }
    const int bonus = call.m_body["is_bonus_wheel_locked"].ToBool() ? 0 : DrawBonus(call, -1);
    const bool isSkilled = hero["s"].ToInt32() < leveling.m_maxSpecialSkill && call.Dice().Range(0, 100) < chance;
    call.Player().Take("cash", (grown.m_rarity->m_feedCostBase + grown.m_level * grown.m_rarity->m_feedCostGradient) * count);
    call.State().Set("last_feeding", Value::NewObject({{"hero", uid}, {"before", hero["x"].ToInt32()}, {"fed", fed}, {"bonus", bonus}}));
    SetXp(hero, hero["x"].ToInt32() + fed + fed * bonus / 100);
    if (isSkilled) hero.Set("s", hero["s"].ToInt32() + 1);
    call.Push("updateRoster",
              Value::NewObject({{"heroes", Value::NewObject({{uid, hero}})}, {"removed_heroes", call.m_body["feeder_uids"]}}));
    call.PushResources();
    call.m_own.Set("special_upgraded", isSkilled);
    call.m_own.Set("xp_bonus_percent", bonus);
}

static void RerollLevelUpBonus(Call& call)
{
    const Value& last = call.State()["last_feeding"];
    const std::string uid = call.Text("hero_uid");
    if (last["hero"].ToText() != uid) throw Refusal("nobody has fed this hero");
    const Value hero = Hero(call, uid);
    const int bonus = DrawBonus(call, last["bonus"].ToInt32() + LevelingParams::Instance()->m_minBonusXpPercentIncrease - 1);
    last.Set("bonus", bonus);
    SetXp(hero, last["before"].ToInt32() + last["fed"].ToInt32() * (100 + bonus) / 100);
    call.Player().Take("gems", call.Number("gems_spent")); // none after an advert
    call.PushHero(uid);
    call.PushResources();
    call.m_own.Set("xp_bonus_percent", bonus);
}

static void AscendHero(Call& call)
{
    const std::string uid = call.Text("hero_uid");
    const Value hero = Hero(call, uid);
    const Grown grown(hero);
    if (grown.m_ascension >= grown.m_rarity->GetMaxAscension()) throw Refusal("this hero can't rise any further");
    call.Player().Take(grown.m_rarity->GetAscensionCost(grown.m_definition->m_element, grown.m_ascension));
    hero.Set("a", grown.m_ascension + 1);
    hero.Set("x", 0);
    call.State().Remove("last_feeding"); // it can't be spun for again
    call.PushHero(uid);
    call.PushResources();
}

// Teams

static void EditTeam(Call& call)
{
    const std::string team = call.Text("team_id");
    const Value& teams = call.State()["roster"]["teams"];
    if (team.empty() || team == "def" || team == "items" || team == "cars") throw Refusal("no team can have that name");
    for (const char* list : {"hero_uids", "items", "cars"})
        if (!call.m_body[list].IsList()) throw Refusal("a team needs its lists");
    teams.Set(team, call.m_body["hero_uids"]);
    teams["items"].Set(team, call.m_body["items"]);
    teams["cars"].Set(team, call.m_body["cars"]);
}

static void SetDefenceTeam(Call& call) { call.State()["roster"]["teams"].Set("def", call.m_body["team_id"]); }

static void BuyRosterCapacity(Call& call)
{
    constexpr int PLACES = 5;
    const Value& roster = call.State()["roster"];
    roster.Set("capacity", roster["capacity"].ToInt32() + PLACES);
    call.Player().Take("gems", std::max(call.Number("gems"), EconomyParams::Instance()->m_rosterCapacityGemCost));
    call.PushResources();
}

const Rules& HeroRules()
{
    static const Rules RULES = {{"levelUpHero", LevelUpHero},       {"rerollLevelUpBonus", RerollLevelUpBonus},
                                {"ascendHero", AscendHero},         {"editTeam", EditTeam},
                                {"setDefenceTeam", SetDefenceTeam}, {"buyRosterCapacity", BuyRosterCapacity}};
    return RULES;
}
