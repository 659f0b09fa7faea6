#pragma once
// Tells about a hero or an enemy: its strength, colour, special and buffs. For an enemy it lights up the columns whose tiles reach it.
#include "battle/actors/BattleActorData.h"
#include "engine/core/SceneObject.h"

namespace ZT {
class Variables;
}
class EnemyActor;

class PlayerHeroDescriptionWidget : public engine::Component {
public:
    void Show(BattleActorData& hero); // or an enemy's
    void Hide() { Owner().SetActive(false); }

    void Awake() override;
    void Update() override;
    void OnDisable() override;

private:
    void ShowColumns(const EnemyActor& enemy) const;

    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<engine::SceneObject> m_selection; // of the controls, when it opened
    static const bool g_described;
};
