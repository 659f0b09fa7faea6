#pragma once
// The table of summons, which give new heroes and cars: their prices, and how likely they give what. The server draws.
#include "gamedata/GameTable.h"
#include "gamedata/ResourceCollection.h"
#include "gamedata/Rows.h"

struct CarDefinition;
struct HeroDefinition;

class SummonParams : public GameTable<SummonParams> {
public:
    struct SummonScore {
        eRarity m_rarity = eRarity::Common;
        std::string m_bucket;       // tag of the heroes it draws from
        int m_score = 0;            // its weight among all of a summon
        float m_featuredChance = 0; // the share of that for featured heroes

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    struct SummonDefinition {
        static constexpr const char* TABLE = "summon/summons";
        std::string m_id;
        int m_costOne = 0, m_costTen = 0, m_costThirty = 0; // gems
        std::string m_element;
        std::string m_name, m_description; // text keys
        ResourceCollection m_altCost;      // of a single one, in tokens
        bool m_supportHotm = false;        // can give the hero of the month
        std::string m_eventId;
        std::vector<std::string> m_carouselPriority; // heroes shown first
        std::vector<SummonScore> m_heroScores, m_carScores;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    Rows<SummonDefinition> m_summons;
    int m_elementalRotateHours = 47;
    float m_heroOfTheMonthOdds = 0.015f;
    std::vector<eElement> m_elementalRotation{eElement::Red, eElement::Blue, eElement::Green, eElement::Yellow, eElement::Purple};

    std::shared_ptr<const SummonDefinition> GetSummonDef(const std::string& id) const;

    // The colour of the elemental summon, and the seconds until the next one. Times are in seconds since the account was made.
    eElement GetElementalSummon(double timeSinceInstall, float& timeRemaining) const;

    // Those of the given ones that the summon can give.
    Rows<HeroDefinition> GetAvailableHeroes(const std::string& summonId, const Rows<HeroDefinition>& allHeroes) const;
    // Who is met late in the campaign only answers early if nobody else of that rarity could: what is paid for always comes.
    static bool AnswersYet(const HeroDefinition& hero, const Rows<HeroDefinition>& available, int campaignLevel);
    Rows<CarDefinition> GetAvailableCars(const std::string& summonId, const Rows<CarDefinition>& allCars) const;

    void GetSummonText(const SummonDefinition& summonDef, std::string& name, std::string& description) const;

    std::string_view GetGameDataId() const override { return "summon"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    eElement CurrentElement() const;
    static const bool g_described;
};
