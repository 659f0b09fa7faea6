#include "engine/motion/Animator.h"
#include "engine/core/Describe.h"

namespace engine {

static constexpr int MOST_WAYS_IN_A_FRAME = 16;

const std::string& Animator::StateName() const
{
    static const std::string g_none;
    return m_state < 0 ? g_none : m_controller->States()[size_t(m_state)].m_name;
}

void Animator::Prepare()
{
    if (!m_runs.empty() || !m_controller) return;
    for (const AnimatorController::Parameter& parameter : m_controller->Parameters()) m_values.push_back(parameter.m_value);
    for (const AnimatorController::State& state : m_controller->States())
        m_runs.push_back(state.m_clip ? std::make_unique<ClipRun>(state.m_clip) : nullptr);
}

void Animator::Set(std::string_view name, double value)
{
    Prepare();
    const int parameter = m_controller ? m_controller->FindParameter(name) : -1;
    if (parameter < 0 || std::exchange(m_values[size_t(parameter)], value) == value) return;
    if (m_state >= 0) StartMoving(*this, eMoving::Animators);
}

void Animator::ReplaceClip(std::string_view name, std::shared_ptr<const Clip> clip)
{
    Prepare();
    for (size_t i = 0; i < m_runs.size(); ++i) {
        const std::shared_ptr<const Clip>& original = m_controller->States()[i].m_clip;
        if (!original || original->Name() != name) continue;
        if (m_runs[i].get() == m_posed) m_posed->PutBack();
        *m_runs[i] = ClipRun(clip ? clip : original);
        if (int(i) != m_state) continue;
        m_runs[i]->FindTargets(Owner());
        m_runs[i]->JumpTo(PoseTime());
        m_isShown = false;
        StartMoving(*this, eMoving::Animators);
    }
}

void Animator::OnEnable()
{
    Prepare();
    if (m_controller) Enter(m_controller->Start());
}

void Animator::OnDisable()
{
    m_state = -1;
    for (size_t i = 0; i < m_values.size(); ++i) m_values[i] = m_controller->Parameters()[i].m_value;
}

void Animator::Enter(int state)
{
    const auto tell = [this](int which, void (AnimatorBehaviour::*call)(Animator&)) {
        if (which < 0) return;
        for (const auto& behaviour : m_controller->States()[size_t(which)].m_behaviours) (behaviour.get()->*call)(*this);
    };
    tell(m_state, &AnimatorBehaviour::OnExit);
    if (!IsRunning()) return;
    if (m_posed) m_posed->PutBack(); // the next clip may not move all that this one did
    m_state = state;
    m_posed = Run();
    m_time = 0;
    m_isShown = false;
    if (Run()) {
        Run()->FindTargets(Owner());
        Run()->JumpTo(PoseTime());
    }
    tell(m_state, &AnimatorBehaviour::OnEnter);
    StartMoving(*this, eMoving::Animators);
}

float Animator::PoseTime() const
{
    const int offset = m_controller->States()[size_t(m_state)].m_offset;
    return m_time + (offset < 0 ? 0 : float(m_values[size_t(offset)]) * m_runs[size_t(m_state)]->GetClip().Length());
}

bool Animator::IsAtEnd() const
{
    const auto& run = m_runs[size_t(m_state)];
    return !run || m_time >= run->GetClip().Length();
}

bool Animator::IsOpen(const AnimatorController::Way& way) const
{
    if (way.m_isAtEnd && !IsAtEnd()) return false;
    return std::ranges::all_of(way.m_conditions, [this](const AnimatorController::Condition& condition) {
        const double value = m_values[size_t(condition.m_parameter)];
        switch (condition.m_compare) {
        case '<': return value < condition.m_value;
        case '>': return value > condition.m_value;
        case '=': return value == condition.m_value;
        default: return value != condition.m_value;
        }
    });
}

const AnimatorController::Way* Animator::FindWay() const
{
    const auto hasTrigger = [this](const AnimatorController::Way& way) {
        return std::ranges::any_of(way.m_conditions, [this](const AnimatorController::Condition& condition) {
            return m_controller->Parameters()[size_t(condition.m_parameter)].m_type == AnimatorController::eParameter::Trigger;
        });
    };
    for (const AnimatorController::Way& way : m_controller->WaysFromAnyState()) // back into the same state only by a trigger
        if (IsOpen(way) && (way.m_state != m_state || hasTrigger(way))) return &way;
    for (const AnimatorController::Way& way : m_controller->States()[size_t(m_state)].m_ways)
        if (IsOpen(way)) return &way;
    return nullptr;
}

void Animator::FollowWays()
{
    for (int i = 0; i < MOST_WAYS_IN_A_FRAME && m_state >= 0; ++i) {
        const AnimatorController::Way* way = FindWay();
        if (!way) return;
        for (const AnimatorController::Condition& condition : way->m_conditions)
            if (m_controller->Parameters()[size_t(condition.m_parameter)].m_type == AnimatorController::eParameter::Trigger)
                m_values[size_t(condition.m_parameter)] = 0;
        Enter(way->m_state);
    }
}

// Ways come first: the end of a clip shows for a frame, with its last marks called, before it is left.
bool Animator::Step(float seconds)
{
    FollowWays();
    if (m_state < 0 || !Run() || m_isShown) return false;
    const int speed = m_controller->States()[size_t(m_state)].m_speed;
    m_time += seconds * (speed < 0 ? 1 : float(m_values[size_t(speed)]));
    Run()->Pose(PoseTime());
    m_isShown = IsAtEnd() && !Run()->GetClip().IsLooping();
    Run()->CallMarks(PoseTime(), Owner());
    return m_state >= 0;
}

const bool Animator::g_described =
    Describe<Animator>("Animator").Set<&Animator::m_controller>("controller").On<&Animator::SetTrigger>("SetTrigger");

}
