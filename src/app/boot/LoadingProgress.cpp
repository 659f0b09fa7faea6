#include "app/boot/LoadingProgress.h"
#include "app/boot/LoadTimeTracker.h"
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/widgets/Slider.h"
#include "foundation/text/Localization.h"
#include <cmath>

void LoadingProgress::OnEnable()
{
    constexpr int BOOT = 24, LEVEL = 17; // what the trackers count from the loading screen's first frame on
    const auto manager = GameManager::Instance();
    const bool isBooting = !manager || manager->CurrentLevel() == GameManager::eLevel::NONE;
    m_steps = isBooting ? BOOT + LEVEL : LEVEL;
    m_stepsBefore = LoadTimeTracker::StepsSoFar();
    Show(0);
    constexpr int HINTS = 10;
    m_hint->SetKey(isBooting ? "TEXT_GoodEvening"
                             : "TEXT_MissionHintRR_" + std::to_string(engine::World::Current().GetRandom().Range(0, HINTS)));
    Update();
}

void LoadingProgress::Update()
{
    constexpr float SPEED = 4; // whole bars a second
    const float done = std::min(1.f, float(LoadTimeTracker::StepsSoFar() - m_stepsBefore) / float(m_steps));
    const float step = SPEED * engine::World::Current().GetClock().UnscaledDeltaTime();
    if (m_bar->Value() < done) Show(std::min(done, m_bar->Value() + step));
}

void LoadingProgress::OnTransitionOutStarted() { Show(1); }

void LoadingProgress::Show(float part)
{
    m_bar->SetValue(part);
    m_percent->SetText(std::to_string(std::lround(part * 100)) + " %");
}

const bool LoadingProgress::g_described = engine::Describe<LoadingProgress>("LoadingProgress")
                                              .Set<&LoadingProgress::m_bar>("bar")
                                              .Set<&LoadingProgress::m_percent>("percent")
                                              .Set<&LoadingProgress::m_hint>("hint")
                                              .On<&LoadingProgress::OnTransitionOutStarted>("OnTransitionOutStarted");
