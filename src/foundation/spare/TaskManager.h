#pragma once
// The way back to the main thread, and work that is due later.
#include "engine/core/Component.h"
#include <functional>

class TaskManager : public engine::Component {
public:
    // Made when it is first asked for, on the main thread; none once it has been destroyed.
    static engine::Ref<TaskManager> Instance();
    static bool IsMainThread(); // no thread is, before the first manager

    // At once on the main thread, before the call returns; from others in the next frame, actions before tasks. Without a manager, never.
    static void RunOnMainThread(std::function<void()> method);
    static void RunOnMainThread(engine::Task task);
    void RunDelayed(std::function<void()> method, float delay); // seconds of game time

    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    engine::Task Delayed(std::function<void()> method, float delay);
    std::vector<engine::Task> m_pendingCoroutines;
    static const bool g_described;
};
