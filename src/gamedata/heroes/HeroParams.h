/*
 * Keeps the hero rows and, beside them, the heroes named for the tutorial and for certain missions
 * and lessons. Serialise fills both, and GetHeroDef searches the rows by id.
 */
#pragma once
// The table of all heroes, and of who appears in the tutorial.
#include "gamedata/GameTable.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/Rows.h"
#include "gamedata/settings/LocalisationParams.h"

class HeroParams : public GameTable<HeroParams>, public LocalisationParams::ICheckLocalisation {
public:
    using eElement = ::eElement;
    using HeroDefinition = ::HeroDefinition;

    // An entry ties a list of heroes to one mission and lesson, both 0 unless the data sets them.
    struct OverrideRewardHeroes {
        int m_mission = 0;
        int m_lesson = 0;
        std::vector<std::string> m_heroes;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    Rows<HeroDefinition> m_heroes;
    std::string m_tutorialSummonHero, m_tutorialSummonEpicHero, m_tutorialTrainHero;
    std::vector<OverrideRewardHeroes> m_overrideRewardHeroes;

    std::shared_ptr<const HeroDefinition> GetHeroDef(const std::string& id) const;

    void CheckLocalisation(const std::string&, const ZT::Localization::Texts&) override {} // has nothing to ask for

    std::string_view GetGameDataId() const override { return "hero"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
