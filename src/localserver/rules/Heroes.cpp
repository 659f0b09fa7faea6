// The crew: how heroes grow, and the teams.
#include "gamedata/base/EconomyParams.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "localserver/rules/Clans.h"
#include "rules/Feeding.h"
#include "rules/RosterPlaces.h"
#include "rules/XpClimb.h"

using engine::Value;

struct Hero {
    Value m_state;
    std::shared_ptr<const HeroDefinition> m_definition;
    std::shared_ptr<const RarityDefinition> m_rarity;
    Hero(Call& call, std::string_view uid)
        : m_state(call.Player().Heroes()[uid]), m_definition(HeroParams::Instance()->GetHeroDef(m_state["d"].ToText())),
          m_rarity(m_definition ? LevelingParams::Instance()->GetRarityDef(m_definition->m_rarity) : nullptr)
    {
        if (!m_state.IsObject()) throw Refusal("there is no such hero");
        if (!m_rarity) throw Refusal("the tables don't know this hero");
    }
    int Ascension() const { return m_state["a"].ToInt32(); }
    int Xp() const { return m_state["x"].ToInt32(); }
    Feeding::Grown Grown() const { return {*m_rarity, Ascension(), Xp()}; }
    void SetXp(int xp) const { m_state.Set("x", std::min(xp, m_rarity->GetTotalXp(Ascension()))); }
};

// The wheel: each segment has its chance. The one of the lesson gives what stands in the middle, so that it is felt.
static int DrawBonus(Call& call, int percentBefore)
{
    const auto& segments = LevelingParams::Instance()->m_bonusXpChances;
    if (percentBefore == 0 && !segments.empty() && !Account::Bit(call.State()["tutorial"], LEVEL_UP_LESSON))
        return segments[segments.size() / 2].m_percent;
    const int least = Feeding::GetLeastBonus(percentBefore);
    float all = 0;
    for (const auto& segment : segments) all += segment.m_chance;
    float drawn = call.Dice().Value01() * all;
    for (const auto& segment : segments)
        if ((drawn -= segment.m_chance) <= 0) return Feeding::GetBonus(segment, least);
    return segments.empty() ? 0 : Feeding::GetBonus(segments.back(), least);
}

static void LevelUpHero(Call& call)
{
    const std::string uid = call.Text("hero_uid");
    const Hero hero(call, uid);
    int fed = 0;
    Rows<HeroDefinition> feeders;
    for (const Value& feederUid : call.m_body["feeder_uids"].Items()) {
        if (feederUid.AsText() == uid || !call.Player().Heroes()[feederUid.AsText()].IsObject()) continue;
        const Hero one(call, feederUid.AsText());
        fed += Feeding::GetHeroXp(one.Grown(), one.m_definition->IsTrainer(), one.m_definition->m_element == hero.m_definition->m_element);
        feeders.push_back(one.m_definition);
        call.Player().RemoveHero(feederUid.AsText());
    }
    const ClanBuffParams& buffs = *ClanBuffParams::Instance();
    if (IsFlagUp(call, eClanBuffCategory::hq, eClanBuffType::training_xp)) fed = int(buffs.m_trainingXp * float(fed));
    const int bonus = call.m_body["is_bonus_wheel_locked"].ToBool() ? 0 : DrawBonus(call, 0);
    const int skill = hero.m_state["s"].ToInt32();
    int chance = Feeding::GetSpecialChance(*hero.m_definition, hero.Ascension(), hero.Xp(), feeders);
    if (IsFlagUp(call, eClanBuffCategory::hq, eClanBuffType::training_special_chance))
        chance = int(buffs.m_trainingSpecialChance * float(chance));
    const bool isSkilled = skill < LevelingParams::Instance()->m_maxSpecialSkill && call.Dice().Range(0, 100) < chance;
    call.Player().Take("cash", Feeding::GetHeroCost(hero.Grown()) * int(feeders.size()));
    call.State().Set("last_feeding", Value::NewObject({{"hero", uid}, {"before", hero.Xp()}, {"fed", fed}, {"bonus", bonus}}));
    hero.SetXp(hero.Xp() + fed + fed * bonus / 100);
    if (isSkilled) hero.m_state.Set("s", skill + 1);
    call.Push("updateRoster",
              Value::NewObject({{"heroes", Value::NewObject({{uid, hero.m_state}})}, {"removed_heroes", call.m_body["feeder_uids"]}}));
    call.PushResources();
    call.m_own.Set("special_upgraded", isSkilled);
    call.m_own.Set("xp_bonus_percent", bonus);
}

// An advert pays for one of them.
static void PayForSpin(Call& call, const Value& last)
{
    const int gems = call.Number("gems_spent");
    if (gems != 0) return call.Player().Take("gems", std::max(gems, EconomyParams::Instance()->m_bonusXpRerollCost));
    if (last["was_free"].ToBool()) throw Refusal("the free spin has been used");
    last.Set("was_free", true);
}

static void RerollLevelUpBonus(Call& call)
{
    const Value& last = call.State()["last_feeding"];
    const std::string uid = call.Text("hero_uid");
    if (last["hero"].ToText() != uid) throw Refusal("nobody has fed this hero");
    const Hero hero(call, uid);
    PayForSpin(call, last);
    const int bonus = DrawBonus(call, last["bonus"].ToInt32());
    last.Set("bonus", bonus);
    hero.SetXp(last["before"].ToInt32() + last["fed"].ToInt32() * (100 + bonus) / 100);
    call.PushHero(uid);
    call.PushResources();
    call.m_own.Set("xp_bonus_percent", bonus);
}

static void AscendHero(Call& call)
{
    const std::string uid = call.Text("hero_uid");
    const Hero hero(call, uid);
    if (hero.Ascension() >= hero.m_rarity->GetMaxAscension()) throw Refusal("this hero can't rise any further");
    if (!XpClimb(hero.m_rarity.get(), hero.Ascension(), hero.Xp()).m_passedAll) throw Refusal("this hero has levels left to learn");
    call.Player().Take(hero.m_rarity->GetAscensionCost(hero.m_definition->m_element, hero.Ascension()));
    hero.m_state.Set("a", hero.Ascension() + 1);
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
    const Value& roster = call.State()["roster"];
    roster.Set("capacity", roster["capacity"].ToInt32() + RosterPlaces::IN_A_PACK);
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
