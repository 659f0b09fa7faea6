// Draws its object along its own right towards a column of the board, as the stage's camera shows it.
#include "battleview/cameras/M3GameplayCamera.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/maths/MathUtils.h"

using engine::Vector3;

class BiasTowardViewportColumn : public engine::Component {
    void Awake() override { m_basePosition = GetTransform().LocalPosition(); }

    void Update() override
    {
        const auto camera = M3GameplayCamera::Active();
        if (!camera) {
            m_lerpScale = 0;
            return;
        }
        m_lerpScale = ZT::MathUtils::MoveTowards(m_lerpScale, 1, engine::World::Current().DeltaTime());
        const engine::Transform* parent = GetTransform().ParentTransform();
        const Vector3 origin = parent ? parent->TransformPoint(m_basePosition) : m_basePosition;
        GetTransform().SetPosition(Lerp(origin, OnColumn(origin, *camera), m_lerpAmount * m_lerpScale));
    }

    // Where a line from a point to its right crosses what lies behind the column's middle.
    Vector3 OnColumn(Vector3 origin, const M3GameplayCamera& camera) const
    {
        const float x = camera.BoardWidth() * ((float(m_column) + 0.5f) / BattleCamera::COLUMNS - 0.5f) * 2; // -1 to 1
        const engine::Matrix4 toWorld = camera.GetWorldtoViewportMatrix().Inverse();
        const Vector3 near = toWorld.Project({x, 0, 0});
        const Vector3 across = Cross(toWorld.Project({x, 1, 0}) - near, toWorld.Project({x, 0, 0.9f}) - near);
        const Vector3 right = GetTransform().Right();
        const float slope = Dot(across, right);
        return slope == 0 ? origin : origin + right * (Dot(across, near - origin) / slope);
    }

    int m_column = 0; // from 0 to 6
    float m_lerpAmount = 0.5f;
    float m_lerpScale = 0; // comes in over a second
    Vector3 m_basePosition;
    static const bool g_described;
};

const bool BiasTowardViewportColumn::g_described = engine::Describe<BiasTowardViewportColumn>("BiasTowardViewportColumn")
                                                       .Set<&BiasTowardViewportColumn::m_column>("column")
                                                       .Set<&BiasTowardViewportColumn::m_lerpAmount>("amount");
