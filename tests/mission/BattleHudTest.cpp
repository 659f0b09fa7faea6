// The battle's screen in a player's hands.
#include "BattleScreen.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/effects/SpecialKinds.h"
#include "gamedata/missions/BattleItemParams.h"
#include "mission/hud/BattleItemTarget.h"
#include "mission/hud/BattleItemWidget.h"
#include "mission/hud/HPWidget.h"
#include "mission/hud/PlayerHeroDescriptionWidget.h"
#include "player/roster/RosterHero.h"
#include "ui/pointer/TutorialMaskTarget.h"
#include <gtest/gtest.h>

using engine::Pointer, engine::RectTransform, engine::Vector2, engine::Vector3;

static const std::vector<MissionEnemy> GANG{{"DocksMob1_G", 100, 100, 900}, {"DocksMob1_B", 100, 100, 900}, {"DocksMob1_R", 100, 100, 900}};

TEST(BattleHud, ATileIsDraggedAndHits)
{
    BattleScreen battle;
    battle.Show(GANG);
    const auto hint = battle.Board().FindHint();
    Pointer().Drag(Pointer::PlaceOf(battle.Board().FindTile(hint[0])->Owner()),
                   Pointer::PlaceOf(battle.Board().FindTile(hint[1])->Owner()));
    battle.Wait(0.5);
    ASSERT_TRUE(battle.WaitUntilReady());
    float health = 0;
    for (const auto& enemy : battle.Game().GetEnemies()) health += enemy->Health().CurrentHealth();
    EXPECT_LT(health, 2700);
    EXPECT_EQ(battle.Board().NumTileSwaps(), 1);
    EXPECT_EQ(battle.Errors(), 0);
}

TEST(BattleHud, EnemiesAreTappedAndHeld)
{
    BattleScreen battle;
    battle.Show(GANG);
    const auto selected = [&] { return battle.Game().GetSelectedEnemy().Get(); };
    const auto description = battle.Hud().GetBelow<PlayerHeroDescriptionWidget>(true);
    const Vector2 first = battle.PlaceOf(battle.Enemy(0)), second = battle.PlaceOf(battle.Enemy(1));

    battle.Press(first);
    EXPECT_EQ(selected(), &battle.Enemy(0));
    Pointer finger;
    finger.Press(second);
    battle.Wait(0.7);
    EXPECT_TRUE(description->Owner().IsActive());
    finger.Release();
    battle.Wait(0.1);
    EXPECT_FALSE(description->Owner().IsActive());
    EXPECT_EQ(selected(), &battle.Enemy(0)) << "a long press only asks";
    battle.Press({first.x, 960 * 0.6f});
    EXPECT_EQ(selected(), &battle.Enemy(0)) << "too low to mean an enemy";
    battle.Press({first.x, 960 * 0.9f});
    EXPECT_EQ(selected(), nullptr) << "the sky";
    for (const auto& count : battle.Find("Floating").GetAllBelow<TutorialMaskTarget>())
        if (count->m_name == battle.Enemy(2).GetActor()->ActorId() + "_highlightMoves") battle.Press(count->Owner());
    EXPECT_EQ(selected(), &battle.Enemy(2)) << "a plate means its enemy";
}

TEST(BattleHud, WarnsOnceOfWhoHitsBack)
{
    BattleScreen battle;
    battle.Show(GANG);
    EXPECT_FALSE(engine::Notice::IsShown());
    battle.Enemy(1).GetBattleActor()->Buffs().ApplyStaticBuff(eActorBuffType::CounterAttack, 350);
    battle.Wait(0.1);
    EXPECT_TRUE(engine::Notice::IsShown());
    battle.Wait(7);
    EXPECT_FALSE(engine::Notice::IsShown());
}

TEST(BattleHud, HeroesOfTheOtherSideAreTappedToo)
{
    BattleScreen battle;
    M3PlayerTeam& team = *M3PlayerTeam::Instance();
    M3PlayerTeam::RosterHeroes heroes;
    for (const auto& hero : team.Heroes) heroes.push_back(hero->Hero);
    team.InitEnemies(heroes, {});
    battle.Show(std::vector<M3Game::ActorData>(team.Enemies.begin(), team.Enemies.end()), "front_5");
    for (int i : {0, 2, 4}) {
        battle.Press(battle.PlaceOf(battle.Enemy(i)));
        EXPECT_EQ(battle.Game().GetSelectedEnemy().Get(), &battle.Enemy(i));
    }
}

// The server may take a hero's record from him while the street is still being loaded.
TEST(BattleHud, WhoHasSetOutStaysWhoHeIs)
{
    BattleScreen battle;
    RosterHero& hero = *M3PlayerTeam::Instance()->Heroes[0]->Hero;
    const std::string id = hero.m_defId;
    ZT::DictReader pushed(R"({"d":"nobody"})");
    hero.Serialise(pushed);
    battle.Show(GANG);
    EXPECT_EQ(battle.Shown(battle.Portrait(0)).GetString("id"), id);
}

TEST(BattleHud, PortraitsFireAndTell)
{
    BattleScreen battle;
    battle.Show(GANG);
    ZT::Variables& shown = battle.Shown(battle.Portrait(0));
    BattleActor& hero = battle.Hero(0);
    const auto description = battle.Hud().GetBelow<PlayerHeroDescriptionWidget>(true);
    hero.AddMana(0.99f);
    EXPECT_FLOAT_EQ(shown.GetFloat("mana"), 0.96f) << "only a full bar looks full";
    battle.Press(battle.Portrait(0));
    EXPECT_FLOAT_EQ(hero.Mana(), 0.99f);
    hero.AddMana(1);
    EXPECT_TRUE(shown.GetBool("is_mana_ready"));
    EXPECT_FLOAT_EQ(shown.GetFloat("mana"), 1);
    battle.Wait(0.1);

    Pointer finger;
    finger.Press(Pointer::PlaceOf(battle.Portrait(0)));
    battle.Wait(0.9);
    EXPECT_TRUE(description->Owner().IsActive());
    finger.Release();
    battle.Wait(0.1);
    EXPECT_FLOAT_EQ(hero.Mana(), 1) << "a long press doesn't fire";
    engine::PointerEventData lost;
    engine::Events::SendUp(&battle.Portrait(0), &engine::IPointerDownHandler::OnPointerDown, lost);
    battle.Wait(0.9);
    EXPECT_FALSE(description->Owner().IsActive()) << "no finger rests there, though nobody told of its release";
    battle.Press(battle.Portrait(0));
    EXPECT_FLOAT_EQ(hero.Mana(), 0);
    battle.Hero(1).AddMana(1);
    battle.Wait(8);
    EXPECT_TRUE(battle.Shown(battle.Portrait(1)).GetBool("is_mana_ready"));
    battle.Hero(1).Health().SetHealth(0);
    battle.Hud().OnHeroDamaged(battle.Hero(1), 10, eAttackStrength::NORMAL, false);
    EXPECT_FALSE(battle.Shown(battle.Portrait(1)).GetBool("is_mana_ready")) << "who has fallen doesn't glow";
    EXPECT_EQ(battle.Errors(), 0);
}

// Seven hits within a moment: six numbers, each above the one before. Status numbers of one frame stand above each other too.
TEST(BattleHud, NumbersOnPortraitsDontCover)
{
    BattleScreen battle;
    battle.Show(GANG);
    const auto heights = [&](const char* name) {
        std::vector<float> found;
        for (const auto& number : battle.Find("Panel/Crew/Row/0/Numbers").Children())
            if (number->IsActive() && number->Name().starts_with(name)) found.push_back(number->GetTransform().LocalPosition().y);
        std::ranges::sort(found);
        return found;
    };
    for (int i = 0; i < 7; ++i) battle.Hud().OnHeroDamaged(battle.Hero(0), 10, eAttackStrength::NORMAL, false);
    const auto damage = heights("Damage");
    ASSERT_EQ(damage.size(), 6u);
    for (size_t i = 1; i < damage.size(); ++i) EXPECT_FLOAT_EQ(damage[i] - damage[i - 1], 56);
    battle.Hud().OnHeroDamaged(battle.Hero(0), 10, eAttackStrength::POISON, false);
    battle.Hud().OnHeroDamaged(battle.Hero(0), 10, eAttackStrength::BURNING, false);
    EXPECT_FLOAT_EQ(heights("Burning").at(0) - heights("Poison").at(0), 56);
}

TEST(BattleHud, NumbersOverAnEnemyKeepApart)
{
    BattleScreen battle;
    battle.Show(GANG);
    Actor& enemy = *battle.Enemy(1).GetActor();
    const engine::Bounds bounds = enemy.GetViewportBounds(*engine::Camera::Main());
    const auto numbers = [&] {
        std::vector<Vector2> places;
        for (const auto& number : battle.Hud().GetBelow<HPWidget>()->Owner().Children())
            if (number->IsActiveSelf()) places.push_back(Vector2(battle.Shown(*number).GetVariable("position").As<Vector3>()));
        return places;
    };
    for (int round = 0; round < 20; ++round) {
        battle.Hud().OnEnemyDamaged(enemy, 10, eAttackStrength::NORMAL, {}, false);
        battle.Hud().OnEnemyDamaged(enemy, 10, eAttackStrength::NORMAL, {}, false);
        const auto places = numbers();
        ASSERT_EQ(places.size(), 2u);
        const Vector2 apart = places[0] - places[1];
        const float columns = std::abs(apart.x) / (bounds.m_extents.x / 4), rows = std::abs(apart.y) / (bounds.m_extents.y * 0.65f / 2);
        EXPECT_GT(std::max(columns, rows), 0.7f);
        for (const Vector2& place : places) EXPECT_TRUE(std::abs(place.x - bounds.m_centre.x) < bounds.m_extents.x);
        battle.Wait(1);
        EXPECT_TRUE(numbers().empty()) << "they go by themselves";
    }
    for (int hit = 0; hit < 10; ++hit) battle.Hud().OnEnemyDamaged(enemy, 10, eAttackStrength::STRONG, {}, false);
    const auto places = numbers();
    EXPECT_GE(places.size(), 8u);
    for (size_t i = 0; i < places.size(); ++i)
        for (size_t j = 0; j < i; ++j)
            EXPECT_TRUE(std::abs(places[i].x - places[j].x) > 0.08f || std::abs(places[i].y - places[j].y) > 0.03f) << i << " and " << j;
}

struct ItemCase {
    const char* m_name;
    ActorSpecial::eSpecialTarget m_target;
    ActorSpecial::eSpecialEffect m_effect;
    size_t m_marks;
    int m_pressed;
    std::vector<int> m_healed; // heroes, or enemies that were hurt
};
static void PrintTo(const ItemCase& test, std::ostream* out) { *out << test.m_name; }
class BattleItems : public testing::TestWithParam<ItemCase> {};
TEST_P(BattleItems, ReachWhoIsMeant)
{
    using eTarget = ActorSpecial::eSpecialTarget;
    const ItemCase& test = GetParam();
    const bool isForHeroes = test.m_target != eTarget::EnemyAndAdjacent && test.m_target != eTarget::Enemy;
    BattleScreen battle;
    auto item = std::make_shared<BattleItemParams::BattleItemDefinition>();
    item->m_id = eResourceType::b1_1;
    item->m_effects.emplace_back(test.m_target, test.m_effect, 50, 0, eActorBuffType::None);
    BattleItemParams::Instance()->m_items = {item};
    M3PlayerTeam::Instance()->BattleItems[0] = {eResourceType::b1_1, 2};
    battle.Show(GANG);
    battle.Shown().SetVariable("battle_items_enabled", true);
    battle.Wait(0.1);
    for (int i = 0; i < 4; ++i)
        battle.Game().InstantDamage(battle.Hero(size_t(i)), nullptr, i == 3 ? 100000 : 50, eHitType::TILE, eAttackStrength::NORMAL, false);
    const auto health = [&](int i) {
        return isForHeroes ? battle.Hero(size_t(i)).Health().CurrentHealth() : battle.Enemy(i).Health().CurrentHealth();
    };
    std::vector<float> before;
    for (int i = 0; i < (isForHeroes ? 5 : 3); ++i) before.push_back(health(i));

    battle.Press(battle.Find("Items/0"));
    std::vector<engine::SceneObject*> marks;
    for (const auto& mark : battle.Find("Aim").Children())
        if (mark->IsActive() && mark->Get<BattleItemTarget>()) marks.push_back(mark.get());
    ASSERT_EQ(marks.size(), test.m_marks);
    battle.Press(*marks[size_t(test.m_pressed)]);
    battle.Wait(1);
    std::vector<int> changed;
    for (size_t i = 0; i < before.size(); ++i)
        if (health(int(i)) != before[i]) changed.push_back(int(i));
    EXPECT_EQ(changed, test.m_healed);
    EXPECT_EQ(battle.Shown(battle.Find("Items/0")).GetInt("count"), 1);
    EXPECT_FALSE(battle.Hud().IsItemSelected());
}
INSTANTIATE_TEST_SUITE_P(
    , BattleItems,
    testing::Values(
        ItemCase{"Hero", ActorSpecial::eSpecialTarget::Self, ActorSpecial::eSpecialEffect::Heal, 4, 1, {1}},
        ItemCase{"HeroAndNeighbours", ActorSpecial::eSpecialTarget::SelfAndAdjacent, ActorSpecial::eSpecialEffect::Heal, 4, 0, {0, 1}},
        ItemCase{"TheDead", ActorSpecial::eSpecialTarget::Self, ActorSpecial::eSpecialEffect::Revive, 1, 0, {3}},
        ItemCase{
            "EnemyAndNeighbours", ActorSpecial::eSpecialTarget::EnemyAndAdjacent, ActorSpecial::eSpecialEffect::DamageExact, 3, 0, {0, 1}}),
    [](const auto& test) { return test.param.m_name; });

// On a phone, a tall phone and a tablet: nothing floats off the screen or lies on another plate, and each hangs over its enemy.
struct PlatesCase {
    int m_width, m_height;
    const char* m_layout;
    size_t m_enemies;
};
class Plates : public testing::TestWithParam<PlatesCase> {};
TEST_P(Plates, HangOverTheirEnemies)
{
    const auto& [width, height, layout, count] = GetParam();
    BattleScreen battle(engine::ePicture::None, width, height);
    battle.Show(std::vector<MissionEnemy>(count, {"DocksMob1_G", 100, 100, 900}), layout);
    std::vector<engine::Rect> plates;
    for (const auto& plate : battle.Find("Floating").Children())
        if (plate->IsActive() && plate->Name() == "Plate") {
            plates.push_back(RectTransform::Of(plate->Child(0)).ViewportBounds()); // what is seen
            plates.back().height *= 0.95f;                                         // they may touch
        }
    ASSERT_EQ(plates.size(), count);
    for (size_t i = 0; i < plates.size(); ++i) {
        EXPECT_TRUE(plates[i].x >= 0 && plates[i].XMax() <= 1 && plates[i].y > 0.5f && plates[i].YMax() < 1);
        for (size_t j = 0; j < i; ++j) EXPECT_FALSE(plates[i].Overlaps(plates[j])) << i << " and " << j;
    }

    for (size_t i = 0; i < count; ++i) battle.Enemy(int(i)).GetBattleActor()->Buffs().ApplyStaticBuff(eActorBuffType::Attack, 20);
    battle.Wait(1);
    const auto shown = battle.Find("Floating").Children();
    for (const auto& one : shown)
        for (const auto& other : shown) {
            if (one == other || !one->IsActive() || !other->IsActive() || one->Name() != "Plate" || other->Name() != "Plate") continue;
            const engine::Rect icon = RectTransform::Of(one->Find("Body/Face/Buffs")->Child(1)).ViewportBounds();
            const engine::Rect bar = RectTransform::Of(*other->Find("Body/Face/Bar")).ViewportBounds();
            EXPECT_FALSE(icon.Overlaps(bar)) << "what changes one enemy lies on the health of another";
        }
}
INSTANTIATE_TEST_SUITE_P(, Plates,
                         testing::Values(PlatesCase{540, 960, "front_5", 5}, PlatesCase{360, 840, "front_5", 5},
                                         PlatesCase{1440, 1920, "front_5", 5}, PlatesCase{540, 960, "convoy_10", 10},
                                         PlatesCase{360, 840, "convoy_10", 10}),
                         [](const auto& test) {
                             return fmt::format("{}_{}x{}", test.param.m_layout, test.param.m_width, test.param.m_height);
                         });

TEST(Plate, StaysAwayFromWhoDiesOnTheWay)
{
    BattleScreen battle;
    battle.Show({{"DocksMob1_G", 100, 100, 900}, {"DocksMob1_R", 100, 100, 900}, {"DocksMob1_B", 100, 100, 900}});
    const auto count = [&] {
        return std::ranges::count_if(battle.Find("Floating").Children(),
                                     [](const auto& plate) { return plate->IsActive() && plate->Name() == "Plate"; });
    };
    for (int i : {0, 1}) battle.Enemy(i).SetIsDoingRoadTransition(true);
    EXPECT_EQ(count(), 1);
    battle.Enemy(0).Health().DeductHealth(nullptr, 2000, eHitType::TILE);
    for (int i : {0, 1}) battle.Enemy(i).SetIsDoingRoadTransition(false);
    EXPECT_EQ(count(), 2);

    for (int i : {1, 2}) {
        battle.Enemy(i).InitMoves(0, 4);
        battle.Enemy(i).Health().DeductHealth(nullptr, 2000, eHitType::TILE);
        battle.Wait(0.1);
        battle.Enemy(i).ResetMovesUntilAttack();
        battle.Enemy(i).PostEnemyAttackPhase();
    }
    battle.Wait(1);
    for (const auto& gone : battle.Find("Floating").Children())
        if (gone->IsActive() && gone->Name() == "Plate")
            EXPECT_EQ(gone->GetBelow<engine::CanvasGroup>()->Alpha(), 0) << "who fell while striking";
}

TEST(GridShake, TheWeakerNeverInterrupts)
{
    GridShake shake;
    shake.m_tileShake = {.m_amplitude = 1, .m_duration = 1};
    shake.m_bombShake = {.m_amplitude = 10, .m_duration = 1, .m_tileAmplitudeIncrease = 4, .m_maxAmplitude = 12};
    shake.m_gemShake = {.m_amplitude = 100, .m_duration = 1};
    const auto farthest = [&](int steps) {
        float most = 0;
        for (int i = 0; i < steps; ++i) most = std::max(most, shake.Step(0.01f).Length());
        return most;
    };
    shake.AddTile();
    EXPECT_LE(farthest(10), 1);
    shake.AddBomb();
    EXPECT_GT(farthest(20), 5);
    shake.AddGem();
    shake.AddBomb();
    shake.AddTile();
    EXPECT_GT(farthest(50), 40);
    farthest(100);
    EXPECT_FALSE(shake.IsRunning());
    EXPECT_EQ(shake.Step(0.01f), Vector3());
}
