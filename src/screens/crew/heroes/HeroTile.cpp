#include "screens/crew/heroes/HeroTile.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/roster/RosterCar.h"
#include "player/roster/RosterHero.h"
#include "ui/dd/Variables.h"

void HeroTile::Fill(const engine::Value& tile, const RosterHero& hero)
{
    tile.Set("id", hero.m_defId);
    tile.Set("def_id", hero.m_defId);
    tile.Set("color", engine::EnumText(hero.GetElement()));
    tile.Set("level", hero.GetLevelString());
    tile.Set("stars", int(hero.GetRarity()) + 1);
    tile.Set("power", hero.GetPower());
    tile.Set("ascension", hero.m_ascension + 1);
    const auto growth = LevelingParams::Instance()->GetRarityDef(hero.GetRarity());
    tile.Set("max_ascension", growth ? growth->GetMaxAscension() + 1 : 1);
    tile.Set("team_cost", hero.GetTeamCost());
    tile.Set("can_afford_ascend", hero.CanAffordAscend());
    tile.Set("car_category", hero.GetDefinition() ? hero.GetDefinition()->m_prefCarCategory : "");
}

void HeroTile::Fill(const engine::Value& tile, const RosterCar& car)
{
    const CarDefinition unknown;
    const CarDefinition& definition = car.GetDefinition() ? *car.GetDefinition() : unknown;
    tile.Set("id", car.m_defId);
    tile.Set("image", definition.m_vehicleTemplate);
    tile.Set("stars", int(car.GetRarity()) + 1);
    tile.Set("color", engine::EnumText(car.GetElement()));
    tile.Set("manufacturer", definition.m_manufacturer);
    tile.Set("category", definition.m_category);
    tile.Set("level", car.GetLevelString());
    tile.Set("power", car.GetPower());
    tile.Set("can_afford_upgrade", car.CanAffordUpgrade());
}

void HeroTile::FillTeams(const engine::Value& tile, std::string_view teams)
{
    tile.Set("in_team", !teams.empty());
    tile.Set("team_name", teams.empty() ? "" : ZT::Localization::Format("TEXT_TeamNumber", teams));
}

bool HeroTile::IsTrainer(const RosterHero& hero) { return hero.GetDefinition() && hero.GetDefinition()->IsTrainer(); }

void HeroTile::FillTrainer(const engine::Value& tile, const RosterHero& hero)
{
    tile.Set("is_trainer", IsTrainer(hero));
    if (IsTrainer(hero)) tile.Set("power", LevelingParams::Instance()->GetRarityDef(hero.GetRarity())->m_xpFeedPowerTrainer);
}

bool HeroTile::IsMatchingCategory(const RosterHero* hero, const RosterCar* car)
{
    return hero && car && hero->GetDefinition() && car->GetDefinition() &&
           hero->GetDefinition()->m_prefCarCategory == car->GetDefinition()->m_category;
}

void HeroTile::Show(ZT::Variables& dd, const engine::Value& tile)
{
    for (const auto [key, value] : tile.Entries()) dd.SetVariable(key, value);
}
