#pragma once
// What the player's state asks of the game server by itself, when its time has come.
#include "player/base/BaseData.h"
#include "player/PlayerTutorial.h"
#include "server/TransactionLogic.h"

class CompleteTutorialLessonLogic : public Request<"completeTutorialLesson"> {
public:
    explicit CompleteTutorialLessonLogic(PlayerTutorial::eLesson lesson) : m_lesson(lesson) {}

protected:
    void GetData(ZT::DictWriter& writer) override { writer.Serialise("lesson_id", int(m_lesson)); }
    bool HandleResponse(const std::string& json) override;

private:
    const PlayerTutorial::eLesson m_lesson;
};

class PlayerLevelUpLogic : public Request<"playerLevelUp"> {
public:
    static void SubmitWhenDue(); // the player has the experience, and no such request waits or is on its way
    PlayerLevelUpLogic();

protected:
    bool HandleResponse(const std::string& json) override;
};

class FinishBuildingUpgradeLogic : public Request<"finishBuildingUpgrades"> {
public:
    explicit FinishBuildingUpgradeLogic(BaseData::Builders builders);

protected:
    bool HandleResponse(const std::string& json) override;

private:
    const BaseData::Builders m_builders;
    std::vector<eBuildingType> m_buildingTypes;
};
