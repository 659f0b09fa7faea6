/*
 * Searches, rearranges and switches branches of scene objects. Two recursive templates do most of
 * the walking: FindBelow stops at the first match and leaves out the object it starts from, while
 * ForEach visits that object and everything below it. Searches by name, text and layer use the
 * first, the tag list and the layer replacement the second. The clip functions instead go through
 * the clip players that the root lists, and the moving functions find their ends by name before
 * they touch the tree.
 */
#include "foundation/scene/SceneObjectUtils.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/motion/ClipPlayer.h"
#include "foundation/Assert.h"
#include "foundation/text/TextOrder.h"

namespace ZT::SceneObjectUtils {

using engine::Transform;

// A child is tested before what is below it, and that before the next child: with children A
// (holding C) and B the order is A, C, B. The first hit ends the walk on all levels at once.
template <class F> static SceneObject* FindBelow(const SceneObject& parent, const F& test)
{
    for (const auto& child : parent.Children()) {
        if (test(*child)) return child.get();
        if (SceneObject* found = FindBelow(*child, test)) return found;
    }
    return nullptr;
}

// The child lists are being iterated while the action runs, so an action must not add, remove or
// move objects in the branch.
template <class F> static void ForEach(SceneObject& root, const F& action) // itself first
{
    action(root);
    for (const auto& child : root.Children()) ForEach(*child, action);
}

Ref<SceneObject> FindChildSceneObject(const SceneObject& parent, std::string_view name, bool includeInactive)
{
    name = engine::Trimmed(name);
    // Both names are trimmed, so " Door " finds "Door". An inactive object that is turned down
    // here doesn't end the descent: its children are still tested.
    return FindBelow(
        parent, [&](const SceneObject& child) { return engine::Trimmed(child.Name()) == name && (includeInactive || child.IsActive()); });
}

Ref<Transform> FindChildTransform(const SceneObject& parent, std::string_view name, bool includeInactive)
{
    const Ref<SceneObject> child = FindChildSceneObject(parent, name, includeInactive);
    return child ? &child->GetTransform() : nullptr;
}

Ref<Transform> FindChildTransformContainingString(const SceneObject& parent, std::string_view text)
{
    // Unlike the search by name this trims nothing and takes inactive objects too. An empty text
    // is part of any name and so gives the first child.
    SceneObject* child = FindBelow(parent, [&](const SceneObject& one) { return one.Name().find(text) != std::string::npos; });
    return child ? &child->GetTransform() : nullptr;
}

Ref<SceneObject> FindSceneObjectOnLayer(SceneObject& root, int layer)
{
    // FindBelow leaves out its starting object, so the root needs a test of its own.
    return root.Layer() == layer ? &root : FindBelow(root, [&](const SceneObject& child) { return child.Layer() == layer; });
}

std::vector<Ref<SceneObject>> FindSceneObjectsWithTag(SceneObject& root, std::string_view tag, bool includeInactive)
{
    std::vector<Ref<SceneObject>> found;
    ForEach(root, [&](SceneObject& object) {
        if (object.Tag() == tag && (includeInactive || object.IsActive())) found.emplace_back(&object);
    });
    return found;
}

// Climbs from the root itself to the top, so the nearest component wins. Whether the objects are
// active plays no part.
Ref<engine::Component> FindComponentInParents(SceneObject& root, const engine::Type& type)
{
    for (SceneObject* object = &root; object; object = object->Parent())
        if (engine::Component* component = object->Get(type)) return component;
    return {};
}

std::vector<Ref<SceneObject>> GetNumberedChildren(const SceneObject& root)
{
    std::vector<Ref<SceneObject>> found;
    const Ref<SceneObject> first = FindChildSceneObject(root, "0");
    // Without a "0" the parent is empty too, the loop doesn't run and the list stays empty.
    const Ref<SceneObject> parent = first ? first->Parent() : nullptr;
    while (parent) {
        const auto siblings = parent->Children();
        // The number found so far is also the next name to look for, so the order of the siblings
        // doesn't matter: "1", "0", "3" gives 0 and 1, then ends because "2" is missing. Names
        // must match exactly here, and of two equal ones the first counts.
        const auto next = std::ranges::find(siblings, std::to_string(found.size()), [](const auto& child) { return child->Name(); });
        if (next == siblings.end()) break;
        found.emplace_back(next->get());
    }
    return found;
}

int SortByName(const SceneObject& a, const SceneObject& b) { return CompareText(a.Name(), b.Name()); }

// Counts direct children only, not what is deeper.
int GetNumActiveChildren(const SceneObject& parent, bool activeSelf)
{
    return int(std::ranges::count_if(parent.Children(),
                                     [&](const auto& child) { return activeSelf ? child->IsActiveSelf() : child->IsActive(); }));
}

void ParentUnderAtIdentity(SceneObject& parent, SceneObject& object)
{
    // The parent comes first because the local values below are relative to it; set earlier, they
    // would describe a place under the old parent.
    object.SetParent(&parent);
    Transform& transform = object.GetTransform();
    transform.SetLocalPosition({});
    transform.SetLocalRotation({});
    // Scale needs ones, as a zero scale would shrink the object to nothing.
    transform.SetLocalScale({1, 1, 1});
}

SceneObject& CreateChildAtOrgin(SceneObject& parent, std::string name)
{
    SceneObject& child = engine::World::Current().Create(std::move(name), &parent);
    // The child already has its parent from Create; this call is for the local place, rotation and
    // scale.
    ParentUnderAtIdentity(parent, child);
    return child;
}

void MoveAndReplaceChildSceneObjects(const SceneObject& destParent, std::string_view destName, SceneObject* sourceRoot)
{
    const Ref<SceneObject> destination = FindChildSceneObject(destParent, destName);
    Assert::TestFormat(destination, &destParent, "can't find '{}' under {}", destName, destParent.Name());
    if (!destination || !sourceRoot) return;
    // Runs from the end because each move takes a child out of the source: with three children the
    // places 2, 1, 0 stay valid, while counting up would skip some. The test before the decrement
    // also keeps an empty source from wrapping below 0.
    for (size_t i = sourceRoot->ChildCount(); i-- > 0;) {
        SceneObject& child = sourceRoot->Child(i);
        // Looked up before the child arrives, since afterwards the search could find the child
        // itself.
        if (const Ref<SceneObject> replaced = destination->Find(child.Name())) {
            // Taken out of the tree first, so the destination no longer holds it whenever the
            // destruction takes effect.
            replaced->SetParent(nullptr);
            engine::World::Current().Destroy(*replaced);
        }
        child.SetParent(destination, false);
    }
}

void MoveAndReplaceChildSceneObjects(const SceneObject& destParent, std::string_view destName, const SceneObject& sourceParent,
                                     std::string_view sourceName)
{
    const Ref<SceneObject> source = FindChildSceneObject(sourceParent, sourceName);
    Assert::TestFormat(source, &sourceParent, "can't find '{}' under {}", sourceName, sourceParent.Name());
    // A source that wasn't found goes on as null. The other overload still checks the destination,
    // so both missing names are reported, and then moves nothing.
    MoveAndReplaceChildSceneObjects(destParent, destName, source);
}

void PersistAcrossSceneLoadsRecursive(SceneObject& object) { engine::World::Current().KeepThroughLoads(object); }

void SetLayersRecursive(SceneObject& root, int layer) { root.SetLayerBelow(layer); }

void SetDefaultLayersRecursive(SceneObject& root, int layer) { ReplaceLayersRecursive(root, 0, layer); }

void ReplaceLayersRecursive(SceneObject& root, int oldLayer, int newLayer)
{
    // An object on another layer is left as it is, but the walk goes on below it.
    ForEach(root, [&](SceneObject& object) {
        if (object.Layer() == oldLayer) object.SetLayer(newLayer);
    });
}

void EnableRecursive(SceneObject& object, bool toggle) { object.SetActive(toggle); }

void ActivateChildren(SceneObject& parent, bool toggle)
{
    // The count is read anew at each step, so a list that shrinks during a switch isn't overrun.
    for (size_t i = 0; i < parent.ChildCount(); ++i) parent.Child(i).SetActive(toggle);
}

template <class F> static void ForEachClip(const SceneObject& root, const F& action)
{
    // Reaches each state of a player, with no check whether it is playing.
    for (const Ref<engine::ClipPlayer>& player : root.GetAllBelow<engine::ClipPlayer>())
        for (const auto& state : player->States()) action(*state);
}

void SetAnimationTime(const SceneObject& root, float time)
{
    ForEachClip(root, [&](engine::ClipState& state) { state.SetTime(time); });
}

void ManuallyUpdateAnimations(const SceneObject& root, float seconds)
{
    // The time is scaled by each state's own speed: 0.5 seconds at speed 2 advance it by 1.
    ForEachClip(root, [&](engine::ClipState& state) { state.Advance(state.Speed() * seconds); });
}

void PlayAnimations(const SceneObject& root)
{
    for (const Ref<engine::ClipPlayer>& player : root.GetAllBelow<engine::ClipPlayer>()) player->Play();
}

Ref<engine::ClipState> FindAnimationStateInChildren(const SceneObject& root, std::string_view animationName)
{
    // When several players have a clip of that name, the first player in the list wins.
    for (const Ref<engine::ClipPlayer>& player : root.GetAllBelow<engine::ClipPlayer>())
        if (const Ref<engine::ClipState> state = player->Find(animationName)) return state;
    return {};
}

void SendMessageToChildren(const SceneObject& root, std::string_view message, const engine::Value& value, bool recursive)
{
    for (size_t i = 0; i < root.ChildCount(); ++i) recursive ? root.Child(i).Broadcast(message, value) : root.Child(i).Send(message, value);
}

void SendMessageToChildren(const SceneObject& root, std::string_view message, bool recursive)
{
    SendMessageToChildren(root, message, engine::Value(), recursive);
}

}
