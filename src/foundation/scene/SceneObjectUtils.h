#pragma once
// Walks over trees of scene objects. "In order" means each child, then everything below it, then the next child.
#include "engine/core/SceneObject.h"
#include "engine/core/Transform.h"
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Camera;
class ClipState;
class RectTransform;
class Renderer;
}

namespace ZT {
class RelayVisibilityMessages;
}

namespace ZT::SceneObjectUtils {

using engine::Ref;
using engine::SceneObject;

// Finding. All of these give nothing when there is no such thing.

// The first below the parent, in order, with that name; blanks around names don't count.
Ref<SceneObject> FindChildSceneObject(const SceneObject& parent, std::string_view name, bool includeInactive = true);
Ref<engine::Transform> FindChildTransform(const SceneObject& parent, std::string_view name, bool includeInactive = true);
Ref<engine::Transform> FindChildTransformContainingString(const SceneObject& parent, std::string_view text);
Ref<SceneObject> FindSceneObjectOnLayer(SceneObject& root, int layer); // itself first
std::vector<Ref<SceneObject>> FindSceneObjectsWithTag(SceneObject& root, std::string_view tag, bool includeInactive);

// Active ones before inactive ones, the root itself first.
template <class T> Ref<T> GetComponentInChildren(const SceneObject& root, bool includeInactive)
{
    const Ref<T> active = root.GetBelow<T>();
    return active || !includeInactive ? active : root.GetBelow<T>(true);
}
template <class T> Ref<T> GetComponentInChildrenInactive(const SceneObject& root) { return root.GetBelow<T>(true); }
template <class T> Ref<T> GetChildComponent(const SceneObject& root, std::string_view objectName)
{
    const Ref<SceneObject> child = FindChildSceneObject(root, objectName);
    return child ? GetComponentInChildren<T>(*child, true) : Ref<T>();
}
template <class T> Ref<T> GetParentComponent(const SceneObject& root) { return root.GetAbove<T>(); }
template <class T> Ref<T> FindComponentInParents(const SceneObject& root) { return root.GetAbove<T>(); }
Ref<engine::Component> FindComponentInParents(SceneObject& root, const engine::Type& type);

// The T of the children "0", "1", "2" and so on, which stand beside each other somewhere below the root; a gap ends the list. A child
// without a T gives an empty entry.
std::vector<Ref<SceneObject>> GetNumberedChildren(const SceneObject& root);
template <class T> std::vector<Ref<T>> GetNumberedChildren(const SceneObject& root)
{
    std::vector<Ref<T>> found;
    for (const Ref<SceneObject>& child : GetNumberedChildren(root)) found.push_back(child->Get<T>());
    return found;
}

int SortByName(const SceneObject& a, const SceneObject& b); // as the player's language sorts; below 0, 0 or above 0
inline bool IsChildOf(const SceneObject& child, const SceneObject& parent) { return child.IsBelow(parent); } // or the same
int GetNumActiveChildren(const SceneObject& parent, bool activeSelf = false);
inline std::string GetScenePath(const SceneObject& object) { return object.Path(); }

// Building and moving

void ParentUnderAtIdentity(SceneObject& parent, SceneObject& object); // at the parent's place, turned and scaled as it
SceneObject& CreateChildAtOrgin(SceneObject& parent, std::string name);
// Moves the children of the source below the object of that name, in the place of those with the same names. They keep their local places.
void MoveAndReplaceChildSceneObjects(const SceneObject& destParent, std::string_view destName, SceneObject* sourceRoot);
void MoveAndReplaceChildSceneObjects(const SceneObject& destParent, std::string_view destName, const SceneObject& sourceParent,
                                     std::string_view sourceName);
void PersistAcrossSceneLoadsRecursive(SceneObject& object);

// Switches and layers of a whole branch

void SetLayersRecursive(SceneObject& root, int layer);
void SetDefaultLayersRecursive(SceneObject& root, int layer); // of those on layer 0
void ReplaceLayersRecursive(SceneObject& root, int oldLayer, int newLayer);
void EnableRecursive(SceneObject& object, bool toggle); // the object's own flag only
void ActivateChildren(SceneObject& parent, bool toggle);

// Clips of the root and what is active below it

void SetAnimationTime(const SceneObject& root, float time);
inline void ResetAnimations(const SceneObject& root, bool /*recursive*/ = true) { SetAnimationTime(root, 0); }
void ManuallyUpdateAnimations(const SceneObject& root, float seconds);
void PlayAnimations(const SceneObject& root); // their default clips
Ref<engine::ClipState> FindAnimationStateInChildren(const SceneObject& root, std::string_view animationName);

// What is seen of a branch

Ref<engine::Renderer> FindFirstChildRenderer(const SceneObject& root); // itself first, inactive ones too
Ref<engine::Camera> FindCameraForLayer(int layer);                     // the first enabled one that sees it
void ToggleRendering(SceneObject& root, bool toggle);
void SwitchShader(SceneObject& root, const std::string& shaderName);                 // below the root, not on it
void SetMaterialAlpha(SceneObject& root, float alpha);                               // likewise
void StopAllParticles(SceneObject& root, bool recursive);                            // nothing when the root itself has none
RelayVisibilityMessages& AddRelayVisibilityComponent(SceneObject& root);             // to what is seen, unless there is one
engine::Bounds GetMeshBounds(const SceneObject& root, bool includeInactive = false); // in the world; empty at zero without meshes
engine::Rect RectTransformToViewportBounds(const engine::RectTransform& rect);       // 0 to 1 across and up the screen

// Bring materials to the graphics card before they are first seen: of a branch, or of all that is active.
void ForceMaterialsToLoad(const SceneObject& root);
void PrimeAllActiveMaterials();
inline void CheckForNewMaterials(bool /*reportToTTY*/) {} // none come by themselves

// Messages to what is below an object, not to itself
void SendMessageToChildren(const SceneObject& root, std::string_view message, const engine::Value& value, bool recursive);
void SendMessageToChildren(const SceneObject& root, std::string_view message, bool recursive);

}
