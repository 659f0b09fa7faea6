// Somebody on foot, who walks when he is moved and can duck.
#include "battle/actors/Actor.h"
#include "battle/actors/ActorController.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "engine/motion/Animator.h"

class AnimatedCharacter : public engine::Component {
public:
    void SetIsCrouching(bool isCrouching)
    {
        if (m_animator) m_animator->SetBool("IS_CROUCHING", isCrouching);
    }

private:
    void Awake() override { m_animator = Get<engine::Animator>(); }
    void Start() override { m_lastPosition = GetTransform().Position(); }
    void Update() override
    {
        const engine::Vector3 position = GetTransform().Position();
        const float seconds = engine::World::Current().DeltaTime();
        const float speed = seconds > 0 ? (position - std::exchange(m_lastPosition, position)).Length() / seconds : 0;
        if (!m_animator) return;
        m_animator->SetBool("IS_MOVING", speed > 0);
        m_animator->SetFloat("MOVE_SPEED", speed);
    }
    engine::Ref<engine::Animator> m_animator;
    engine::Vector3 m_lastPosition;
    static const bool g_described;
};
const bool AnimatedCharacter::g_described = engine::Describe<AnimatedCharacter>("AnimatedCharacter");

namespace Match3 {

// <Match3.SetCharactersCrouching actors="ENEMY_0 ENEMY_1" crouches="true"/>
class SetCharactersCrouching : public engine::GraphAction {
    std::vector<std::string> m_actorIds;
    bool m_isCrouching = false;
    void OnEnter() override
    {
        for (const std::string& id : m_actorIds)
            if (const auto actor = ActorController::Instance()->GetActor(id, true))
                if (const auto character = actor->GetBelow<AnimatedCharacter>()) character->SetIsCrouching(m_isCrouching);
        Finish();
    }
    static const bool g_described;
};
const bool SetCharactersCrouching::g_described = engine::Describe<SetCharactersCrouching>("Match3.SetCharactersCrouching")
                                                     .Set<&SetCharactersCrouching::m_actorIds>("actors")
                                                     .Set<&SetCharactersCrouching::m_isCrouching>("crouches");

}
