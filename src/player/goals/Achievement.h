#pragma once
// A goal with tiers: each one that is reached can be collected for its reward, and the next follows. How far the player is follows from what
// the rest of the player's state holds.
#include "gamedata/goals/AchievementParams.h"
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictWriter;
}

class Achievement {
public:
    using eAchievementId = AchievementParams::eAchievementId;
    static std::vector<std::shared_ptr<Achievement>> MakeAll(); // by id

    virtual ~Achievement() = default;
    virtual eAchievementId GetId() const = 0;
    virtual bool IsActive() const = 0; // there is a tier left; what follows only means something then
    virtual bool IsComplete() const = 0;
    virtual ResourceCollection GetReward() const = 0;
    virtual std::string GetName() const = 0; // a text key
    virtual std::string GetDescription() const = 0;
    virtual std::string GetProgressString() const = 0;
    virtual float GetProgressPercent() const = 0;                       // 1 is all; may be more
    virtual void AddLogicData(ZT::DictWriter& writer) { (void)writer; } // what the server wants to know when a tier is collected

    int Level() const { return m_level; } // tiers collected so far
    void Init(int level);
    std::string GetImage() const;

protected:
    virtual void UpdateLevel() = 0; // the level is another one

private:
    int m_level = 0;
};

// One whose tiers are targets of the table.
class SimpleTargetAchievement : public Achievement {
public:
    explicit SimpleTargetAchievement(eAchievementId id) : m_id(id) {}
    virtual int GetProgress() const = 0;
    virtual int GetTarget() const { return m_params ? m_params->m_target : 0; }

    eAchievementId GetId() const override { return m_id; }
    bool IsActive() const override { return bool(m_params); }
    bool IsComplete() const override { return IsActive() && GetProgress() >= GetTarget(); }
    ResourceCollection GetReward() const override { return m_params ? m_params->m_rewards : ResourceCollection(); }
    std::string GetName() const override;
    std::string GetDescription() const override;
    std::string GetProgressString() const override;
    float GetProgressPercent() const override;

protected:
    void UpdateLevel() override;

private:
    const Rows<AchievementParams::SimpleTargetParams>& GetTargets() const;
    const eAchievementId m_id;
    std::shared_ptr<const AchievementParams::SimpleTargetParams> m_params; // of the tier that is next; none after the last
};
