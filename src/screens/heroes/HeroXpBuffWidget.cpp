#include "screens/heroes/HeroXpBuffWidget.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "player/roster/RosterHero.h"
#include "ui/dd/UIDataDictionary.h"

void HeroXpBuffWidget::Awake() { m_dd = Get<ZT::UIDataDictionary>(); }

void HeroXpBuffWidget::OnInitItem(const engine::Value& data)
{
    if (!data.IsObject()) return Debug::LogError(Name() + " received data that is not a Dictionary<string, object>", this);
    m_hero = PlayerData::GetRoster()->GetHero(data["id"].ToText());
    if (!m_hero) return;
    m_endXp = data["xp"].ToInt32();
    m_startXp = m_endXp - data["xp_delta"].ToInt32();
    m_dd->SetVariable("id", m_hero->m_defId);
    m_dd->SetVariable("color", m_hero->GetElement());
    m_dd->SetVariable("xp_delta", m_endXp - m_startXp);
    UpdateUI(m_startXp);
}

void HeroXpBuffWidget::UpdateUI(int xp)
{
    const bool isMax = m_hero->GetIsMaxLevelAtXp(xp);
    const int level = m_hero->GetLevelAtXp(xp), needed = m_hero->GetXpForLevel(level, m_hero->m_ascension);
    const int gained = isMax ? needed : m_hero->GetXpSinceLevelUpAtXp(xp);
    m_dd->SetVariable("level", isMax ? "MAX" : std::to_string(level + 1));
    m_dd->SetVariable("xp", gained);
    m_dd->SetVariable("xp_max", needed);
    m_dd->SetVariable("xp_progress", isMax || needed <= 0 ? 1 : std::clamp(float(gained) / float(needed), 0.f, 1.f));
}

engine::Task HeroXpBuffWidget::FeedXp(float duration)
{
    for (float t = 0; t < duration;) {
        t += engine::World::Current().DeltaTime();
        UpdateUI(int(std::nearbyint(engine::Lerp(float(m_startXp), float(m_endXp), std::min(t / duration, 1.f)))));
        co_await engine::NextFrame();
    }
}

const bool HeroXpBuffWidget::g_described =
    engine::Describe<HeroXpBuffWidget>("HeroXpBuffWidget").On<&HeroXpBuffWidget::StartXpTween>("StartXpTween");
