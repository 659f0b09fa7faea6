#pragma once
// The layer of numbers and words over the enemies: what a hit took or gave, whether its colour was strong or weak, and whether it will be
// countered. Numbers that follow each other on one enemy keep apart. They hide themselves when their clip is over.
#include "battle/BattleEnums.h"
#include "engine/core/Random.h"
#include "engine/core/Vectors.h"
#include "foundation/pools/SimpleSceneObjectPool.h"
#include <array>
#include <unordered_map>
#include <vector>

namespace engine {
class RectTransform;
}
class Actor;

class HPWidget : public engine::Component {
public:
    // Positive points hurt, negative ones heal, 0 only tells what happened.
    void AddHit(Actor& enemy, int hp, eAttackStrength strength, engine::Vector3 hitPoint, bool willCounter);

    void Awake() override;
    void OnEnable() override;

private:
    using Object = engine::Ref<engine::SceneObject>;
    using Pool = ZT::SimpleSceneObjectPool;
    struct LabelPool : Pool { // shows one label of its kind for an enemy at a time
        std::vector<std::pair<engine::Ref<Actor>, Object>> m_shown;
        static const bool g_described;
    };
    static constexpr int ROWS = 4, COLUMNS = 4, CELLS = ROWS * COLUMNS; // over an enemy, from the bottom left
    static constexpr size_t MOST_REMEMBERED = 6;

    Pool& NumberPool(eAttackStrength strength);
    std::array<Pool*, 13> AllPools();
    engine::Vector3 NumberPlace(Actor& enemy, const engine::Bounds& bounds);
    int ChooseCell(const Actor& enemy);
    void ShowLabel(LabelPool& labels, Actor& enemy, engine::Vector3 point);
    void Follow(const Object& widget, engine::Vector3 point, engine::Vector2 size);
    engine::Rect FindFreePlace(const Object& widget, engine::Rect wanted);
    engine::Task UpdateWidgetPosition(Object widget, engine::Vector3 point, engine::Vector2 aside, float half);
    void ReportNullWidget(const std::string& name, int combo) const;

    Pool m_weakPool, m_normalPool, m_poisonPool, m_burningPool, m_regenPool, m_strongPool, m_healPool, m_extraDamagePool, m_missLabelPool;
    LabelPool m_weakLabels, m_strongLabels, m_noHeroLabels, m_counterLabels;
    std::unordered_map<const Actor*, std::vector<int>> m_cellsUsedByActor; // the newest first
    std::vector<std::pair<Object, engine::Rect>> m_taken;                  // of the screen, from 0 to 1, by what is shown
    engine::Random m_random;                                               // apart from the battle's own luck
    static const bool g_described;
};
