#pragma once
// The quests that the server has dealt to the player, each open for a time.
#include "player/PlayerModel.h"
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}

class PlayerEvents : public PlayerModel {
public:
    struct Quest {
        int m_id = 0;
        std::string m_defId;                      // in QuestParams, which may not know it any more
        double m_startTime = 0, m_finishTime = 0; // by the server's clock
        int m_progress = 0;                       // missions won

        bool IsNew(double lastQuestScreenTime) const; // it opened after that, and the player hasn't begun it
        std::string GetName() const;                  // in the player's language
        void Serialise(ZT::DictSerialiser& serialiser);
    };
    using Quests = std::vector<std::shared_ptr<Quest>>;

    PlayerEvents();

    const Quests& GetQuests() const { return m_quests; } // closed ones too, until the server sends others
    std::shared_ptr<Quest> GetQuest(int id) const;
    std::vector<std::string> GetOpenQuestDefinitions() const; // of those not closed yet
    double GetNextQuestTime(const std::string& defId) const;  // when the next one opens; -1 when none is ahead
    double GetNextRareQuestTime() const;
    int GetNewQuestCount() const;

    // When the player last looked at the quests, by the server's clock; 0 for never.
    double GetLastQuestScreenTime() const;
    void UpdateQuestScreenTime();

private:
    void SetQuests(ZT::DictReader& reader);
    void SetQuestProgress(ZT::DictReader& reader);
    template <class F> double GetNextStart(F matches) const;
    Quests m_quests;
};

namespace PlayerData {
PlayerEvents* GetEvents();
}
