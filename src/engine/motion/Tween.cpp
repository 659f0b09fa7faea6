/*
 * Moves numeric fields of components from their present value to another. Start records both ends
 * in a run that the world's list owns, while the returned Tween refers to it weakly, so dropping
 * the Tween doesn't stop the movement. At the beginning of each frame every run writes its
 * numbers, and leaves the list when it is over, stopped or without its target.
 */
#include "engine/motion/Tween.h"
#include "engine/core/Type.h"
#include "engine/core/World.h"
#include <array>
#include <stdexcept>

namespace engine {

struct Tween::Run {
    Ref<Component> m_target;
    const Field* m_field;
    std::array<float, 4> m_from{}, m_to{};
    double m_start, m_seconds;
    Easing m_easing;
    int m_loops;
    bool m_isStopped = false;

    // Times are compared as waiting tasks compare theirs.
    bool Step(double now)
    {
        Component* target = m_target;
        if (!target || m_isStopped) return false;
        const bool isOver = m_loops != ENDLESS && now >= m_start + m_seconds * m_loops;
        // The whole part of gone is the loop, the rest the progress within it: started at 10 with
        // 0.5 seconds a loop, 11.25 gives 2.5, so the third loop is half done. Zero seconds skip
        // the division.
        const double gone = m_seconds > 0 ? (now - m_start) / m_seconds : 0, loop = isOver ? m_loops - 1 : std::floor(gone);
        const bool isBack = std::fmod(loop, 2) == 1;
        const float share = isOver ? 1 : m_easing(float(gone - loop));
        std::array<float, 4> numbers;
        // The way back mirrors the eased share: OutQuad at half time gives 0.75, which places a
        // returning tween at 0.25 of the way.
        for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = Lerp(m_from[i], m_to[i], isBack ? 1 - share : share);
        // The end is copied, not interpolated, so no rounding remains. Two loops end on loop 1, a
        // way back, and so at m_from.
        if (isOver) numbers = isBack ? m_from : m_to;
        m_field->SetNumbers(target, numbers.data());
        return !isOver;
    }
};

// They move before the frame's updates and tasks, so that nobody who waited for one sees it unfinished.
class Tweens {
public:
    Tweens()
    {
        World::Current().AddToFrame(ePhase::Begin, [this] { Step(World::Current().Time()); });
    }
    void Add(std::shared_ptr<Tween::Run> run) { m_runs.push_back(std::move(run)); }

private:
    void Step(double now)
    {
        std::erase_if(m_runs, [now](const std::shared_ptr<Tween::Run>& run) { return !run->Step(now); });
    }
    std::vector<std::shared_ptr<Tween::Run>> m_runs;
};
static const WorldLocal<Tweens> g_tweens;

Tween Tween::Start(Component& target, const Field& field, const float* to, float seconds, Easing easing, int loops)
{
    auto run = std::allocate_shared<Run>(FromBlocks<Run>(),
                                         Run{&target, &field, {}, {}, World::Current().Time(), seconds, std::move(easing), loops});
    // The starting value is read once, here; what others write to the field later is overwritten
    // by the next step.
    field.GetNumbers(&target, run->m_from.data());
    // Only as many floats as the field has are read from the pointer, at most the four that fit,
    // and within this call.
    std::copy_n(to, field.m_numbers, run->m_to.begin());
    Tween tween;
    tween.m_run = run;
    g_tweens->Add(std::move(run));
    return tween;
}

Tween Tween::Move(Transform& target, Vector3 localPosition, float seconds, Easing easing, int loops)
{
    return Start(target, *Type::Of<Transform>().FindField("position"), &localPosition.x, seconds, std::move(easing), loops);
}

Tween Tween::Scale(Transform& target, Vector3 localScale, float seconds, Easing easing, int loops)
{
    return Start(target, *Type::Of<Transform>().FindField("scale"), &localScale.x, seconds, std::move(easing), loops);
}

Tween Tween::Colour(Component& target, Color color, float seconds, Easing easing, int loops)
{
    const Field* field = target.GetType().FindField("color");
    if (!field || !field->m_numbers) throw std::logic_error(target.GetType().Name() + " has no color");
    return Start(target, *field, &color.r, seconds, std::move(easing), loops);
}

bool Tween::IsRunning() const
{
    const std::shared_ptr<Run> run = m_run.lock();
    return run && !run->m_isStopped && run->m_target;
}

void Tween::Stop()
{
    // Only a mark: the next step drops the run without writing to the field again.
    if (const std::shared_ptr<Run> run = m_run.lock()) run->m_isStopped = true;
}

}
