#pragma once
// The table of what gems buy: time, cash, metal and room; and of how fast fuel comes back.
#include "gamedata/GameEnums.h"
#include "gamedata/GameTable.h"
#include <vector>

class EconomyParams : public GameTable<EconomyParams> {
public:
    // What gems can cut short.
    enum class eTimerType {
        StrongholdUpgrade,
        MetalFarmUpgrade,
        MetalStorageUpgrade,
        CashFarmUpgrade,
        CashStorageUpgrade,
        TrainingCampUpgrade,
        TrainingCampResearch,
        TrainingCampTrain,
        HouseUpgrade, // of the recruits' store
        ChestCooldown,
        ForgeUpgrade,
        ScrapyardUpgrade,
        NUM
    };
    struct FuelTimerDefinition {
        int m_max = 0;
        float m_time = 0; // seconds for one unit

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct GemsSkipDefinition {
        eTimerType m_timer = eTimerType::NUM;
        float m_gemsPerMinute = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    float m_campaignFuel = 0; // seconds for one unit
    FuelTimerDefinition m_raidFuel, m_titanFuel;
    std::vector<GemsSkipDefinition> m_gemSkipCosts;
    int m_cashPerGem = 0, m_metalPerGem = 0;
    int m_raidRerollCash = 0;
    int m_createClanGemCost = 0;
    int m_rosterCapacityGemCost = 0;
    int m_dailyDropGems = 0;                                        // that it brings
    int m_dailyDropCooldown = 82800, m_dailySummonCooldown = 82800; // seconds
    int m_bonusXpRerollCost = 50;                                   // gems

    // Gems, rounded up.
    int GetGemsCostToSkip(eTimerType timerType, float secondsRemaining) const;
    int GetGemsCostToSkipBuildingUpgrade(eBuildingType buildingType, float secondsRemaining) const;
    int GetGemsCostToBuyResource(eResourceType type, int amount) const; // 0 for what isn't sold, as below
    int GetResourceAmountForGems(eResourceType type, int gems) const;

    std::string_view GetGameDataId() const override { return "economy"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
ENUM_NAMES(EconomyParams::eTimerType, StrongholdUpgrade, MetalFarmUpgrade, MetalStorageUpgrade, CashFarmUpgrade, CashStorageUpgrade,
           TrainingCampUpgrade, TrainingCampResearch, TrainingCampTrain, HouseUpgrade, ChestCooldown, ForgeUpgrade, ScrapyardUpgrade, NUM)
