#include "gamedata/goals/AchievementParams.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictSerialiser.h"

void AchievementParams::SimpleTargetParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("target", m_target);
    serialiser.Serialise("reward", m_rewards);
}

void AchievementParams::Achievement::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("image", m_image);
    serialiser.Serialise("targets", m_targets);
}

void AchievementParams::TutorialGoal::Serialise(ZT::DictSerialiser& serialiser)
{
    std::string name = engine::EnumText(m_achievementId);
    serialiser.Serialise("id", name);
    if (const std::optional<int32_t> id = engine::EnumTable::Of<eAchievementId>().Number(name)) // a number might belong to none
        m_achievementId = eAchievementId(*id);
    else
        Debug::LogErrorFormat("There is no achievement {} for a tutorial goal", name);
    serialiser.Serialise("index", m_index);
}

void AchievementParams::Serialise(ZT::DictSerialiser& serialiser)
{
    for (size_t id = 0; id < m_simpleTargetParams.size(); ++id)
        serialiser.Serialise(engine::EnumText(eAchievementId(id)), m_simpleTargetParams[id]);
    serialiser.Serialise("tutorial_goals", m_tutorialGoals);
}

const AchievementParams::Achievement& AchievementParams::GetAchievement(eAchievementId id) const
{
    ZT::Assert::TestFormat(size_t(id) < m_simpleTargetParams.size(), "No target params for {}", engine::EnumText(id));
    return m_simpleTargetParams.at(size_t(id));
}

const bool AchievementParams::g_described = engine::Describe<AchievementParams>("AchievementParams");
