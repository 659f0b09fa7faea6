#pragma once
// The table of quests: missions one after the other, each with a reward. The server deals them to the player for a while.
#include "gamedata/AssetKeys.h"
#include "gamedata/GameTable.h"
#include "gamedata/ResourceCollection.h"
#include "gamedata/Rows.h"

class QuestParams : public GameTable<QuestParams> {
public:
    struct QuestMission {
        std::string m_missionId; // among the quest missions of the mission table
        std::string m_name;
        ResourceCollection m_rewards;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct QuestDefinition {
        static constexpr const char* TABLE = "quests/quests";
        enum class eRarity { COMMON, UNCOMMON, RARE };
        enum class eType { // what it pays out
            METAL,
            CASH,
            RESOURCE,
            ASCENSION,
            XP,
            GEMS,
            RECRUITS,
            RED,
            BLUE,
            GREEN,
            YELLOW,
            PURPLE,
            GREY,
            CRAFTING,
            BATTLE
        };
        int m_minAPI = 0; // the lowest version of the protocol that can run it
        std::string m_id;
        eRarity m_rarity = eRarity::COMMON;
        eType m_type = eType::METAL;
        std::vector<QuestMission> m_missions;
        bool m_showEarly = false;  // before it opens
        std::string m_buttonState; // of the button that leads to the quests

        bool IsTooNew() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    Rows<QuestDefinition> m_quests; // without those that are too new

    std::shared_ptr<const QuestDefinition> GetQuestDef(const std::string& id) const;
    void GetRequiredAssetBundles(AssetKeys& keys) const; // of the player's open quests

    std::string_view GetGameDataId() const override { return "quests"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};

ENUM_NAMES(QuestParams::QuestDefinition::eRarity, COMMON, UNCOMMON, RARE)
ENUM_NAMES(QuestParams::QuestDefinition::eType, METAL, CASH, RESOURCE, ASCENSION, XP, GEMS, RECRUITS, RED, BLUE, GREEN, YELLOW, PURPLE,
           GREY, CRAFTING, BATTLE)
