#include "screens/base/building/NewStrongholdDialog.h"
#include "engine/core/Describe.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "screens/base/BuildingPicture.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Value, ZT::PerPlayerPrefs;

static const char* const TOLD = "seen_stronghold_level";

// A device that doesn't know the player yet has nothing to tell.
bool NewStrongholdDialog::HasNews()
{
    const int level = PlayerData::GetBase()->StrongholdLevel();
    if (!PerPlayerPrefs::HasKey(TOLD)) PerPlayerPrefs::SetInt(TOLD, level);
    return PerPlayerPrefs::GetInt(TOLD, level) < level;
}

std::vector<eBuildingType> NewStrongholdDialog::NewBuildings(int before, int level)
{
    const BaseParams& table = *BaseParams::Instance();
    std::vector<eBuildingType> types;
    for (int i = int(eBuildingType::cash_farm); i < int(eBuildingType::NUM); ++i)
        if (table.GetMaxBuildingsAtLevel(level, eBuildingType(i)) > table.GetMaxBuildingsAtLevel(before, eBuildingType(i)))
            types.push_back(eBuildingType(i));
    return types;
}

void NewStrongholdDialog::OnTransitionInStarted()
{
    const BaseData& base = *PlayerData::GetBase();
    const int level = base.StrongholdLevel(), before = PerPlayerPrefs::GetInt(TOLD, level);
    PerPlayerPrefs::SetInt(TOLD, level);
    const auto& levels = BaseParams::Instance()->m_stronghold.m_levels;
    const int plots = levels.at(size_t(level))->m_plots - levels.at(size_t(before))->m_plots;
    const Value buildings = Value::NewList();
    for (const eBuildingType type : NewBuildings(before, level)) {
        const bool isFirst = BaseParams::Instance()->GetMaxBuildingsAtLevel(before, type) == 0;
        buildings.Add(Value::NewObject({{"type", engine::EnumText(type)}, {"is_new", isFirst}}));
    }
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("level", level);
    dd.SetVariable("picture", BuildingPicture(eBuildingType::stronghold, level));
    dd.SetVariable("message", plots > 0 ? ZT::Localization::Format("TEXT_RoomForMore", plots) : "TEXT_BuildingsCanGrow");
    dd.SetVariable("buildings", buildings);
    dd.SetVariable("num_buildings", buildings.Size());
    dd.SetVariable("can_build", buildings.Size() > 0 && base.GetFirstEmptyPlot() >= 0);
}

void NewStrongholdDialog::OnBuildClicked()
{
    PlayerData::GetBase()->StorageFullSuggestionPlot = PlayerData::GetBase()->GetFirstEmptyPlot();
    ZT::SendFlowEvent("ON_BACK");
}

const bool NewStrongholdDialog::g_described = engine::Describe<NewStrongholdDialog>("NewStrongholdDialog")
                                                  .On<&NewStrongholdDialog::OnTransitionInStarted>("OnTransitionInStarted")
                                                  .On<&NewStrongholdDialog::OnBuildClicked>("OnBuildClicked")
                                                  .Requires<ZT::Variables>();
