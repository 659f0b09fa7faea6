#include "devtools/simulation/TestTeams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/roster/RosterHero.h"

M3PlayerTeam::RosterHeroes TestTeams::Team::ToRoster() const
{
    M3PlayerTeam::RosterHeroes heroes;
    for (const Hero& from : m_heroes) {
        RosterHero& hero = *heroes.emplace_back(std::make_shared<RosterHero>());
        hero.m_defId = from.m_id;
        hero.m_id = fmt::format("{}{}", from.m_id, heroes.size() - 1);
        hero.m_ascension = from.m_ascension;
        hero.m_specialSkillLevel = from.m_skillLevel;
    }
    return heroes;
}

TestTeams TestTeams::OfEachRarity()
{
    TestTeams teams;
    for (const eRarity rarity : {eRarity::Common, eRarity::Uncommon, eRarity::Rare, eRarity::Epic, eRarity::Legendary}) {
        Team& team = teams.m_teams.emplace_back();
        const int rank = LevelingParams::Instance()->GetRarityDef(rarity)->GetMaxAscension();
        for (const eElement colour : {eElement::Red, eElement::Green, eElement::Blue, eElement::Purple, eElement::Yellow}) {
            const auto& heroes = HeroParams::Instance()->m_heroes;
            const auto hero = std::ranges::find_if(
                heroes, [&](const auto& one) { return one->m_rarity == rarity && one->m_element == colour && !one->IsTrainer(); });
            if (hero == heroes.end()) continue;
            team.m_heroes.push_back({(*hero)->m_id, rank});
            team.m_power += (*hero)->GetPower(rank, 0, 0);
        }
    }
    return teams;
}
