// Components of one purpose that content puts on an object. Nothing else in the code names them.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/physics/BoxCollider.h"

namespace ZT {

using engine::Ref;
using engine::SceneObject;
using engine::World;

// Each time it is enabled anew. What goes away earlier with all around it doesn't come back with that.
class DisableAfterTime : public engine::Component {
    float m_seconds = 5;
    void OnEnable() override { StartTask(Wait()); }
    void OnDisable() override
    {
        // The object also counts as inactive when something above it was switched off. Clearing
        // its own flag then keeps it off when that comes back. If only this component is disabled,
        // the object is still active and stays so.
        if (!Owner().IsActive()) Owner().SetActive(false);
    }
    engine::Task Wait()
    {
        co_await engine::Seconds(m_seconds);
        Owner().SetActive(false);
    }
    static const bool g_described;
};
// Initialising this constant registers the class. The quoted names are separate from the C++ ones,
// so renaming a member doesn't change what content has to write.
const bool DisableAfterTime::g_described =
    engine::Describe<DisableAfterTime>("ZT.DisableAfterTime").Set<&DisableAfterTime::m_seconds>("seconds");

// When anything enters its trigger volume.
class SwitchOnTrigger : public engine::Component {
public:
    std::vector<Ref<SceneObject>> m_objects;

protected:
    void Switch(bool active) const
    {
        // Goes through a copy, because switching an object can run handlers that change the list.
        // Empty entries are passed over.
        for (const Ref<SceneObject>& object : std::vector(m_objects))
            if (object) object->SetActive(active);
    }

private:
    static const bool g_described;
};
const bool SwitchOnTrigger::g_described =
    engine::Describe<SwitchOnTrigger>("ZT.SwitchOnTrigger").Set<&SwitchOnTrigger::m_objects>("objects");

class EnableSceneObjectsOnTrigger : public SwitchOnTrigger {
    void OnTriggerEnter() { Switch(true); }
    static const bool g_described;
};
// The handler overrides nothing in the base, so this On entry is what ties it to the message.
const bool EnableSceneObjectsOnTrigger::g_described = engine::Describe<EnableSceneObjectsOnTrigger>("ZT.EnableSceneObjectsOnTrigger")
                                                          .On<&EnableSceneObjectsOnTrigger::OnTriggerEnter>("OnTriggerEnter");

class DisableSceneObjectsOnTrigger : public SwitchOnTrigger {
    // Like the class above it is reached through its On entry, but switches the objects off.
    void OnTriggerEnter() { Switch(false); }
    static const bool g_described;
};
const bool DisableSceneObjectsOnTrigger::g_described = engine::Describe<DisableSceneObjectsOnTrigger>("ZT.DisableSceneObjectsOnTrigger")
                                                           .On<&DisableSceneObjectsOnTrigger::OnTriggerEnter>("OnTriggerEnter");

// The game counts as the Android one, also on a desktop.
class EnableOnPlatforms : public engine::Component {
    bool m_enableOnAndroid = true, m_enableOnIOS = true;
    void OnEnable() override { Check(); }
    // Checked again at each update, so a flag changed while the object runs still takes effect.
    void Update() override { Check(); }
    void Check() const
    {
        // This can only switch the object off; nothing here switches it on again. With the flag at
        // its default of true nothing happens.
        if (!m_enableOnAndroid) Owner().SetActive(false);
    }
    static const bool g_described;
};
const bool EnableOnPlatforms::g_described = engine::Describe<EnableOnPlatforms>("ZT.EnableOnPlatforms")
                                                .Set<&EnableOnPlatforms::m_enableOnAndroid>("android")
                                                .Set<&EnableOnPlatforms::m_enableOnIOS>("ios");

class DestroyOnAwake : public engine::Component {
    void Awake() override
    {
        // Switched off first, so the object is already inactive whenever the destruction takes
        // effect.
        Owner().SetActive(false);
        World::Current().Destroy(Owner());
    }
    static const bool g_described;
};
const bool DestroyOnAwake::g_described = engine::Describe<DestroyOnAwake>("ZT.DestroyOnAwake");

class DisableOnAwake : public engine::Component {
    // Switches off the whole object, not just this component. It acts on waking alone, so nothing
    // here opposes a later SetActive(true).
    void Awake() override { Owner().SetActive(false); }
    static const bool g_described;
};
const bool DisableOnAwake::g_described = engine::Describe<DisableOnAwake>("ZT.DisableOnAwake");

class PersistAcrossSceneLoads : public engine::Component {
    // Does for content what PersistAcrossSceneLoadsRecursive does for code, with the same call on
    // the owner.
    void Awake() override { World::Current().KeepThroughLoads(Owner()); }
    static const bool g_described;
};
const bool PersistAcrossSceneLoads::g_described = engine::Describe<PersistAcrossSceneLoads>("ZT.PersistAcrossSceneLoads");

// Holds the chosen axes of its place in the world.
class LockPosition : public engine::Component {
    // All off at first, so the component does nothing until an axis is chosen.
    bool m_lockX = false, m_lockY = false, m_lockZ = false;
    // Comes from content and is not taken from where the object stands at the start. Only the
    // values of locked axes are used.
    engine::Vector3 m_position;
    void Update() override
    {
        // Starts from the current place, so free axes keep their movement. With only y locked at
        // 2, (5, 7, 1) becomes (5, 2, 1).
        engine::Vector3 position = GetTransform().Position();
        if (m_lockX) position.x = m_position.x;
        if (m_lockY) position.y = m_position.y;
        if (m_lockZ) position.z = m_position.z;
        // Without a locked axis the transform isn't written at all.
        if (m_lockX || m_lockY || m_lockZ) GetTransform().SetPosition(position);
    }
    static const bool g_described;
};
const bool LockPosition::g_described = engine::Describe<LockPosition>("ZT.LockPosition")
                                           .Set<&LockPosition::m_lockX>("x")
                                           .Set<&LockPosition::m_lockY>("y")
                                           .Set<&LockPosition::m_lockZ>("z")
                                           .Set<&LockPosition::m_position>("position");

// Lets two groups of boxes pass through each other.
class IgnoreCollision : public engine::Component {
    std::vector<Ref<engine::BoxCollider>> m_a, m_b;
    void Awake() override
    {
        // Pairs each box of the first group with each of the second, so 2 and 3 boxes give 6
        // calls; boxes within one group are not paired. Empty entries are passed over. This
        // happens on waking, so boxes added to the lists later are not covered.
        for (const Ref<engine::BoxCollider>& a : m_a)
            for (const Ref<engine::BoxCollider>& b : m_b)
                if (a && b) a->Ignore(*b);
    }
    static const bool g_described;
};
const bool IgnoreCollision::g_described =
    engine::Describe<IgnoreCollision>("ZT.IgnoreCollision").Set<&IgnoreCollision::m_a>("a").Set<&IgnoreCollision::m_b>("b");

}

class SetParentOnAwake : public engine::Component {
    engine::Ref<engine::SceneObject> m_target = nullptr, m_parent; // the target is its own object when content names none
    // The parent is passed on even when empty, which leaves the target without a parent.
    void Awake() override { (m_target ? *m_target : Owner()).SetParent(m_parent); }
    static const bool g_described;
};
// This name has no "ZT." in front, in step with the class standing outside the namespace. Content
// must use it exactly so.
const bool SetParentOnAwake::g_described = engine::Describe<SetParentOnAwake>("SetParentOnAwake")
                                               .Set<&SetParentOnAwake::m_target>("target")
                                               .Set<&SetParentOnAwake::m_parent>("parent");

// Marks an object; does nothing.
class TemplateModeHelper : public engine::Component {
    static const bool g_described;
};
// There is nothing to set, but registering makes the marker known by its name.
const bool TemplateModeHelper::g_described = engine::Describe<TemplateModeHelper>("TemplateModeHelper");
