#include "player/goals/Achievement.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"

using ZT::Localization, ZT::StringUtils;

void Achievement::Init(int level)
{
    m_level = level;
    UpdateLevel();
}

std::string Achievement::GetImage() const { return AchievementParams::Instance()->GetAchievement(GetId()).m_image; }

const Rows<AchievementParams::SimpleTargetParams>& SimpleTargetAchievement::GetTargets() const
{
    return AchievementParams::Instance()->GetAchievement(m_id).m_targets;
}

void SimpleTargetAchievement::UpdateLevel()
{
    const auto& targets = GetTargets();
    m_params = size_t(Level()) < targets.size() ? targets[size_t(Level())] : nullptr;
}

std::string SimpleTargetAchievement::GetName() const
{
    const int64_t tiers = int64_t(GetTargets().size());
    return fmt::format("TEXT_AchievementName_{}_{}", engine::EnumText(m_id), std::min(int64_t(Level()) + 1, tiers));
}

std::string SimpleTargetAchievement::GetDescription() const
{
    return Localization::Format("TEXT_AchievementDesc_" + engine::EnumText(m_id), StringUtils::GetNiceNumber(GetTarget(), true));
}

std::string SimpleTargetAchievement::GetProgressString() const
{
    return Localization::Format("TEXT_X/Y", StringUtils::GetNiceNumber(GetProgress(), true, true),
                                StringUtils::GetNiceNumber(GetTarget(), true));
}

float SimpleTargetAchievement::GetProgressPercent() const { return GetTarget() > 0 ? float(GetProgress()) / float(GetTarget()) : 1; }
