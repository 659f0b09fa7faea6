/*
 * Decides which heroes and cars a summon can give, and which colour and texts it shows. The row
 * found by GetSummonDef supplies the scores, which are matched against the rarity, and for heroes
 * also the tags, of the rows passed in. The elemental summon changes colour over time, so
 * CurrentElement feeds both its hero list and its texts.
 */
#include "gamedata/heroes/SummonParams.h"
#include "engine/core/Describe.h"
#include "engine/ui/Texts.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/CarDefinition.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/TableHooks.h"
#include <cmath>
#include <set>

using engine::Texts, ZT::Localization;

// A summon rotates its colour only if its id equals this; the m_element of its row plays no part
// in that.
static constexpr std::string_view ELEMENTAL = "summon_elemental";

void SummonParams::SummonScore::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("rarity", m_rarity);
    serialiser.Serialise("bucket_id", m_bucket);
    serialiser.Serialise("score", m_score);
    serialiser.Serialise("featured_prob", m_featuredChance);
}

void SummonParams::SummonDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("cost_one", m_costOne);
    serialiser.Serialise("cost_ten", m_costTen);
    serialiser.Serialise("cost_thirty", m_costThirty);
    serialiser.Serialise("element", m_element);
    serialiser.SerialiseIf(!m_name.empty(), "name", m_name);
    serialiser.SerialiseIf(!m_description.empty(), "description", m_description);
    serialiser.SerialiseIf(!m_altCost.m_items.empty(), "alt_cost", m_altCost);
    serialiser.SerialiseIf(m_supportHotm, "support_hotm", m_supportHotm);
    serialiser.SerialiseIf(!m_eventId.empty(), "event_id", m_eventId);
    serialiser.SerialiseIf(!m_carouselPriority.empty(), "carousel_priority", m_carouselPriority);
    serialiser.Serialise("hero_scores", m_heroScores);
    serialiser.Serialise("car_scores", m_carScores);
}

void SummonParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("summons", m_summons);
    serialiser.Serialise("elemental_time", m_elementalRotateHours);
    serialiser.Serialise("hotm_odds", m_heroOfTheMonthOdds);
    serialiser.Serialise("elemental_order", m_elementalRotation);
}

std::shared_ptr<const SummonParams::SummonDefinition> SummonParams::GetSummonDef(const std::string& id) const
{
    return FindRow(m_summons, &SummonDefinition::m_id, id);
}

eElement SummonParams::GetElementalSummon(double timeSinceInstall, float& timeRemaining) const
{
    const double period = ZT::MathUtils::HoursToSeconds(float(m_elementalRotateHours));
    const size_t count = m_elementalRotation.size();
    timeRemaining = 0;
    // Without this, an empty rotation or a period of 0 would make fmod return NaN.
    if (!count || period <= 0) return eElement::NUM; // any colour
    // Times below 0 count as 0, and time wraps after a full cycle. With the default 47 hours a
    // colour lasts 169200 seconds and five take 846000; at 200000 seconds the index is 1, Blue,
    // with 138400 left.
    const double time = std::fmod(std::max(timeSinceInstall, 0.), period * double(count));
    timeRemaining = float(period - std::fmod(time, period));
    // In the last moment of the last colour the quotient is rounded up.
    return m_elementalRotation.at(std::min(size_t(float(time / period)), count - 1));
}

eElement SummonParams::CurrentElement() const
{
    float timeRemaining = 0;
    return GetElementalSummon(TableHooks::Current().m_timeSinceInstall(), timeRemaining);
}

Rows<HeroDefinition> SummonParams::GetAvailableHeroes(const std::string& summonId, const Rows<HeroDefinition>& allHeroes) const
{
    const auto summon = GetSummonDef(summonId);
    const auto& scores = NeedRow(summon, summonId).m_heroScores;
    const eElement element = summonId == ELEMENTAL ? CurrentElement() : eElement::NUM;
    const auto canGive = [&](const HeroDefinition& hero) {
        // NUM means no restriction, so other summons skip the colour test.
        if (element != eElement::NUM && hero.m_element != element) return false;
        return std::ranges::any_of(scores, [&](const SummonScore& score) {
            // Rarity and tag must match within the same score entry: a Common hero is not let in
            // by a Common score for another tag.
            return score.m_rarity == hero.m_rarity && hero.m_summonTypes.find(score.m_bucket) != std::string::npos;
        });
    };
    Rows<HeroDefinition> available;
    for (const auto& hero : allHeroes)
        if (canGive(*hero)) available.push_back(hero);
    return available;
}

bool SummonParams::AnswersYet(const HeroDefinition& hero, const Rows<HeroDefinition>& available, int campaignLevel)
{
    // The search runs only if the hero itself comes too late, so it never counts as its own rival.
    // At campaign level 10, a hero from level 30 waits if one of the same rarity from level 5 is
    // available, but answers if the others start at 20.
    return hero.m_minCampaignMission <= campaignLevel || std::ranges::none_of(available, [&](const auto& other) {
               return other->m_rarity == hero.m_rarity && other->m_minCampaignMission <= campaignLevel;
           });
}

Rows<CarDefinition> SummonParams::GetAvailableCars(const std::string& summonId, const Rows<CarDefinition>& allCars) const
{
    const auto summon = GetSummonDef(summonId);
    // Cars go by rarity alone. If a rarity has several entries, a single positive score is enough
    // to admit it.
    std::set<eRarity> rarities;
    for (const SummonScore& score : NeedRow(summon, summonId).m_carScores)
        if (score.m_score > 0) rarities.insert(score.m_rarity);
    Rows<CarDefinition> available;
    for (const auto& car : allCars)
        if (rarities.contains(car->m_rarity)) available.push_back(car);
    return available;
}

void SummonParams::GetSummonText(const SummonDefinition& summonDef, std::string& name, std::string& description) const
{
    if (summonDef.m_id == ELEMENTAL) {
        // The name takes the colour as it is, because the whole name is turned to upper case at
        // the end; in the description only the colour is.
        const std::string colour = Localization::Get(fmt::format("TEXT_Colour_{}_NoStyle", engine::EnumText(CurrentElement())));
        name = Localization::Format(summonDef.m_name, colour);
        description = Localization::Format(summonDef.m_description, Texts::ToUpper(colour));
    } else {
        name = Localization::Get(summonDef.m_name);
        description = Localization::Get(summonDef.m_description);
    }
    name = Texts::ToUpper(name);
}

const bool SummonParams::g_described = engine::Describe<SummonParams>("SummonParams");
