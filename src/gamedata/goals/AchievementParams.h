#pragma once
// The table of achievements: their tiers with what each one rewards, and the goals that lead a new player through the first of them.
#include "gamedata/GameTable.h"
#include "gamedata/ResourceCollection.h"
#include "gamedata/Rows.h"
#include <array>

class AchievementParams : public GameTable<AchievementParams> {
public:
    enum class eAchievementId {
        hq_upg,
        hero_lvl,
        hero_asc,
        hero_sum,
        hero_train,
        train_num,
        train_upg,
        rec_num,
        rec_upg,
        rec_col,
        cashf_num,
        cashf_upg,
        cashs_upg,
        cash_col,
        metalf_num,
        metalf_upg,
        metals_num,
        metals_upg,
        metal_col,
        raids_won,
        clan_helps,
        campaign_prog,
        NUM
    };

    struct SimpleTargetParams {
        int m_target = 0;
        ResourceCollection m_rewards;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct Achievement {
        std::string m_image;
        Rows<SimpleTargetParams> m_targets; // one after the other

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct TutorialGoal {
        eAchievementId m_achievementId = eAchievementId::NUM; // NUM is passed over
        int m_index = 0;                                      // the tier that is the goal

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    std::array<Achievement, size_t(eAchievementId::NUM)> m_simpleTargetParams; // by id
    std::vector<TutorialGoal> m_tutorialGoals;

    const Achievement& GetAchievement(eAchievementId id) const;

    std::string_view GetGameDataId() const override { return "achievements"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};

ENUM_NAMES(AchievementParams::eAchievementId, hq_upg, hero_lvl, hero_asc, hero_sum, hero_train, train_num, train_upg, rec_num, rec_upg,
           rec_col, cashf_num, cashf_upg, cashs_upg, cash_col, metalf_num, metalf_upg, metals_num, metals_upg, metal_col, raids_won,
           clan_helps, campaign_prog, NUM)
