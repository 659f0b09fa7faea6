#pragma once
// A hero's portrait below the board: health, mana, buffs and what happens to the hero. A tap fires the special when it is ready, a long press
// tells about the hero.
#include "battle/BattleEnums.h"
#include "battle/board/BoardEffects.h"
#include "engine/core/Vectors.h"
#include "engine/ui/pointer/Handlers.h"
#include <string>
#include <vector>

namespace engine {
class Graph;
}
namespace ZT {
class Variables;
}
class BattleActor;
class PlayerHeroActor;
class PlayerHeroDescriptionWidget;
class TutorialMaskTarget;

class PlayerHeroWidget : public engine::Component,
                         public IManaTarget,
                         public engine::IPointerDownHandler,
                         public engine::IPointerUpHandler,
                         public engine::IPointerClickHandler {
public:
    void SetDescriptionWidget(engine::Ref<PlayerHeroDescriptionWidget> widget) { m_descriptionWidget = widget; }
    void Init(PlayerHeroActor& spawnedActor);
    const engine::Ref<PlayerHeroActor>& Hero() const { return m_hero; } // none while it shows nobody
    engine::Ref<::BattleActor> BattleActor() const;

    // What is told of other heroes is ignored.
    void OnDamaged(::BattleActor& hero, int hp, eAttackStrength strength, bool willCounter);
    bool OnSpecialAttackFired(const ::BattleActor& hero);
    void OnManaBuff() { Tell("ON_MANA_BUFF"); }
    void OnSpecialClicked(bool ignoreAutoplay);

    eElement TileColor() const override;
    bool IsDead() const override;
    const engine::RectTransform& GetRect() const override;

    void OnPointerDown(engine::PointerEventData& data) override;
    void OnPointerUp(engine::PointerEventData& data) override;
    void OnPointerClick(engine::PointerEventData& data) override;
    void Awake() override;
    void OnEnable() override;
    void Update() override;

private:
    using Dictionary = engine::Ref<ZT::Variables>;
    void OnBuffsChanged();
    void OnManaChanged();
    void ShowHealth();
    void ShowDamage(int hp, bool willCounter);
    void ShowStatus(const Dictionary& number, int hp);
    void Tell(std::string_view event) const;

    engine::Ref<PlayerHeroDescriptionWidget> m_descriptionWidget;
    Dictionary m_damageHp, m_poisonHp, m_burningHp, m_regenHp;
    float m_damageHpSpeed = 50;     // units a second, upwards
    float m_maxNonFullMana = 0.96f; // more is shown only when it is full
    int m_manaGainCount = 0;

    engine::Ref<PlayerHeroActor> m_hero;
    Dictionary m_dd;
    engine::Ref<engine::Graph> m_fsm;
    engine::Ref<TutorialMaskTarget> m_tutorialTarget;
    std::vector<Dictionary> m_damageIndicators;
    engine::Vector3 m_baseDamagePosition;
    float m_damageYOffset = 0;
    uint64_t m_specialHpFrame = 0;    // of the last status number
    int m_specialHpCount = 0;         // of them in that frame
    double m_showDescriptionTime = 0; // game time; 0: nobody waits for it
    bool m_showingDescription = false, m_canHandleClick = false;
    static const bool g_described;
};
