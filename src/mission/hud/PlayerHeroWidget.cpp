#include "mission/hud/PlayerHeroWidget.h"
#include "battle/actors/Actor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/input/Input.h"
#include "engine/ui/canvas/RectTransform.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "mission/hud/PlayerHeroDescriptionWidget.h"
#include "player/roster/RosterHero.h"
#include "ui/dd/Variables.h"
#include "ui/pointer/TutorialMaskTarget.h"

using engine::RectTransform;
using engine::Value;
using engine::Vector3;
using engine::World;

static constexpr double HOLD_TIME = 0.75; // seconds until a press tells about the hero
static constexpr int DAMAGE_INDICATORS = 6;

void PlayerHeroWidget::Awake()
{
    m_dd = Get<ZT::Variables>();
    m_fsm = Get<engine::Graph>();
    m_tutorialTarget = GetBelow<TutorialMaskTarget>(true);
    if (!m_damageHp) return;
    m_damageHp->Owner().SetActive(false);
    m_baseDamagePosition = m_damageHp->GetTransform().LocalPosition();
    m_damageYOffset = RectTransform::Of(*m_damageHp).Size().y;
    m_damageIndicators = {m_damageHp};
    while (m_damageIndicators.size() < DAMAGE_INDICATORS)
        m_damageIndicators.push_back(
            World::Current().InstantiateAsleep(m_damageHp->Owner(), m_damageHp->Owner().Parent()).Get<ZT::Variables>());
}

void PlayerHeroWidget::OnEnable()
{
    for (const Dictionary& number : m_damageIndicators) number->Owner().SetActive(false);
}

void PlayerHeroWidget::Init(PlayerHeroActor& spawnedActor)
{
    ::BattleActor& actor = *spawnedActor.GetBattleActor();
    const bool isNew = m_hero.Get() != &spawnedActor;
    m_hero = &spawnedActor;
    if (m_tutorialTarget) m_tutorialTarget->m_name = spawnedActor.GetActor()->ActorId();
    ShowHealth();
    m_dd->SetVariable("mana", actor.Mana());
    m_dd->SetVariable("is_dead", actor.Health().IsDead());
    m_dd->SetVariable("character_type", spawnedActor.ActiveCharacterType());
    m_dd->SetVariable("id", actor.Data()->GetDefId());
    m_dd->SetVariable("hurt_id", actor.Data()->GetDefId() + "_hurt");
    if (const auto* data = dynamic_cast<const BattleHeroData*>(actor.Data().get()))
        m_dd->SetVariable("special_image", data->HeroDef->m_specialImage);
    OnBuffsChanged();
    if (!isNew) return;
    actor.Buffs().m_onBuffsChanged.Add(this, &PlayerHeroWidget::OnBuffsChanged);
    actor.m_manaAddedEvent.Add(this, &PlayerHeroWidget::OnManaChanged);
    actor.m_manaSpentEvent.Add(this, &PlayerHeroWidget::OnManaChanged);
}

engine::Ref<BattleActor> PlayerHeroWidget::BattleActor() const { return m_hero ? m_hero->GetBattleActor() : nullptr; }
eElement PlayerHeroWidget::TileColor() const { return m_hero ? m_hero->Color() : eElement::Empty; }
bool PlayerHeroWidget::IsDead() const { return !m_hero || m_hero->Health().IsDead(); }
const RectTransform& PlayerHeroWidget::GetRect() const { return RectTransform::Of(*this); }

// What it shows

void PlayerHeroWidget::OnBuffsChanged()
{
    m_dd->SetVariable("hero_color", engine::EnumText(TileColor()));
    m_dd->SetVariable("buffs", BattleActor()->Buffs().GetBuffIcons());
}

void PlayerHeroWidget::OnManaChanged()
{
    const float mana = BattleActor()->Mana();
    m_dd->SetVariable("mana", mana == 1 ? mana : std::min(mana, m_maxNonFullMana));
    m_dd->SetVariable("is_mana_ready", BattleActor()->IsManaReady());
    m_dd->SetVariable("mana_gain_count", m_manaGainCount);
}

void PlayerHeroWidget::ShowHealth()
{
    m_dd->SetVariable("health", int(m_hero->Health().CurrentHealth()));
    m_dd->SetVariable("health_normalised", m_hero->Health().NormalisedHealth());
    m_dd->SetVariable("is_mana_ready", BattleActor()->IsManaReady()); // not when he has fallen
}

void PlayerHeroWidget::Tell(std::string_view event) const
{
    if (m_fsm) m_fsm->SendEvent(event);
}

void PlayerHeroWidget::OnDamaged(::BattleActor& hero, int hp, eAttackStrength strength, bool willCounter)
{
    if (BattleActor().Get() != &hero) return;
    ShowHealth();
    switch (strength) {
    case eAttackStrength::HEAL:
        m_dd->SetVariable("hp", -hp);
        if (hero.Health().IsAlive()) m_dd->SetVariable("is_dead", false);
        return Tell("ON_HEAL");
    case eAttackStrength::MISS: return Tell("ON_MISS");
    case eAttackStrength::DODGE: return Tell("ON_DODGE");
    case eAttackStrength::IMMUNE: return Tell("ON_IMMUNE");
    case eAttackStrength::REFLECT: return Tell("ON_REFLECT");
    case eAttackStrength::TAUNTING: return Tell("ON_TAUNTING");
    default: break;
    }
    m_dd->SetVariable("hp", hp);
    if (hero.Health().IsDead()) m_dd->SetVariable("is_dead", true);
    switch (strength) {
    case eAttackStrength::POISON: ShowStatus(m_poisonHp, hp); return Tell("ON_POISON");
    case eAttackStrength::BURNING: ShowStatus(m_burningHp, hp); return Tell("ON_BURNING");
    case eAttackStrength::REGEN: ShowStatus(m_regenHp, -hp); return Tell("ON_REGEN");
    default: ShowDamage(hp, willCounter); return Tell("ON_HURT");
    }
}

// Above the one before it, which has risen meanwhile. When all are in use, none shows.
void PlayerHeroWidget::ShowDamage(int hp, bool willCounter)
{
    const auto isFree = [](const Dictionary& number) { return !number->Owner().IsActiveSelf(); };
    const auto free = std::ranges::find_if(m_damageIndicators, isFree);
    if (free == m_damageIndicators.end()) return;
    const Dictionary& number = *free;
    const Vector3 place = free == m_damageIndicators.begin()
                              ? m_baseDamagePosition
                              : (*std::prev(free))->GetTransform().LocalPosition() + Vector3(0, m_damageYOffset);
    number->GetTransform().SetLocalPosition(place);
    number->SetVariable("hp", hp);
    number->SetVariable("has_counterattack", willCounter);
    number->Owner().SetActive(true);
}

void PlayerHeroWidget::ShowStatus(const Dictionary& number, int hp)
{
    if (!number) return;
    if (std::exchange(m_specialHpFrame, World::Current().Frame()) != World::Current().Frame()) m_specialHpCount = 0;
    number->SetVariable("hp", hp);
    number->GetTransform().SetLocalPosition(m_baseDamagePosition + Vector3(0, m_damageYOffset * float(m_specialHpCount++)));
    number->Owner().SetActive(true);
}

bool PlayerHeroWidget::OnSpecialAttackFired(const ::BattleActor& hero)
{
    if (BattleActor().Get() != &hero) return false;
    Tell("ON_SPECIAL_ATTACK");
    return true;
}

void PlayerHeroWidget::Update()
{
    const bool isHeld = engine::Input::Instance().IsDown(engine::eMouse::Left); // nobody tells of a release between two waves
    if (m_showDescriptionTime != 0 && World::Current().Time() > m_showDescriptionTime) {
        m_showDescriptionTime = 0;
        if (m_hero && m_descriptionWidget && isHeld) {
            m_descriptionWidget->Show(*BattleActor()->Data());
            m_showingDescription = true;
        }
    }
    if (!isHeld && std::exchange(m_showingDescription, false)) m_descriptionWidget->Hide();
    const float way = m_damageHpSpeed * World::Current().DeltaTime();
    for (const Dictionary& number : m_damageIndicators)
        if (number->Owner().IsActiveSelf())
            number->GetTransform().SetLocalPosition(number->GetTransform().LocalPosition() + Vector3(0, way));
}

// Fingers

void PlayerHeroWidget::OnPointerDown(engine::PointerEventData&)
{
    if (m_descriptionWidget) m_descriptionWidget->Hide();
    m_showDescriptionTime = World::Current().Time() + HOLD_TIME;
    m_showingDescription = false;
    Tell("ON_PRESS");
}

void PlayerHeroWidget::OnPointerUp(engine::PointerEventData&)
{
    m_canHandleClick = std::exchange(m_showDescriptionTime, 0) != 0;
    if (std::exchange(m_showingDescription, false)) m_descriptionWidget->Hide();
    Tell("ON_RELEASE");
}

void PlayerHeroWidget::OnPointerClick(engine::PointerEventData&)
{
    if (m_canHandleClick) OnSpecialClicked(false);
}

void PlayerHeroWidget::OnSpecialClicked(bool ignoreAutoplay)
{
    if (!m_hero || !BattleActor()->IsManaReady()) return;
    if (!ignoreAutoplay && M3Autoplay::Instance() && M3Autoplay::Instance()->IsActive()) return;
    if (BattleActor()->Buffs().HasBuff(eActorBuffType::Silence)) return Tell("ON_SILENCED");
    M3Game::Instance()->TriggerSpecialAttack(*BattleActor());
}

const bool PlayerHeroWidget::g_described = engine::Describe<PlayerHeroWidget>("PlayerHeroWidget")
                                               .Set<&PlayerHeroWidget::m_damageHp>("damage")
                                               .Set<&PlayerHeroWidget::m_damageHpSpeed>("damage_speed")
                                               .Set<&PlayerHeroWidget::m_poisonHp>("poison")
                                               .Set<&PlayerHeroWidget::m_burningHp>("burning")
                                               .Set<&PlayerHeroWidget::m_regenHp>("regen")
                                               .Set<&PlayerHeroWidget::m_maxNonFullMana>("most_mana")
                                               .Set<&PlayerHeroWidget::m_manaGainCount>("mana_gain_count");
