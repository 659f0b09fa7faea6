/*
 * Fills a list with sleeping copies of a named template. The checks run in order, and the first
 * that fails logs its reason and leaves the list empty.
 */
#include "foundation/spare/PoolUtils.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"

namespace PoolUtils {

std::vector<engine::Ref<engine::SceneObject>> CreatePool(std::string_view templateName, int poolSize, engine::SceneObject* parent)
{
    engine::World& world = engine::World::Current();
    std::vector<engine::Ref<engine::SceneObject>> pool;
    if (templateName.empty()) {
        Debug::LogError("PoolUtils::CreatePool - Null template name supplied.");
    } else if (poolSize <= 0) {
        // Negative sizes end here, too.
        Debug::LogError("PoolUtils::CreatePool - Zero pool size supplied.");
    } else if (const engine::SceneObject* original = world.FindTemplate(templateName); !original) {
        Debug::LogErrorCat("PoolUtils::CreatePool - Could not load template ", templateName);
    } else {
        for (int i = 0; i < poolSize; ++i) {
            engine::SceneObject& copy = world.InstantiateAsleep(*original, parent);
            // This is the position in the world, not the local one, so the copies start at the
            // origin wherever the parent stands.
            copy.GetTransform().SetPosition({});
            copy.GetTransform().SetRotation({});
            pool.emplace_back(&copy);
        }
    }
    return pool;
}

}
