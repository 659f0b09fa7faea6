#include "engine/core/Scratch.h"
#include "engine/core/World.h"
#include <algorithm>

namespace engine {

void Task::Nested::await_suspend(Frame parent)
{
    TaskRun* run = parent.promise().m_run;
    m_child.promise().m_run = run;
    m_child.promise().m_parent = parent;
    run->m_leaf = m_child; // Resume goes on with it at once
}

void Wait::await_suspend(Task::Frame frame) const { World::Current().GetTasks().Sleep(*this, *frame.promise().m_run); }

void WaitUntil(Task::Frame frame, bool (*test)(void*), void* data)
{
    TaskRun& run = *frame.promise().m_run;
    run.m_test = test;
    run.m_testData = data;
    World::Current().GetTasks().Poll(run);
}

void Tasks::Start(TaskHandle& handle, Component* owner, TaskRun*& ownersFirst, Task task)
{
    auto* run = new TaskRun;
    run->m_root = run->m_leaf = task.Release();
    run->m_root.promise().m_run = run;
    run->m_owner = owner;
    run->m_next = ownersFirst;
    if (ownersFirst) ownersFirst->m_previous = run;
    ownersFirst = run;
    handle.m_id = run->m_id = Lives::Take(run);
    ++m_count;
    if (owner->Id() != run->m_root.promise().m_code) m_lent.push_back(run->m_id);
    Resume(*run);
}

void Tasks::Resume(TaskRun& run)
{
    run.m_onStack = true;
    run.m_test = nullptr;
    while (Lives::Find(run.m_leaf.promise().m_code)) { // else the component whose code this is has ended
        const Task::Frame leaf = run.m_leaf;
        leaf.resume();
        if (run.m_leaf != leaf) continue; // a nested task: its first part runs now
        if (!leaf.done()) {
            run.m_onStack = false;
            if (run.m_stopped) Free(run);
            return;
        }
        if (!leaf.promise().m_parent) break;
        run.m_leaf = leaf.promise().m_parent;
    }
    run.m_onStack = false;
    if (const std::exception_ptr error = run.m_root.promise().m_error) World::Current().Report(*run.m_owner, error);
    if (!run.m_stopped) Retire(run);
    Free(run);
}

void Tasks::Stop(TaskRun& run)
{
    Retire(run);
    if (run.m_onStack)
        run.m_stopped = true; // runs on to its next wait, which never returns
    else
        Free(run);
}

// A condition may do anything, even stop the task that waits for it.
bool Tasks::IsMet(TaskRun& run)
{
    if (!run.m_test) return true;
    if (!Lives::Find(run.m_leaf.promise().m_code)) return true; // Resume ends it
    run.m_onStack = true;
    const bool isMet = run.m_test(run.m_testData);
    run.m_onStack = false;
    return isMet || run.m_stopped;
}

void Tasks::StopCodeOf(LifeId component)
{
    for (size_t i = 0; i < m_lent.size();) {
        auto* run = static_cast<TaskRun*>(Lives::Find(m_lent[i]));
        if (run && run->m_root.promise().m_code != component) {
            ++i;
            continue;
        }
        m_lent[i] = m_lent.back();
        m_lent.pop_back();
        if (run) Stop(*run);
    }
}

void Tasks::Retire(TaskRun& run) // the handle is false from here on; those who wait go on
{
    Lives::End(run.m_id);
    --m_count;
    if (run.m_next) run.m_next->m_previous = run.m_previous;
    if (run.m_previous)
        run.m_previous->m_next = run.m_next;
    else if (run.m_owner)
        run.m_owner->m_firstTask = run.m_next;
    run.m_previous = run.m_next = nullptr;
    m_ready.insert(m_ready.end(), run.m_waiters.begin(), run.m_waiters.end());
    run.m_waiters.clear();
}

void Tasks::Free(TaskRun& run)
{
    run.m_root.destroy(); // with every nested one; destructors may call back in
    delete &run;
}

void Tasks::Sleep(const Wait& wait, TaskRun& run)
{
    auto push = [&](std::vector<Sleeper>& heap, double due) {
        heap.push_back({due, ++m_order, run.m_id});
        std::push_heap(heap.begin(), heap.end());
    };
    switch (wait.m_kind) {
    case eWait::Frames: m_waiting.push_back({run.m_id, m_frame + uint64_t(wait.m_amount)}); break;
    case eWait::EndOfFrame: m_endOfFrame.push_back(run.m_id); break;
    case eWait::FixedStep: m_fixed.push_back(run.m_id); break;
    case eWait::Seconds: push(m_sleepers, m_now + wait.m_amount); break;
    case eWait::RealSeconds: push(m_realSleepers, m_realNow + wait.m_amount); break;
    }
}

void Tasks::ResumeAll(std::vector<LifeId>& list)
{
    const Scratch<LifeId> due(list);
    list.clear();
    for (LifeId id : due)
        if (auto* run = static_cast<TaskRun*>(Lives::Find(id))) Resume(*run);
}

void Tasks::Wake(std::vector<Sleeper>& heap, double now)
{
    const uint64_t last = m_order; // a wait too short for the clock ends in the next frame, not in this one again
    while (!heap.empty() && heap.front().m_due <= now && heap.front().m_order <= last) {
        const LifeId id = heap.front().m_id;
        std::pop_heap(heap.begin(), heap.end());
        heap.pop_back();
        if (auto* run = static_cast<TaskRun*>(Lives::Find(id))) Resume(*run);
    }
    if (heap.size() > 64 && heap.size() > 2 * m_count) { // entries of stopped tasks
        std::erase_if(heap, [](const Sleeper& sleeper) { return !Lives::Find(sleeper.m_id); });
        std::make_heap(heap.begin(), heap.end());
    }
}

void Tasks::Step()
{
    Wake(m_sleepers, m_now);
    Wake(m_realSleepers, m_realNow);
    m_batch.swap(m_waiting);
    for (const FrameWait& wait : m_batch) {
        auto* run = static_cast<TaskRun*>(Lives::Find(wait.m_id));
        if (!run) continue;
        if (wait.m_frame > m_frame || !IsMet(*run))
            m_waiting.push_back(wait);
        else if (run->m_stopped)
            Free(*run);
        else
            Resume(*run);
    }
    m_batch.clear();
    while (!m_ready.empty()) ResumeAll(m_ready);
}

}
