#pragma once
// Moves its object by an animator controller: game code sets parameters, and the states follow.
//
//     <Animator controller="Enemies/Brawler"/>
#include "engine/motion/AnimatorController.h"
#include "engine/motion/ClipRun.h"
#include "engine/motion/Moving.h"

namespace engine {

class Animator : public Component, private Moving {
public:
    const std::shared_ptr<const AnimatorController>& Controller() const { return m_controller; }
    const std::string& StateName() const; // empty while it is switched off
    bool HasParameter(std::string_view name) const { return m_controller && m_controller->FindParameter(name) >= 0; }
    // These last until the animator is switched off. Setting a parameter that it doesn't have does nothing.
    void SetBool(std::string_view name, bool value) { Set(name, value); }
    void SetFloat(std::string_view name, float value) { Set(name, value); }
    void SetInteger(std::string_view name, int value) { Set(name, value); }
    void SetTrigger(std::string_view name) { Set(name, true); } // until a way that asks for it is taken
    void ResetTrigger(std::string_view name) { Set(name, false); }
    // This one animator plays another clip wherever its controller names that one; none gives the original back.
    void ReplaceClip(std::string_view name, std::shared_ptr<const Clip> clip);

private:
    void OnEnable() override;
    void OnDisable() override;
    bool Step(float seconds) override;
    void Set(std::string_view name, double value);
    void Prepare();
    void Enter(int state);
    void FollowWays();
    const AnimatorController::Way* FindWay() const;
    bool IsOpen(const AnimatorController::Way& way) const;
    bool IsAtEnd() const;
    float PoseTime() const;
    ClipRun* Run() { return m_runs[size_t(m_state)].get(); }
    std::shared_ptr<const AnimatorController> m_controller;
    std::vector<double> m_values;
    std::vector<std::unique_ptr<ClipRun>> m_runs; // one for each state
    ClipRun* m_posed = nullptr;                   // of the last state that was entered, also while it is switched off
    int m_state = -1;
    float m_time = 0;
    bool m_isShown = false; // its end was posed
    static const bool g_described;
};

}
