#include "mission/hud/SpecialHint.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "mission/hud/Match3HUD.h"
#include "mission/hud/PlayerHeroWidget.h"
#include "player/Lessons.h"
#include "ui/dd/UIDataDictionary.h"

using engine::Ref;
using ZT::PerPlayerPrefs;

static constexpr std::array KNOWN{"special_hint_known", "bomb_hint_known", "gem_hint_known"};
static constexpr std::array WORDS{"TEXT_HeroIsReady", "TEXT_BombIsReady", "TEXT_GemIsReady"};

static bool IsReady(const Ref<PlayerHeroWidget>& portrait)
{
    return portrait && portrait->Hero() && portrait->BattleActor()->IsManaReady();
}

void SpecialHint::OnEnable()
{
    for (size_t thing = 0; thing < THINGS; ++thing) m_isKnown[thing] = PerPlayerPrefs::GetInt(KNOWN[thing]) != 0;
    m_hero = nullptr;
    m_tile = nullptr;
    Owner().Child(0).SetActive(false);
    if (const Ref<Match3HUD> hud = GetAbove<Match3HUD>(); hud && !m_isKnown[HERO])
        m_portraits = hud->Owner().GetAllBelow<PlayerHeroWidget>(true);
}

void SpecialHint::Learn(eThing thing)
{
    if (m_isKnown[thing] || M3Autoplay::Instance()->IsActive()) return;
    m_isKnown[thing] = true;
    PerPlayerPrefs::SetInt(KNOWN[thing], 1);
    Owner().Child(0).SetActive(false);
}

void SpecialHint::OnSpecialFired() { Learn(HERO); }

void SpecialHint::Say(eThing thing, std::string_view name)
{
    GetAbove<ZT::UIDataDictionary>()->SetVariable("special_hint", ZT::Localization::Format(WORDS[thing], name));
}

engine::SceneObject* SpecialHint::FindNext()
{
    if (!m_isKnown[HERO] && !IsReady(m_hero)) {
        const auto ready = std::ranges::find_if(m_portraits, IsReady);
        m_hero = ready == m_portraits.end() ? nullptr : *ready;
        if (m_hero) Say(HERO, m_hero->BattleActor()->Data()->Name);
    }
    if (!m_isKnown[HERO] && m_hero) return &m_hero->Owner();
    if (!m_tile) {
        const auto tile = Match3Controller::Instance()->FindSpecialTile();
        if (!tile) return nullptr;
        m_inTile = tile->m_cell.m_special == Cell::eSpecial::Gem ? GEM : BOMB;
        if (m_isKnown[m_inTile]) return nullptr;
        m_tile = tile;
        Say(m_inTile);
    }
    return &m_tile->Owner();
}

void SpecialHint::LateUpdate()
{
    if (std::ranges::all_of(m_isKnown, std::identity()) || !M3Game::Instance()) return;
    if (m_tile && m_tile->m_cell.m_special == Cell::eSpecial::None) {
        Learn(m_inTile);
        m_tile = nullptr;
    }
    engine::SceneObject& seen = Owner().Child(0);
    const bool isFree = M3Autoplay::CanMove() && !M3Autoplay::Instance()->IsActive() && !Lessons::Current().IsLessonRunning();
    const engine::SceneObject* next = isFree ? FindNext() : nullptr;
    if (seen.IsActiveSelf() != bool(next)) seen.SetActive(bool(next));
    if (next) seen.Child(0).GetTransform().SetPosition(engine::RectTransform::Of(*next).WorldCentre());
}

const bool SpecialHint::g_described = engine::Describe<SpecialHint>("SpecialHint");
