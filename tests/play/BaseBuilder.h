#pragma once
// A player who builds whatever can be built, by the pointer and against the game's own server, from the first plot on.
#include "gamedata/base/BuildingDefinition.h"
#include "PlayedGame.h"
#include "player/base/BaseData.h"

class BaseWidgetManager;

class BaseBuilder : public PlayedGame {
public:
    explicit BaseBuilder(const std::string& playerFolder, engine::ePicture picture = engine::ePicture::None);
    static BaseData& Base();
    static std::string Describe(); // all that stands, and the metal
    static bool IsComplete();      // nothing is left to build

    // Collects, and then builds, repairs or upgrades one thing; or waits for what would make it possible.
    void TakeATurn();
    void PressPlot(int plot);
    // Learns what a camp or a forge can make, if need be, makes one of it and collects it.
    void Make(const std::shared_ptr<ResearchCraftingBuildingData>& workshop, int level);

private:
    static BaseWidgetManager& View();
    void GoHome();
    void CollectFarms();
    bool BuildSomething();
    bool RepairScrapyard();
    bool UpgradeSomething();
    bool PressRow(int level, const std::string& button);
};
