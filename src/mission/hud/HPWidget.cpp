#include "mission/hud/HPWidget.h"
#include "app/GameManager.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorHealth.h"
#include "battle/around/BattleMission.h"
#include "battle/board/Match3Controller.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/Debug.h"
#include "report/AnalyticsTracker.h"
#include "ui/dd/Variables.h"

using engine::Bounds;
using engine::Ref;
using engine::Vector3;

static constexpr int COPIES = 8;
static constexpr float LOWEST = 0.3f, HIGHEST = 0.95f, LABEL_HEIGHT = 0.15f; // of numbers and labels, in heights of the enemy
static constexpr size_t AVOIDED = 3;                                         // numbers whose neighbourhood stays free
static constexpr engine::Vector2 DIGIT{0.055f, 0.044f}, LABEL{0.2f, 0.026f}; // shares of the screen
static constexpr float SCREEN_FROM = 0.56f, SCREEN_TO = 0.93f;               // between the board and the edge
static constexpr float RISE = 0.02f;                                         // on their way until they fade

std::array<HPWidget::Pool*, 13> HPWidget::AllPools()
{
    return {&m_weakPool,        &m_normalPool,    &m_poisonPool, &m_burningPool,  &m_regenPool,    &m_strongPool,   &m_healPool,
            &m_extraDamagePool, &m_missLabelPool, &m_weakLabels, &m_strongLabels, &m_noHeroLabels, &m_counterLabels};
}

void HPWidget::Awake()
{
    for (Pool* pool : AllPools()) pool->Init(&Owner(), COPIES);
}

void HPWidget::OnEnable()
{
    for (Pool* pool : AllPools()) pool->ReturnAll();
    for (LabelPool* labels : {&m_weakLabels, &m_strongLabels, &m_noHeroLabels, &m_counterLabels}) labels->m_shown.clear();
}

HPWidget::Pool& HPWidget::NumberPool(eAttackStrength strength)
{
    switch (strength) {
    case eAttackStrength::WEAK: return m_weakPool;
    case eAttackStrength::NORMAL: return m_normalPool;
    case eAttackStrength::HEAL: return m_healPool;
    case eAttackStrength::POISON: return m_poisonPool;
    case eAttackStrength::BUFFED: return m_extraDamagePool;
    case eAttackStrength::BURNING: return m_burningPool;
    case eAttackStrength::REGEN: return m_regenPool;
    case eAttackStrength::MISS:
    case eAttackStrength::DODGE:
    case eAttackStrength::IMMUNE:
    case eAttackStrength::REFLECT:
    case eAttackStrength::TAUNTING: return m_missLabelPool;
    default: return m_strongPool;
    }
}

static float HeightAt(const Bounds& bounds, float share) { return engine::Lerp(bounds.Min().y, bounds.Max().y, share); }

void HPWidget::AddHit(Actor& enemy, int hp, eAttackStrength strength, Vector3, bool willCounter)
{
    const Bounds bounds = enemy.GetWorldBounds();
    Vector3 labelPoint(bounds.m_centre.x, HeightAt(bounds, LABEL_HEIGHT), bounds.m_centre.z);
    if (strength == eAttackStrength::NO_HERO) return ShowLabel(m_noHeroLabels, enemy, labelPoint);

    Pool& pool = NumberPool(strength);
    if (const Object number = pool.GetFreeGO()) {
        ZT::Variables& values = *number->Get<ZT::Variables>();
        const bool heals = strength == eAttackStrength::HEAL || strength == eAttackStrength::REGEN;
        number->SetActive(true);
        values.SetVariable("hp", heals ? -hp : hp);
        values.SetVariable("share", std::abs(float(hp)) / std::max(enemy.Health->StartHealth(), 1.f)); // large hits are seen as such
        if (&pool == &m_missLabelPool) values.SetVariable("hit_type", strength);
        const float scale = number->Child(0).GetTransform().LocalScale().y,
                    digits = std::floor(std::log10(float(std::abs(hp)) + 1)) + 2; // and a gap
        Follow(number, NumberPlace(enemy, bounds), &pool == &m_missLabelPool ? LABEL : engine::Vector2(DIGIT.x * digits, DIGIT.y) * scale);
    }
    if (hp == 0) return;
    if (willCounter) {
        ShowLabel(m_counterLabels, enemy, labelPoint);
        labelPoint.y = (labelPoint.y + bounds.Min().y) / 2;
    }
    if (strength == eAttackStrength::STRONG) ShowLabel(m_strongLabels, enemy, labelPoint);
    if (strength == eAttackStrength::WEAK) ShowLabel(m_weakLabels, enemy, labelPoint);
}

// Within one of the cells over the enemy, in the middle half of its width as the camera sees it.
Vector3 HPWidget::NumberPlace(Actor& enemy, const Bounds& bounds)
{
    const int cell = ChooseCell(enemy);
    const auto within = [this](int index, int count) { return (float(index) + m_random.Value01()) / float(count); };
    const float across = engine::Lerp(0.25f, 0.75f, within(cell % COLUMNS, COLUMNS)), up = within(cell / COLUMNS, ROWS);

    const Ref<engine::Camera> camera = engine::Camera::Main();
    const engine::Quaternion rotation = enemy.GetTransform().Rotation();
    const Vector3 view = camera ? bounds.m_centre - camera->GetTransform().Position() : Vector3(0, 0, 1);
    const Vector3 side = Cross(rotation.Inverse() * view, {0, 1, 0}).Normalised();
    // Until it leaves the box.
    const auto reach = [](float extent, float way) { return way == 0 ? 1e9f : extent / std::abs(way); };
    const float distance = std::min(reach(bounds.m_extents.x, side.x), reach(bounds.m_extents.z, side.z));
    Vector3 point = bounds.m_centre + rotation * side * (distance * (2 * across - 1));
    point.y = engine::Lerp(HeightAt(bounds, LOWEST), HeightAt(bounds, HIGHEST), up);
    return point;
}

// At random, but not beside the latest ones, and rather not where an older one is.
int HPWidget::ChooseCell(const Actor& enemy)
{
    std::vector<int>& latest = m_cellsUsedByActor[&enemy];
    std::array<bool, CELLS> used{};
    for (size_t i = 0; i < std::min(AVOIDED, latest.size()); ++i) {
        const int row = latest[i] / COLUMNS, column = latest[i] % COLUMNS;
        for (int r = std::max(row - 1, 0); r <= std::min(row + 1, ROWS - 1); ++r)
            for (int c = std::max(column - 1, 0); c <= std::min(column + 1, COLUMNS - 1); ++c) used[size_t(r * COLUMNS + c)] = true;
        used[size_t(row * COLUMNS + (column < 2 ? column + 2 : column - 2))] = true;
    }
    auto free = std::ranges::count(used, false);
    for (size_t i = AVOIDED; i < latest.size() && free >= 2; ++i)
        if (!std::exchange(used[size_t(latest[i])], true)) --free;

    int cell = 0;
    if (free > 0) {
        int left = m_random.Range(0, int(free));
        while (used[size_t(cell)] || left-- > 0) ++cell;
    }
    latest.reserve(MOST_REMEMBERED + 1);
    latest.insert(latest.begin(), cell);
    if (latest.size() > MOST_REMEMBERED) latest.pop_back();
    return cell;
}

void HPWidget::ShowLabel(LabelPool& labels, Actor& enemy, Vector3 point)
{
    std::erase_if(labels.m_shown, [](const auto& one) { return !one.first || !one.second || !one.second->IsActiveSelf(); });
    if (std::ranges::any_of(labels.m_shown, [&](const auto& one) { return one.first.Get() == &enemy; })) return;
    const Object label = labels.GetFreeGO();
    if (!label) return;
    labels.m_shown.emplace_back(&enemy, label);
    label->SetActive(true);
    Follow(label, point, LABEL);
}

void HPWidget::Follow(const Object& widget, Vector3 point, engine::Vector2 size)
{
    const Ref<engine::Camera> camera = engine::Camera::Main();
    if (!camera) return;
    const Vector3 seen = camera->WorldToViewport(point);
    const float x = std::clamp(seen.x - size.x / 2, 0.0f, 1 - size.x),
                y = std::clamp(seen.y - size.y / 2, SCREEN_FROM, SCREEN_TO - size.y - RISE);
    const engine::Rect place = FindFreePlace(widget, {x, y, size.x, size.y + RISE});
    StartTask(UpdateWidgetPosition(widget, point, {place.x - x, place.y + size.y / 2 - seen.y}, size.x / 2));
}

// The nearest place above or below in which it covers nothing that can still be read; beside it when there is none.
engine::Rect HPWidget::FindFreePlace(const Object& widget, engine::Rect wanted)
{
    constexpr float GAP = 0.001f;
    std::erase_if(m_taken, [&](const auto& one) { return !one.first || !one.first->IsActiveSelf() || one.first == widget; });
    engine::Rect best = wanted;
    float way = 1;
    const auto consider = [&](float x, float y) {
        const engine::Rect place{x, y, wanted.width, wanted.height};
        const float length = std::abs(x - wanted.x) + std::abs(y - wanted.y);
        if (length >= way || x < 0 || place.XMax() > 1 || y < SCREEN_FROM || place.YMax() > SCREEN_TO) return;
        if (std::ranges::any_of(m_taken, [&](const auto& one) { return one.second.Overlaps(place); })) return;
        best = place;
        way = length;
    };
    const auto considerColumn = [&](float x) {
        consider(x, wanted.y);
        for (const auto& [other, place] : m_taken) {
            consider(x, place.YMax() + GAP);
            consider(x, place.y - wanted.height - GAP);
        }
    };
    considerColumn(wanted.x);
    if (way == 1)
        for (const auto& [other, place] : m_taken) {
            considerColumn(place.XMax() + GAP);
            considerColumn(place.x - wanted.width - GAP);
        }
    m_taken.emplace_back(widget, best);
    return best;
}

engine::Task HPWidget::UpdateWidgetPosition(Object widget, Vector3 point, engine::Vector2 aside, float half)
{
    const Ref<engine::Camera> camera = engine::Camera::Main();
    const Ref<ZT::Variables> values = widget->Get<ZT::Variables>();
    const std::string name = widget->Name();
    const int combo = Match3Controller::Instance() ? Match3Controller::Instance()->CurrentCombo() : -1;
    while (camera && widget && widget->IsActiveSelf()) {
        const Vector3 seen = camera->WorldToViewport(point);
        values->SetVariable("position", Vector3(std::clamp(seen.x, half, 1 - half) + aside.x, seen.y + aside.y, seen.z));
        co_await engine::NextFrame();
    }
    if (!widget) ReportNullWidget(name, combo);
}

static const engine::WorldLocal<bool> g_hasReportedNull;

void HPWidget::ReportNullWidget(const std::string& name, int combo) const
{
    if (std::exchange(*g_hasReportedNull, true)) return;
    Debug::LogError("Null widget in HpWidget, see null_hp_widget log", this);
    const Ref<AnalyticsTracker> tracker = AnalyticsTracker::Instance();
    if (!tracker) return;
    const BattleMission& mission = BattleMission::Current();
    engine::Value record = tracker->GetParamsDictionary();
    record.Set("widget_name", name);
    record.Set("combo", combo);
    record.Set("mission", mission.GetMissionId());
    record.Set("stage", mission.GetCurrentStageIndex());
    const Ref<GameManager> game = GameManager::Instance();
    record.Set("game_state", engine::EnumText(game ? game->CurrentLevel() : GameManager::eLevel::NONE));
    tracker->LogEvent("null_hp_widget", record);
}

const bool HPWidget::LabelPool::g_described = engine::Describe<HPWidget::LabelPool>("HPWidget.LabelPool");
const bool HPWidget::g_described = engine::Describe<HPWidget>("HPWidget")
                                       .Set<&HPWidget::m_weakPool>("weak")
                                       .Set<&HPWidget::m_normalPool>("normal")
                                       .Set<&HPWidget::m_strongPool>("strong")
                                       .Set<&HPWidget::m_extraDamagePool>("buffed")
                                       .Set<&HPWidget::m_poisonPool>("poison")
                                       .Set<&HPWidget::m_burningPool>("burning")
                                       .Set<&HPWidget::m_healPool>("heal")
                                       .Set<&HPWidget::m_regenPool>("regen")
                                       .Set<&HPWidget::m_missLabelPool>("miss")
                                       .Set<&HPWidget::m_weakLabels>("weak_label")
                                       .Set<&HPWidget::m_strongLabels>("strong_label")
                                       .Set<&HPWidget::m_noHeroLabels>("no_hero_label")
                                       .Set<&HPWidget::m_counterLabels>("counter_label");
