// Covers the road while the battle's board is on the screen.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/MeshRenderer.h"
#include "foundation/maths/MathUtils.h"
#include "ui/screens/FEScreenManager.h"

class RoadTextureBlocker : public engine::Component {
    engine::Ref<engine::MeshRenderer> m_renderer;
    std::shared_ptr<engine::Material> m_material; // its own

    void Awake() override
    {
        m_renderer = Get<engine::MeshRenderer>();
        m_material = m_renderer->GetMaterial();
    }
    void Update() override
    {
        const auto screens = ZT::FEScreenManager::Instance();
        const float target = screens && screens->IsScreenOnStack("Match3GridScreen", true) ? 1 : 0;
        const engine::Color color = m_material->MainColor();
        if (color.a != target)
            m_material->SetMainColor(color.WithAlpha(ZT::MathUtils::MoveTowards(color.a, target, engine::World::Current().DeltaTime())));
    }
    static const bool g_described;
};
const bool RoadTextureBlocker::g_described = engine::Describe<RoadTextureBlocker>("RoadTextureBlocker");
