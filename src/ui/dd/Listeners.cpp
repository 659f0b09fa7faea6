/*
 * Does the arithmetic that the ready listeners share and describes their common base types. A
 * number is either mapped in one go from a source range to another range, or moved over several
 * frames: the caller takes a speed once, then steps with it until the step returns false. Time
 * comes from the server clock, with a fallback while that is not synced. The template definitions
 * live here, so each value type in use has to be instantiated at the end.
 */
#include "ui/dd/Listeners.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Material.h"
#include "engine/picture/Sprite.h"
#include "engine/ui/canvas/RectPlace.h"
#include "foundation/maths/MathUtils.h"
#include "server/ServerTime.h"

namespace ZT {

// With source_to at 20 and the other defaults, 5 lies a quarter of the way and gives 0.25.
float RangeListener::Map(const engine::Value& value) const
{
    return engine::Lerp(m_from, m_to, MathUtils::InverseLerp(m_sourceFrom, m_sourceTo, value.ToFloat()));
}

// Take it once per move: worked out again from the shrinking distance, it would slow down all the
// way. From 0.2 to 0.8 in 0.5 seconds gives 1.2 a second.
double MovingNumber::Speed() const
{
    const auto seconds = double(m_target > m_current ? m_increaseTime : m_decreaseTime);
    return seconds > 0 ? std::abs(m_target - m_current) / seconds : 0;
}

bool MovingNumber::Step(double speed)
{
    const double way = speed * double(engine::World::Current().DeltaTime()), left = m_target - m_current;
    // The last part lands exactly on the target, so there is no overshoot and the comparison below
    // is exact. With 0.05 left and a way of 0.12 it arrives.
    m_current = speed <= 0 || std::abs(left) <= way ? m_target : m_current + (left > 0 ? way : -way);
    return m_current != m_target;
}

double ServerNow()
{
    const auto clock = ServerTime::Instance();
    return clock && clock->IsSynced() ? ServerTime::GetCurrentTimeInSeconds() : ServerTime::GetCurrentTimeInSecondsUnsafe();
}

template <class T>
const bool StateRow<T>::g_described = engine::Describe<StateRow>(std::string("ZT.StateRow.") + typeid(T).name())
                                          .template Set<&StateRow::m_state>("is")
                                          .template Set<&StateRow::m_value>("value");
template <class T>
const bool ByStateListener<T>::g_described = engine::Describe<ByStateListener>(std::string("ZT.ByStateListener.") + typeid(T).name())
                                                 .template Set<&ByStateListener::m_states>("state")
                                                 .template Set<&ByStateListener::m_default>("default");
const bool RangeListener::g_described = engine::Describe<RangeListener>("ZT.RangeListener")
                                            .Set<&RangeListener::m_from>("from")
                                            .Set<&RangeListener::m_to>("to")
                                            .Set<&RangeListener::m_sourceFrom>("source_from")
                                            .Set<&RangeListener::m_sourceTo>("source_to");

// Explicit instantiation also creates the static g_described members, whose initialisers do the
// describing; mere use of the templates would not, as nothing reads them.
#define BY_STATE(T)                                                                                                                        \
    template struct StateRow<T>;                                                                                                           \
    template class ByStateListener<T>;
BY_STATE(std::string)
BY_STATE(engine::Color)
BY_STATE(engine::Gradient)
BY_STATE(engine::Vector2)
BY_STATE(engine::Vector3)
BY_STATE(engine::RectPlace)
BY_STATE(std::shared_ptr<engine::Sprite>)
template struct StateRow<std::shared_ptr<engine::Material>>;
#undef BY_STATE

}
