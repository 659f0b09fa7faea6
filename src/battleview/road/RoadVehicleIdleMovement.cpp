#include "battleview/road/RoadVehicleIdleMovement.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/maths/CurveUtils.h"

static constexpr float SHORTEST_RETURN = 0.01f;

void RoadVehicleIdleMovement::Awake() { m_originalPosition = GetTransform().LocalPosition(); }

void RoadVehicleIdleMovement::OnEnable()
{
    m_start = m_target = GetTransform().LocalPosition();
    m_t = m_speed = 1;
    m_direction = engine::World::Current().GetRandom().Range(0, 2) == 0 ? 1 : -1;
    m_isReturning = false;
}

void RoadVehicleIdleMovement::NextLeg()
{
    engine::Random& random = engine::World::Current().GetRandom();
    m_start = m_target;
    m_direction = -m_direction;
    m_t = 0;
    m_speed = random.Range(0.1f, 0.5f);
    m_target.x = random.Range(m_minX, m_maxX);
    m_target.z = m_direction > 0 ? random.Range(m_minZ, 0.f) : random.Range(0.f, m_maxZ);
}

void RoadVehicleIdleMovement::Update()
{
    if (m_isReturning && m_t >= 1) {
        GetTransform().SetLocalPosition(m_originalPosition);
        return SetEnabled(false);
    }
    m_t += m_speed * engine::World::Current().DeltaTime();
    if (!m_isReturning && m_t >= 1) NextLeg();
    GetTransform().SetLocalPosition(Lerp(m_start, m_target, CurveUtils::SineInOut(std::min(m_t, 1.f))));
}

void RoadVehicleIdleMovement::Stop(float centreTime)
{
    if (centreTime < 0) return SetEnabled(false);
    m_start = GetTransform().LocalPosition();
    m_target = m_originalPosition;
    m_t = 0;
    m_speed = 1 / std::max(centreTime, SHORTEST_RETURN);
    m_isReturning = true;
}

const bool RoadVehicleIdleMovement::g_described = engine::Describe<RoadVehicleIdleMovement>("RoadVehicleIdleMovement")
                                                      .Set<&RoadVehicleIdleMovement::m_minX>("min_x")
                                                      .Set<&RoadVehicleIdleMovement::m_maxX>("max_x")
                                                      .Set<&RoadVehicleIdleMovement::m_minZ>("min_z")
                                                      .Set<&RoadVehicleIdleMovement::m_maxZ>("max_z");
