#pragma once
// Pools by name. Content lists those that exist from the start:
//
//     <ZT.SceneObjectPoolController> <pool id="sparks" template="templates/Effects/Spark" size="16"/> </ZT.SceneObjectPoolController>
#include "foundation/spare/SceneObjectPool.h"
#include <string>
#include <string_view>
#include <unordered_map>

namespace ZT {

class SceneObjectPoolController : public engine::Component {
public:
    using SceneObject = engine::SceneObject;
    struct CreatePool {
        std::string m_id;
        engine::Ref<SceneObject> m_template;
        int m_size = 1;
        bool m_dynamicSize = false;
        static const bool g_described;
    };

    static engine::Ref<SceneObjectPoolController> Instance(); // the last that woke
    std::shared_ptr<SceneObjectPool> EnsurePool(const std::string& id, SceneObject* original, int size, bool dynamicSize);
    std::shared_ptr<SceneObjectPool> EnsurePool(const std::string& id, std::string_view templatePath, int size, bool dynamicSize);
    bool ContainsPool(const std::string& id) const { return m_idToPool.contains(id); }
    void DestroyPool(const std::string& id);
    engine::Ref<SceneObject> Instantiate(const std::string& id, engine::Vector3 position, engine::Quaternion rotation) const;
    engine::Ref<SceneObject> Instantiate(const std::string& id) const;
    void Destroy(SceneObject& object); // gives it back; one that came from no pool ends

private:
    void Awake() override;
    void OnDestroy() override;
    SceneObjectPool* Find(const std::string& id) const;
    std::vector<CreatePool> m_poolsToCreate;
    std::unordered_map<std::string, std::shared_ptr<SceneObjectPool>> m_idToPool;
    static const bool g_described;
};

}
