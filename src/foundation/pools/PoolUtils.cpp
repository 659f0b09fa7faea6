/*
 * Makes inactive copies of a scene object ahead of their use. CreatePool finds a template by name
 * and has CreateSleepingCopy make one copy for each place. Input it can't use is logged and gives
 * an empty pool, so callers should check the size before they take from it.
 */
#include "foundation/pools/PoolUtils.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"

namespace PoolUtils {

engine::SceneObject& CreateSleepingCopy(const engine::SceneObject& original, engine::SceneObject* parent)
{
    engine::World& world = engine::World::Current();
    engine::SceneObject& bed = world.Create("bed", nullptr, false); // nothing wakes below it
    engine::SceneObject& copy = world.Instantiate(original, &bed);
    // Switched off while still below the inactive bed. If it moved first, an active parent would
    // wake it.
    copy.SetActive(false);
    copy.SetParent(parent, false);
    // The bed can go only now that the copy has moved out.
    world.DestroyNow(bed);
    return copy;
}

std::vector<engine::Ref<engine::SceneObject>> CreatePool(std::string_view templateName, int poolSize, engine::SceneObject* parent)
{
    engine::World& world = engine::World::Current();
    std::vector<engine::Ref<engine::SceneObject>> pool;
    if (templateName.empty()) {
        Debug::LogError("PoolUtils::CreatePool - Null template name supplied.");
    } else if (poolSize <= 0) {
        Debug::LogError("PoolUtils::CreatePool - Zero pool size supplied.");
    } else if (const engine::SceneObject* original = world.FindTemplate(templateName); !original) {
        Debug::LogErrorCat("PoolUtils::CreatePool - Could not load template ", templateName);
    } else {
        for (int i = 0; i < poolSize; ++i) {
            engine::SceneObject& copy = CreateSleepingCopy(*original, parent);
            // Copies start from the default position and rotation, whatever the template had.
            copy.GetTransform().SetPosition({});
            copy.GetTransform().SetRotation({});
            pool.emplace_back(&copy);
        }
    }
    return pool;
}

}
