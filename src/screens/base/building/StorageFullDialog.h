#pragma once
// Tells that something can't be stored, and the best way out: a better store, another one, or a better stronghold. Its button leads
// to that plot on the home screen.
#include "app/SpendingDialogs.h"
#include "gamedata/GameEnums.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class StorageFullDialog : public ZT::SingletonFEScreen<StorageFullDialog>, public IStorageFullDialog {
public:
    void Init(eResourceType resourceType, bool isStorageFull, const std::string& source) override;
    void Open() override;
    static eBuildingType GetStorageType(eResourceType resourceType);
    void SetAction(const std::string& action); // "upgrade", "build", "upgradeStronghold" or "noAction"
    void UpgradeStorage();

private:
    std::string ChooseAction();
    int FindStoreToUpgrade() const;
    int FindPlotToBuildOn() const;
    eResourceType m_resourceType = eResourceType::NUM;
    int m_targetPlot = -1;
    bool m_isStorageFull = false;
    static const bool g_described;
};
