/*
 * Fills the plate's two labels, shows it and lets a task hide it again three seconds later. The
 * onClosed action runs while the plate is still up, so the caller goes on without waiting for
 * those seconds.
 */
#include "platform/ads/MockAd.h"
#include "engine/core/Describe.h"
#include "engine/ui/graphics/Label.h"

void MockAd::SetAdType(OrvaneAds::AdType type) { m_adType->SetText(engine::EnumText(type)); }
void MockAd::SetPlacementName(const std::string& placementName) { m_placementName->SetText(placementName); }

void MockAd::Show(OrvaneAds::AdType type, const std::string& placement, const engine::Action<>& onClosed)
{
    SetAdType(type);
    SetPlacementName(placement);
    Owner().SetActive(true);
    StartTask(m_hiding, HideSoon());
    onClosed();
}

engine::Task MockAd::HideSoon()
{
    co_await engine::Seconds(3);
    Hide();
}

void MockAd::Hide() { Owner().SetActive(false); }

const bool MockAd::g_described =
    engine::Describe<MockAd>("MockAd").Set<&MockAd::m_adType>("type").Set<&MockAd::m_placementName>("placement").On<&MockAd::Hide>("Hide");
