#include "screens/campaign/CampaignRewardsScreen.h"
#include "engine/core/Describe.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/settings/GenericScreenData.h"
#include "ui/dd/Variables.h"

using engine::Value;

void CampaignRewardsScreen::Awake() { m_dd = Get<ZT::Variables>(); }

static Value Describe(const HeroDefinition& hero)
{
    return Value::NewObject({{"id", hero.m_id},
                             {"name", hero.GetName()},
                             {"stars", int(hero.m_rarity) + 1},
                             {"color", hero.m_element},
                             {"hero_id", hero.m_id},
                             {"is_hero", true}});
}

static Value Describe(const CarDefinition& car)
{
    return Value::NewObject({{"id", car.m_id},
                             {"name", car.GetName()},
                             {"stars", int(car.m_rarity) + 1},
                             {"color", car.m_element},
                             {"car_id", car.m_vehicleTemplate},
                             {"car_class", car.m_category},
                             {"manufacturer", car.m_manufacturer},
                             {"is_hero", false}});
}

// What is neither hero nor car is a resource, and is shown as one.
void CampaignRewardsScreen::OnGenericScreenInit(std::shared_ptr<const ZT::GenericScreenData> data)
{
    const Value items = Value::NewList();
    bool hasHero = false, hasCar = false, hasResource = false;
    for (const auto& [id, amount] : data->m_variables["rewards"].Entries()) {
        if (const auto hero = HeroParams::Instance()->GetHeroDef(std::string(id))) {
            items.Add(Describe(*hero));
            hasHero = true;
        } else if (const auto car = CarParams::Instance()->GetCarDef(std::string(id))) {
            items.Add(Describe(*car));
            hasCar = true;
        } else {
            hasResource = true;
        }
    }
    if (!hasResource) m_dd->SetVariable("heroes", items);
    m_dd->SetVariable("is_multiple_heroes", !hasResource && items.Size() > 1);
    if (hasHero || hasCar || hasResource) m_dd->SetVariable("reward_type", hasResource ? "RESOURCE" : hasHero ? "HERO" : "CAR");
}

const bool CampaignRewardsScreen::g_described = engine::Describe<CampaignRewardsScreen>("CampaignRewardsScreen")
                                                    .On<&CampaignRewardsScreen::OnGenericScreenInit>("OnGenericScreenInit")
                                                    .Requires<ZT::Variables>();
