#include "mission/hud/SpecialHint.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "mission/hud/Match3HUD.h"
#include "mission/hud/PlayerHeroWidget.h"
#include "ui/dd/UIDataDictionary.h"

using engine::Ref;
using ZT::PerPlayerPrefs;

static constexpr const char* KNOWN = "special_hint_known";

static bool IsReady(const Ref<PlayerHeroWidget>& portrait)
{
    return portrait && portrait->Hero() && portrait->BattleActor()->IsManaReady();
}

void SpecialHint::OnEnable()
{
    m_isKnown = PerPlayerPrefs::GetInt(KNOWN) != 0;
    m_chosen = nullptr;
    Owner().Child(0).SetActive(false);
    if (const Ref<Match3HUD> hud = GetAbove<Match3HUD>(); hud && !m_isKnown) m_portraits = hud->Owner().GetAllBelow<PlayerHeroWidget>(true);
}

void SpecialHint::OnSpecialFired()
{
    if (m_isKnown || M3Autoplay::Instance()->IsActive()) return;
    m_isKnown = true;
    PerPlayerPrefs::SetInt(KNOWN, 1);
    Owner().Child(0).SetActive(false);
}

void SpecialHint::LateUpdate()
{
    if (m_isKnown || !M3Game::Instance()) return;
    engine::SceneObject& seen = Owner().Child(0);
    if (!IsReady(m_chosen)) {
        const auto ready = std::ranges::find_if(m_portraits, IsReady);
        m_chosen = ready == m_portraits.end() ? nullptr : *ready;
        if (m_chosen) GetAbove<ZT::UIDataDictionary>()->SetVariable("ready_hero", m_chosen->BattleActor()->Data()->Name);
    }
    const bool isShown = m_chosen && M3Autoplay::CanMove() && !M3Autoplay::Instance()->IsActive();
    if (seen.IsActiveSelf() != isShown) seen.SetActive(isShown);
    if (!isShown) return;
    engine::Transform& hand = seen.Child(0).GetTransform();
    engine::Vector3 place = hand.Position();
    place.x = m_chosen->GetTransform().Position().x;
    hand.SetPosition(place);
}

const bool SpecialHint::g_described = engine::Describe<SpecialHint>("SpecialHint");
