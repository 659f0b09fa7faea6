/*
 * Fills the variables of the upgrade screen with what the next level of one building gives and
 * costs, and starts the upgrade on a click. InitScreen must run before the screen comes in, since
 * both the transition handler and the click look the building up through g_building. The
 * transition handler passes the definition to ShowGains, which sets variables by the kind of
 * building and returns the word for that kind, shown as building_type.
 */
#include "screens/base/building/UpgradeScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "screens/base/building/BuildingUpgradeController.h"
#include "screens/base/building/BuildPrice.h"
#include "screens/base/building/NewStrongholdDialog.h"
#include "screens/base/BuildingPicture.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include <fmt/ranges.h>

using engine::Value, ZT::Variables;

// Holds type and index instead of the building itself, so each Get looks it up anew in the
// player's base.
struct ChosenBuilding {
    eBuildingType m_type = eBuildingType::stronghold;
    int m_index = 0;
    BaseData::Building Get() const { return PlayerData::GetBase()->GetBuilding(m_type, m_index); }
};
static const engine::WorldLocal<ChosenBuilding> g_building;

void UpgradeScreen::InitScreen(const BuildingData& data) { *g_building = {data.BuildingType(), data.BuildingIndex()}; }

// A negative level means that there is no current one, and NOTHING takes its place. Level + 1 must
// exist in the farm, because its pointer is dereferenced.
static void ShowFarm(Variables& dd, const FarmDefinition& farm, int level)
{
    static const FarmDefinition::Level NOTHING;
    const auto now = level >= 0 ? farm.GetLevel(level) : nullptr;
    const FarmDefinition::Level &current = now ? *now : NOTHING, &next = *farm.GetLevel(level + 1);
    // These casts tell a scrapyard from other farms. NOTHING is a plain farm level, so below the
    // first level yard stays null and its storage counts as 0.
    const auto *yard = dynamic_cast<const ScrapyardDefinition::ScrapyardLevel*>(&current),
               *nextYard = dynamic_cast<const ScrapyardDefinition::ScrapyardLevel*>(&next);
    if (nextYard) {
        const int storage = yard ? yard->m_storage : 0;
        dd.SetVariable("storage_capacity", storage);
        dd.SetVariable("holds_now", storage);
        // Going from 20 to 35 shows a gain of 15; with no current level it is the whole 35.
        dd.SetVariable("extra_capacity", nextYard->m_storage - storage);
    } else {
        dd.SetVariable("storage_capacity", PlayerData::GetBase()->GetMaxStorage(farm.m_resourceType)); // not what the farm itself holds
        dd.SetVariable("holds_now", current.m_capacity);
        dd.SetVariable("extra_capacity", next.m_capacity - current.m_capacity);
    }
    dd.SetVariable("production_rate", current.m_farmRate);
    dd.SetVariable("extra_production_rate", next.m_farmRate - current.m_farmRate);
    dd.SetVariable("resource_type", farm.m_resourceType);
}

static const char* ShowGains(Variables& dd, const BuildingDefinition& definition, int level)
{
    // Scrapyards come through here too; ShowFarm tells them apart by the type of their levels.
    if (const auto* farm = dynamic_cast<const FarmDefinition*>(&definition)) {
        ShowFarm(dd, *farm, level);
        return "farm";
    }
    if (const auto* store = dynamic_cast<const StoreDefinition*>(&definition)) {
        // An index below 0 counts as empty. With levels that hold 500 and 800, the gain is 500 at
        // level -1 and 300 at level 0.
        const auto capacity = [&](int index) { return index < 0 ? 0 : store->m_levels.at(size_t(index))->m_capacity; };
        const int storage = PlayerData::GetBase()->GetMaxStorage(store->m_resourceType);
        dd.SetVariable("storage_capacity", storage);
        dd.SetVariable("holds_now", storage); // all stores share it
        dd.SetVariable("extra_capacity", capacity(level + 1) - capacity(level));
        dd.SetVariable("resource_type", store->m_resourceType);
        return "storage";
    }
    if (const auto* camp = dynamic_cast<const TrainingCampDefinition*>(&definition)) {
        dd.SetVariable("hero", camp->m_levels.at(size_t(level + 1))->m_heroIcon);
        return "camp";
    }
    if (const auto* forge = dynamic_cast<const ForgeDefinition*>(&definition)) {
        dd.SetVariable("item", forge->m_levels.at(size_t(level + 1))->m_craftedItem);
        return "forge";
    }
    // Other kinds have no gains to show: they set no variable here and get an empty word.
    if (definition.GetBuildingType() != eBuildingType::stronghold) return "";
    std::vector<std::string> names;
    for (const eBuildingType type : NewStrongholdDialog::NewBuildings(level, level + 1))
        names.push_back(ZT::Localization::Get("TEXT_" + engine::EnumText(type)));
    dd.SetVariable("new_buildings", names.empty()
                                        ? "TEXT_MoreRoomToBuild"
                                        : ZT::Localization::Format("TEXT_ThenYouCanBuild", fmt::format("{}", fmt::join(names, ", "))));
    return "stronghold";
}

// Who has strayed from a lesson to what can't be built now needs the way back.
static bool IsLessonWaitingFor(const BuildingDefinition::Upgrade& upgrade)
{
    const BaseData& base = *PlayerData::GetBase();
    // All four must hold: the lesson's flag is set, a builder is free, the stronghold is high
    // enough and the cost can be paid. If one fails, can_wait stays true in OnTransitionInStarted.
    return base.ForcePlayerToSkipBuildingTime && base.HasFreeBuilder() && BuildPrice::HasStronghold(upgrade) &&
           PlayerData::GetResources()->CanAfford(upgrade.m_cost);
}

void UpgradeScreen::OnTransitionInStarted()
{
    Variables& dd = *Get<Variables>();
    const BaseData::Building building = g_building->Get();
    const BuildingDefinition::Upgrade& upgrade = building->GetUpgradeDefinition();
    dd.SetVariable("can_wait", !IsLessonWaitingFor(upgrade));
    dd.SetVariable("type", building->BuildingType());
    dd.SetVariable("next_level", building->Level() + 1);
    // Picture and number both belong to the level to come: a building at level 2 is shown as 3.
    dd.SetVariable("picture", BuildingPicture(building->BuildingType(), building->Level() + 1));
    BuildPrice::Show(dd, upgrade);
    dd.SetVariable("building_type", ShowGains(dd, building->GetDefinition(), building->Level()));
}

void UpgradeScreen::OnUpgradeClicked()
{
    const BaseData::Building building = g_building->Get();
    // A building at its top level has no next step to start, so the click does nothing.
    if (building->IsMaxUpgraded()) return;
    const BuildingDefinition::Upgrade& upgrade = building->GetUpgradeDefinition();
    if (!BuildPrice::HasStronghold(upgrade)) return BuildPrice::TellNotYet("TEXT_CannotUpgradeYet", "TEXT_NeedHqUpgrade");
    // The controller gets the building and its upgrade before ON_BUILD goes out, so that what the
    // event opens can rely on them.
    BuildingUpgradeController::Instance()->InitUpgrade(*building, upgrade);
    ZT::SendFlowEvent("ON_BUILD");
}

const bool UpgradeScreen::g_described = engine::Describe<UpgradeScreen>("UpgradeScreen")
                                            .On<&UpgradeScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&UpgradeScreen::OnUpgradeClicked>("OnUpgradeClicked")
                                            .Requires<Variables>();
