/*
 * Declares the requests for farms, training, crafting, research and building upgrades. Two
 * templates set their names: Request takes a fixed name and, if given, a base class with shared
 * answer handling, while ResearchCraftingLogic picks the name at run time by the kind of building.
 * Constructing a request may already spend resources or change a building, so one should be made
 * only when it is to be sent. Shared pointers keep the building alive where Apply or
 * HandleResponse needs it later.
 */
#pragma once
// Requests that change the player's base. Each shows its effect at once.
#include "gamedata/ResourceCollection.h"
#include "player/base/BaseData.h"
#include "player/roster/RosterData.h"
#include "server/TransactionLogic.h"

// Pays out the farm and restarts its time in the constructor, so the farm is needed only during
// that call.
class CollectFarmLogic : public Request<"collectFarm"> {
public:
    CollectFarmLogic(FarmBuildingData& farm, int amount, double newFarmTime); // as GetCollectAmount tells them
};

// Trained heroes come as records, for the screen that shows them; the roster gets its own by push.
class NewHeroesLogic : public TransactionLogic {
public:
    // Empty until the answer has been read.
    const RosterData::Heroes& GetNewHeroes() const { return m_newHeroes; }

protected:
    explicit NewHeroesLogic(std::shared_ptr<ResearchCraftingBuildingData> camp) : m_trainingCampData(std::move(camp)) {}
    // To be called from HandleResponse of the derived requests. It appends, so a second call would
    // keep the earlier heroes and log them again.
    void ReadNewHeroes(const std::string& json, bool skipped);
    // Kept for the answer, when the analytics ask for its training level.
    const std::shared_ptr<ResearchCraftingBuildingData> m_trainingCampData;
    RosterData::Heroes m_newHeroes;
};

class CollectTrainingLogic : public Request<"collectTraining", NewHeroesLogic> {
public:
    CollectTrainingLogic(std::shared_ptr<ResearchCraftingBuildingData> camp, int numReady);

protected:
    bool HandleResponse(const std::string& json) override;
};

// Spends the gems on construction; the heroes come with the answer.
class SkipTrainingLogic : public Request<"skipTraining", NewHeroesLogic> {
public:
    explicit SkipTrainingLogic(std::shared_ptr<ResearchCraftingBuildingData> camp, bool isFree = false);

protected:
    bool HandleResponse(const std::string& json) override;

private:
    // In gems, and 0 for a free skip. Kept because the answer's event reports it.
    int m_skipCost = 0;
};

// Shared by collecting and skipping, whose answers both bring "crafted_items". It only holds the
// items; nothing here adds them to the player's resources.
class CraftedItemsLogic : public TransactionLogic {
public:
    const ResourceCollection& GetCraftedItems() const { return m_crafted; } // once it is answered

protected:
    bool HandleResponse(const std::string& json) override;

private:
    ResourceCollection m_crafted;
};

class CollectCraftingLogic : public Request<"collectCrafting", CraftedItemsLogic> {
public:
    CollectCraftingLogic(std::shared_ptr<ForgeData> forge, int numReady);
    // Found from the forge at construction, and NUM if its level names no item. It must stay
    // declared before m_campData, which takes over the pointer it is read from.
    const eResourceType CraftedType;
    const int NumCrafted;

protected:
    void Apply() override;

private:
    const std::shared_ptr<ForgeData> m_campData;
};

// Keeps no hold on the forge, as it is read only in the constructor.
class SkipCraftingLogic : public Request<"skipCrafting", CraftedItemsLogic> {
public:
    explicit SkipCraftingLogic(const ForgeData& forge, bool isFree = false);
};

class CreateBuildingLogic : public Request<"createBuilding"> {
public:
    CreateBuildingLogic(const BuildingDefinition& definition, int plotIndex, const ResourceCollection& cost); // which is spent
};

// Starts the upgrade and spends its cost on construction; the answer only leads to an event.
class StartBuildingUpgradeLogic : public Request<"startBuildingUpgrade"> {
public:
    explicit StartBuildingUpgradeLogic(BaseData::Building building);

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const BaseData::Building m_buildingData;
};

// Finishes the upgrade on construction for the price the caller gives. A null building is
// tolerated and leaves a request without data.
class SkipBuildingUpgradeLogic : public Request<"skipBuildingUpgrade"> {
public:
    SkipBuildingUpgradeLogic(BaseData::Building building, int gems);

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const BaseData::Building m_buildingData;
    const int m_cost;
    // Seconds left when the skip was made, noted then because the answer comes after the upgrade
    // has been finished.
    float m_timeRemaining = 0;
};

// What training camps and forges are asked alike, each kind under a name of its own.
class ResearchCraftingLogic : public TransactionLogic {
public:
    // Overrides the name per object, as one class serves two requests here.
    std::string_view GetHandlerID() const override { return m_handlerId; }

protected:
    ResearchCraftingLogic(const ResearchCraftingBuildingData& building, std::string_view campRequest, std::string_view forgeRequest);

private:
    // Refers to the caller's characters; the derived classes pass literals, which last as long as
    // the program.
    const std::string_view m_handlerId;
};

// Completes the research and spends the gems in the constructor, so it needs the building only
// there.
class SkipResearchLogic : public ResearchCraftingLogic {
public:
    explicit SkipResearchLogic(ResearchCraftingBuildingData& building);
};

class DecreaseTrainingLogic : public ResearchCraftingLogic {
public:
    // The change is what the player's taps come to: below 0 for what is given back.
    DecreaseTrainingLogic(std::shared_ptr<ResearchCraftingBuildingData> building, std::shared_ptr<const ResearchableProductionLevel> level,
                          int decreaseNum, const ResourceCollection& costChange, int finalNum);

protected:
    void Apply() override;

private:
    const std::shared_ptr<ResearchCraftingBuildingData> m_campData;
    const std::shared_ptr<const ResearchableProductionLevel> m_trainLevel;
    const int m_decreaseNum;
    // What is given back, as amounts above 0: the costChange of the constructor with its sign
    // turned.
    ResourceCollection m_cost;
};

// Holds back its effect until Apply, which hands the camp the level, number and start time and
// spends the cost.
class StartTrainingLogic : public ResearchCraftingLogic { // of heroes, or crafting of items
public:
    StartTrainingLogic(std::shared_ptr<ResearchCraftingBuildingData> building, std::shared_ptr<const ResearchableProductionLevel> level,
                       int number, const ResourceCollection& cost, double startTime);

protected:
    void Apply() override;

private:
    const std::shared_ptr<ResearchCraftingBuildingData> m_campData;
    // The level is kept as a number, so the level's definition need not outlive the constructor.
    const int m_level, m_number;
    ResourceCollection m_cost;
    const double m_startTime;
};

// Takes both arguments by reference and is done with them when the constructor ends.
class StartResearchLogic : public ResearchCraftingLogic {
public:
    StartResearchLogic(ResearchCraftingBuildingData& building, const ResearchableProductionLevel& level);
};
