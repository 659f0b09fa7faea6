/*
 * Finds a way out when a resource has no room, writes the wording for it into the screen's
 * variables, and leads to the plot concerned. Init runs the search and keeps the plot it found,
 * which the button handler UpgradeStorage reads later, so Init has to come first. A plot of
 * NO_PLOT means that there is nothing to offer, and the button then just goes back.
 */
#include "screens/base/building/StorageFullDialog.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "report/Analytics.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreen.h"

using engine::EnumText, ZT::Localization;

static constexpr int NO_PLOT = -1;
static constexpr const char* OVERLAY = "overlay"; // the stack over all screens

eBuildingType StorageFullDialog::GetStorageType(eResourceType resourceType)
{
    switch (resourceType) {
    case eResourceType::cash: return eBuildingType::cash_store;
    case eResourceType::metal: return eBuildingType::metal_store;
    case eResourceType::recruits: return eBuildingType::recruits_store;
    case eResourceType::cubes: return eBuildingType::scrapyard;
    // NUM stands for no building at all; FindPlotToBuildOn takes it as nothing to build.
    default: Debug::LogError("Unable to find storage buildings for " + EnumText(resourceType)); return eBuildingType::NUM;
    }
}

void StorageFullDialog::Init(eResourceType resourceType, bool isStorageFull, const std::string& source)
{
    Analytics::Log("out_of_storage_message", engine::Value::NewObject({{"storage_type", EnumText(resourceType)}, {"source", source}}));
    m_resourceType = resourceType;
    m_isStorageFull = isStorageFull;
    m_targetPlot = NO_PLOT;
    // The search reads m_resourceType and the wording also needs m_isStorageFull, so both are set
    // by now. ChooseAction leaves its plot in m_targetPlot, on which has_way below depends.
    SetAction(ChooseAction());
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("is_storage_full", isStorageFull);
    dd.SetVariable("store", GetStorageType(resourceType));
    dd.SetVariable("has_way", m_targetPlot != NO_PLOT);
}

void StorageFullDialog::Open()
{
    const auto flow = ZT::FEFlowController::Instance();
    // If the event isn't taken as it is, it is sent once more to the overlay stack. Without a flow
    // controller nothing opens.
    if (flow && !flow->SendFlowEvent("ON_STORAGE_FULL")) flow->SendFlowEvent("ON_STORAGE_FULL", OVERLAY);
}

// Stops at the first remedy that has a plot. The word returned becomes part of the text keys in
// SetAction, so a new or renamed one needs its texts as well.
std::string StorageFullDialog::ChooseAction()
{
    m_targetPlot = FindStoreToUpgrade();
    if (m_targetPlot != NO_PLOT) return "upgrade";
    m_targetPlot = FindPlotToBuildOn();
    if (m_targetPlot != NO_PLOT) return "build";
    const BuildingData& stronghold = *PlayerData::GetBase()->GetStronghold();
    if (stronghold.IsMaxUpgraded() || !stronghold.CanUpgrade()) return "noAction";
    m_targetPlot = stronghold.PlotIndex();
    return "upgradeStronghold";
}

int StorageFullDialog::FindStoreToUpgrade() const
{
    const BaseData& base = *PlayerData::GetBase();
    BaseData::Building lowest;
    for (const BaseData::Building& store : base.GetStorageBuildings(m_resourceType)) {
        if (store->IsMaxUpgraded() || !store->CanUpgrade()) continue;
        if (store->GetUpgradeDefinition().m_strongholdLevel > base.StrongholdLevel()) continue;
        // The strict comparison keeps the first among equals: of stores at levels 3, 2 and 2, the
        // second is taken.
        if (!lowest || store->Level() < lowest->Level()) lowest = store;
    }
    return lowest ? lowest->PlotIndex() : NO_PLOT;
}

int StorageFullDialog::FindPlotToBuildOn() const
{
    const BaseData& base = *PlayerData::GetBase();
    const eBuildingType type = GetStorageType(m_resourceType);
    if (type == eBuildingType::NUM) return NO_PLOT;
    const int most = BaseParams::Instance()->GetMaxBuildingsAtLevel(base.StrongholdLevel(), type);
    return base.GetNumBuildingsOfType(type, true) < most ? base.GetPlotToBuildOn(type) : NO_PLOT;
}

void StorageFullDialog::SetAction(const std::string& action)
{
    const std::string name = EnumText(m_resourceType);
    const std::string reason =
        Localization::Get((m_isStorageFull ? "TEXT_StorageFull_ReasonFull_" : "TEXT_StorageFull_ReasonInsufficient_") + name);
    // For "build" and metal this asks for TEXT_StorageFullDesc_build_metal, and the state becomes
    // build_metal.
    const std::string way = Localization::Get("TEXT_StorageFullDesc_" + action + "_" + name);
    Get<ZT::Variables>()->SetVariable("message", reason + " " + way);
    Get<ZT::Variables>()->SetVariable("state", action + "_" + name);
}

void StorageFullDialog::UpgradeStorage()
{
    const std::string stack = Get<ZT::FEScreen>()->StackName();
    // A dialog on the overlay stack is closed there before ON_HOME is sent.
    if (m_targetPlot == NO_PLOT || stack == OVERLAY) ZT::SendFlowEvent("ON_BACK", stack);
    if (m_targetPlot == NO_PLOT) return;
    // Stored before the event, so that the home screen can find the plot on arrival.
    PlayerData::GetBase()->StorageFullSuggestionPlot = m_targetPlot;
    ZT::SendFlowEvent("ON_HOME");
}

const bool StorageFullDialog::g_described = engine::Describe<StorageFullDialog>("StorageFullDialog")
                                                .On<&StorageFullDialog::UpgradeStorage>("UpgradeStorage")
                                                .Requires<ZT::Variables>();
