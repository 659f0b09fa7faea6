#pragma once
// Work that takes time, written as a coroutine: a member function that returns a Task and that a component runs.
//
//     Task HitCounter::Flash()
//     {
//         m_visible = true;
//         co_await Seconds(0.2);
//         m_visible = false;
//     }
//     StartTask(m_flash, Flash()); // the first part runs inside this call
//
// It can also wait for an inner task, which is a part of it and whose errors arrive in it (co_await Fade()), and for the handle of one that
// was started on its own (co_await m_flash), where neither ends the other.
//
// A task ends when the object that runs it is deactivated or ends, and when the component whose code it is ends; disabling a component ends
// none. A task that is stopped while it runs, by itself for instance, goes on to its next wait, which never returns.
#include "engine/core/Blocks.h"
#include "engine/core/Object.h"
#include <coroutine>
#include <exception>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

struct TaskRun;
class Component;

// What is kept of a started task: true while it runs. It is set before the task's first part runs and turns false when the task ends or is
// stopped.
class TaskHandle {
public:
    explicit operator bool() const { return Lives::Find(m_id); }
    TaskRun* Run() const { return static_cast<TaskRun*>(Lives::Find(m_id)); }
    LifeId m_id;
};

class [[nodiscard]] Task {
public:
    struct promise_type;
    using Frame = std::coroutine_handle<promise_type>;
    struct promise_type : InBlocks {
        template <class Owner, class... A> explicit promise_type(const Owner& owner, const A&...) : m_code(owner.Id()) {}
        const LifeId m_code; // the component whose code it runs
        TaskRun* m_run = nullptr;
        Frame m_parent; // waits for this one
        std::exception_ptr m_error;
        Task get_return_object() { return Task(Frame::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { m_error = std::current_exception(); }
    };

    explicit Task(Frame frame) : m_frame(frame) {}
    Task(Task&& other) noexcept : m_frame(std::exchange(other.m_frame, {})) {}
    ~Task()
    {
        if (m_frame) m_frame.destroy();
    }
    Frame Release() { return std::exchange(m_frame, {}); }

    struct Nested {
        Frame m_child;
        bool await_ready() { return false; }
        void await_suspend(Frame parent);
        void await_resume()
        {
            if (m_child.promise().m_error) std::rethrow_exception(m_child.promise().m_error);
        }
    };
    Nested operator co_await() && { return {m_frame}; } // a part of the waiting task: ends with it, its errors arrive there
private:
    Frame m_frame;
};

// One started task.
struct TaskRun : InBlocks {
    Task::Frame m_root, m_leaf;
    Component* m_owner = nullptr;
    TaskRun *m_previous = nullptr, *m_next = nullptr; // of the same owner
    LifeId m_id;
    bool m_onStack = false, m_stopped = false;
    bool (*m_test)(void*) = nullptr; // of Until; lies in the coroutine
    void* m_testData = nullptr;
    std::vector<LifeId, FromBlocks<LifeId>> m_waiters;
};

enum class eWait : uint8_t { Frames, EndOfFrame, FixedStep, Seconds, RealSeconds };

struct Wait {
    eWait m_kind;
    double m_amount = 1;
    bool await_ready() const { return m_amount <= 0; }
    void await_suspend(Task::Frame frame) const;
    void await_resume() const {}
};
inline Wait NextFrame() { return {eWait::Frames}; }
inline Wait Frames(int count) { return {eWait::Frames, double(count)}; } // 0 is no wait
inline Wait EndOfFrame() { return {eWait::EndOfFrame}; }                 // after drawing
inline Wait FixedStep() { return {eWait::FixedStep}; }                   // after the fixed updates of the next one
inline Wait Seconds(double seconds) { return seconds > 0 ? Wait{eWait::Seconds, seconds} : NextFrame(); } // of game time; 0 is one frame
inline Wait RealSeconds(double seconds) { return {eWait::RealSeconds, seconds}; }                         // 0 is no wait

void WaitUntil(Task::Frame frame, bool (*test)(void*), void* data);
template <class F> struct UntilWait {
    F m_condition;
    std::exception_ptr m_error{}; // arrives in the waiting task
    bool await_ready() { return m_condition(); }
    void await_suspend(Task::Frame frame) { WaitUntil(frame, &UntilWait::Test, this); }
    void await_resume()
    {
        if (m_error) std::rethrow_exception(m_error);
    }
    static bool Test(void* self)
    try {
        return static_cast<UntilWait*>(self)->m_condition();
    } catch (...) {
        static_cast<UntilWait*>(self)->m_error = std::current_exception();
        return true;
    }
};
// Asks at once, and then in each frame.
template <class F> UntilWait<F> Until(F condition) { return UntilWait<F>{std::move(condition)}; }

struct JoinWait { // a task started on its own: waiting for it does not own it
    TaskHandle m_task;
    bool await_ready() const { return !m_task; }
    void await_suspend(Task::Frame frame) const { m_task.Run()->m_waiters.push_back(WaiterId(frame)); }
    void await_resume() const {}
    static LifeId WaiterId(Task::Frame frame) { return frame.promise().m_run->m_id; }
};
inline JoinWait operator co_await(TaskHandle task) { return {task}; }

// The world's tasks. Sleeping ones lie in a heap by due time and cost nothing until then.
class Tasks {
public:
    void Start(TaskHandle& handle, Component* owner, TaskRun*& ownersFirst, Task task);
    void Stop(TaskRun& run);
    void StopCodeOf(LifeId component);                          // tasks that other components run with its code
    void BeginFrame(uint64_t frame, double now, double realNow) // before anything can start a task in it
    {
        m_frame = frame;
        m_now = now;
        m_realNow = realNow;
    }
    void Step(); // the frame's task phase
    void StepEndOfFrame() { ResumeAll(m_endOfFrame); }
    void StepFixed() { ResumeAll(m_fixed); }
    void Sleep(const Wait& wait, TaskRun& run);
    void Poll(TaskRun& run) { m_waiting.push_back({run.m_id, m_frame + 1}); }
    size_t Count() const { return m_count; }

private:
    struct FrameWait {
        LifeId m_id;
        uint64_t m_frame;
    };
    struct Sleeper {
        double m_due;
        uint64_t m_order;
        LifeId m_id;
        bool operator<(const Sleeper& other) const { return m_due != other.m_due ? m_due > other.m_due : m_order > other.m_order; }
    };
    void Resume(TaskRun& run);
    bool IsMet(TaskRun& run);
    void ResumeAll(std::vector<LifeId>& list);
    void Wake(std::vector<Sleeper>& heap, double now);
    void Retire(TaskRun& run);
    void Free(TaskRun& run);
    std::vector<FrameWait> m_waiting, m_batch;
    std::vector<Sleeper> m_sleepers, m_realSleepers;
    std::vector<LifeId> m_endOfFrame, m_fixed, m_ready, m_lent;
    uint64_t m_frame = 0, m_order = 0;
    double m_now = 0, m_realNow = 0;
    size_t m_count = 0;
};

}

// The rules for tasks, kept by the compiler.
template <class Owner, class... A> struct std::coroutine_traits<engine::Task, Owner, A...> {
    static_assert(std::derived_from<std::remove_cvref_t<Owner>, engine::Object>,
                  "a task is a member function of a component, no lambda and no free function");
    static_assert(((!std::is_reference_v<A> && !std::same_as<A, std::string_view>) && ...),
                  "a task takes its arguments by value: they outlive the call");
    using promise_type = engine::Task::promise_type;
};
template <> struct std::coroutine_traits<engine::Task>; // no free function without arguments
