#pragma once
// The table of enemies, and of when their attacks fire and hit.
#include "gamedata/GameTable.h"
#include "gamedata/missions/EnemyDefinition.h"
#include "gamedata/Rows.h"

class EnemyParams : public GameTable<EnemyParams> {
public:
    using eMoveCounterStyle = ::eMoveCounterStyle;
    using EnemyDefinition = ::EnemyDefinition;

    // An enemy attacks with the first of its clips that has a timing.
    struct AnimationTiming {
        std::string m_clipName;
        float m_vfxDelay = 0; // seconds
        float m_contactDelay = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    Rows<EnemyDefinition> m_enemies;
    std::vector<AnimationTiming> m_animationTimings;

    std::shared_ptr<const EnemyDefinition> FindEnemyDefinition(const std::string& id) const;

    std::string_view GetGameDataId() const override { return "enemy"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
