// The crew: how heroes grow, and the teams.
#include "gamedata/base/EconomyParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/heroes/XpClimb.h"
#include "localserver/rules/Rules.h"

using engine::Value;

struct Hero {
    Value m_state;
    std::shared_ptr<const HeroDefinition> m_definition;
    std::shared_ptr<const RarityDefinition> m_rarity;
    int m_ascension = 0, m_level = 0;
    Hero(Call& call, std::string_view uid)
        : m_state(call.Player().Heroes()[uid]), m_definition(HeroParams::Instance()->GetHeroDef(m_state["d"].ToText())),
          m_rarity(m_definition ? LevelingParams::Instance()->GetRarityDef(m_definition->m_rarity) : nullptr),
          m_ascension(m_state["a"].ToInt32()), m_level(XpClimb(m_rarity.get(), m_ascension, Xp()).m_level)
    {
        if (!m_state.IsObject()) throw Refusal("there is no such hero");
        if (!m_rarity) throw Refusal("the tables don't know this hero");
    }
    int Xp() const { return m_state["x"].ToInt32(); }
    void SetXp(int xp) const { m_state.Set("x", std::min(xp, m_rarity->GetTotalXp(m_ascension))); }
    int FeedsWith(eElement colour) const
    {
        int power = m_rarity->m_xpFeedPowerTrainer;
        if (!m_definition->IsTrainer()) {
            const int levels = XpClimb::GetLevelsBefore(*m_rarity, m_ascension) + m_level;
            power = m_rarity->GetFeedPower(levels);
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

static void LevelUpHero(Call& call)
{
    const std::string uid = call.Text("hero_uid");
    const Hero hero(call, uid);
    const LevelingParams& leveling = *LevelingParams::Instance();
    int fed = 0, chance = 0, count = 0;
    for (const Value& feederUid : call.m_body["feeder_uids"].Items()) {
        if (feederUid.AsText() == uid || !call.Player().Heroes()[feederUid.AsText()].IsObject()) continue;
        const Hero one(call, feederUid.AsText());
        const bool isSameColour = one.m_definition->m_element == hero.m_definition->m_element;
        fed += one.FeedsWith(hero.m_definition->m_element);
        chance += (int(one.m_definition->m_rarity) + 1) *
                  (isSameColour ? leveling.m_specialSkillChanceOnColor : leveling.m_specialSkillChanceOffColor);
        if (one.m_definition == hero.m_definition) chance += leveling.m_specialSkillChanceSameHero;
        call.Player().RemoveHero(feederUid.AsText());
        ++count;
    }
    const int bonus = call.m_body["is_bonus_wheel_locked"].ToBool() ? 0 : DrawBonus(call, -1);
    const int skill = hero.m_state["s"].ToInt32();
    const bool isSkilled = skill < leveling.m_maxSpecialSkill && call.Dice().Range(0, 100) < chance;
    call.Player().Take("cash", hero.m_rarity->GetFeedCost(hero.m_level) * count);
    call.State().Set("last_feeding", Value::NewObject({{"hero", uid}, {"before", hero.Xp()}, {"fed", fed}, {"bonus", bonus}}));
    hero.SetXp(hero.Xp() + fed + fed * bonus / 100);
    if (isSkilled) hero.m_state.Set("s", skill + 1);
    call.Push("updateRoster",
              Value::NewObject({{"heroes", Value::NewObject({{uid, hero.m_state}})}, {"removed_heroes", call.m_body["feeder_uids"]}}));
    call.PushResources();
    call.m_own.Set("special_upgraded", isSkilled);
    call.m_own.Set("xp_bonus_percent", bonus);
}

static void RerollLevelUpBonus(Call& call)
{
    const Value& last = call.State()["last_feeding"];
    const std::string uid = call.Text("hero_uid");
    if (last["hero"].ToText() != uid) throw Refusal("nobody has fed this hero");
    const Hero hero(call, uid);
    const int bonus = DrawBonus(call, last["bonus"].ToInt32() + LevelingParams::Instance()->m_minBonusXpPercentIncrease - 1);
    last.Set("bonus", bonus);
    hero.SetXp(last["before"].ToInt32() + last["fed"].ToInt32() * (100 + bonus) / 100);
    call.Player().Take("gems", call.Number("gems_spent")); // none after an advert
    call.PushHero(uid);
    call.PushResources();
    call.m_own.Set("xp_bonus_percent", bonus);
}

static void AscendHero(Call& call)
{
    const std::string uid = call.Text("hero_uid");
    const Hero hero(call, uid);
    if (hero.m_ascension >= hero.m_rarity->GetMaxAscension()) throw Refusal("this hero can't rise any further");
    call.Player().Take(hero.m_rarity->GetAscensionCost(hero.m_definition->m_element, hero.m_ascension));
    hero.m_state.Set("a", hero.m_ascension + 1);
    hero.m_state.Set("x", 0);
    if (const int skill = hero.m_state["s"].ToInt32(); skill < LevelingParams::Instance()->m_maxSpecialSkill)
        hero.m_state.Set("s", skill + 1);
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
