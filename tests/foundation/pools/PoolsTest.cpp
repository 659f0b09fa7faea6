#include "engine/core/World.h"
#include "foundation/pools/SimpleSceneObjectPool.h"
#include "foundation/spare/PoolUtils.h"
#include "foundation/spare/SceneObjectPoolController.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::SceneObject;
using engine::World;

TEST(SimplePools, HandOutWhatIsInactive)
{
    World world;
    SceneObject &original = world.Create("spark"), &parent = world.Create("effects"), &elsewhere = world.Create("elsewhere");
    SimpleSceneObjectPool pool(&original);
    pool.Init(&parent, 3);
    EXPECT_FALSE(original.IsActiveSelf());
    ASSERT_EQ(parent.ChildCount(), 3u);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(pool.GetFreeGO(), &parent.Child(size_t(i)));
        EXPECT_FALSE(parent.Child(size_t(i)).IsActiveSelf());
        pool.GetFreeGO()->SetActive(true);
    }
    SceneObject& fourth = *pool.GetFreeGO();
    EXPECT_FALSE(fourth.IsActiveSelf());
    EXPECT_EQ(&fourth, &parent.Child(3));
    EXPECT_TRUE(pool.Contains(&fourth));
    EXPECT_FALSE(pool.Contains(&original));
    fourth.SetActive(true);
    parent.Child(1).SetActive(false);
    EXPECT_EQ(pool.GetFreeGO(), &parent.Child(1));

    fourth.SetParent(&elsewhere);
    pool.Init(&parent, 1);
    EXPECT_EQ(pool.Copies().size(), 6u) << "the room for 3 had doubled";
    EXPECT_EQ(fourth.Parent(), &parent);
    EXPECT_FALSE(fourth.IsActiveSelf());
    world.DestroyNow(*pool.Copies()[0]);
    EXPECT_EQ(pool.GetFreeGO(), pool.Copies()[1]);
}

TEST(Pools, CopiesSleepUntilTheyAreTaken)
{
    static int g_awake;
    g_awake = 0;
    class Sleeper : public engine::Component {
    public:
        void Awake() override { ++g_awake; }
    };
    World world;
    SceneObject& original = world.Create("spark");
    original.Add<Sleeper>();
    SimpleSceneObjectPool simple(&original);
    simple.Init(nullptr, 3);
    original.SetActive(true);
    const auto pool = SceneObjectPool::Create(&original, nullptr, 3, false);
    EXPECT_EQ(g_awake, 1) << "only the original";
    pool->Instantiate();
    simple.GetFreeGO()->SetActive(true);
    EXPECT_EQ(g_awake, 3);
}

TEST(SimplePools, WorkFromNothingAndWithoutATemplate)
{
    World world;
    SimpleSceneObjectPool pool(&world.Create("spark")), missing;
    pool.Init(nullptr, 0);
    EXPECT_TRUE(pool.Copies().empty());
    EXPECT_FALSE(pool.GetFreeGO()->IsActive());
    EXPECT_EQ(pool.Copies().size(), 1u);
    missing.Init(nullptr, 3);
    EXPECT_FALSE(missing.GetFreeGO());
}

TEST(Pools, HandOutWhatHasWaitedLongest)
{
    World world;
    SceneObject &original = world.Create("hit"), &parent = world.Create("pool");
    original.GetTransform().SetLocalScale({2, 2, 2});
    const auto pool = SceneObjectPool::Create(&original, &parent, 2, false);
    const engine::Ref<SceneObject> first = pool->Instantiate({1, 2, 3}, {}), second = pool->Instantiate();
    EXPECT_TRUE(first->IsActive() && second->IsActive() && first != second);
    EXPECT_EQ(first->GetTransform().Position(), engine::Vector3(1, 2, 3));
    EXPECT_EQ(first->GetTransform().LocalScale(), engine::Vector3(2, 2, 2));
    EXPECT_FALSE(first->Parent());
    EXPECT_FALSE(pool->Instantiate()) << "all are taken";
    first->Get<PooledSceneObject>()->ReturnToPool();
    pool->ReturnToPool(*first);
    EXPECT_EQ(first->Parent(), &parent);
    EXPECT_EQ(pool->Instantiate(), first);
    EXPECT_FALSE(pool->Instantiate()) << "given back twice, it still is one";
    second->SetActive(false);
    pool->ReturnDisabledToPool();
    EXPECT_EQ(pool->Instantiate(), second);
    pool->EnsureSize(1, true);
    EXPECT_TRUE(pool->Instantiate());
    pool->ReturnAllToPool();
    EXPECT_EQ(parent.ChildCount(), 3u);
    pool->DestroyAll();
    world.Step(0.1);
    EXPECT_EQ(parent.ChildCount(), 0u);
}

TEST(Pools, HaveNames)
{
    World world;
    world.GetLog().RemoveSinks();
    std::vector<std::string> lines;
    world.GetLog().AddSink([&](engine::eLog, std::string_view line) { lines.emplace_back(line); });
    SceneObject& original = world.Create("hit");
    SceneObjectPoolController& controller = world.Create("pools").Add<SceneObjectPoolController>();
    EXPECT_EQ(SceneObjectPoolController::Instance(), &controller);
    controller.EnsurePool("hits", &original, 1, false);
    const engine::Ref<SceneObject> hit = controller.Instantiate("hits");
    ASSERT_TRUE(hit);
    controller.Destroy(*hit);
    EXPECT_FALSE(hit->IsActive());
    EXPECT_EQ(controller.Instantiate("hits"), hit);
    EXPECT_FALSE(controller.Instantiate("misses"));
    controller.DestroyPool("hits");
    EXPECT_FALSE(controller.ContainsPool("hits"));

    EXPECT_TRUE(PoolUtils::CreatePool("", 1).empty());
    EXPECT_TRUE(PoolUtils::CreatePool("hit", 0).empty());
    EXPECT_TRUE(PoolUtils::CreatePool("hit", 1).empty());
    EXPECT_EQ(lines, (std::vector<std::string>{
                         "COULDNT FIND POOLED SCENEOBJECT : misses", "PoolUtils::CreatePool - Null template name supplied.",
                         "PoolUtils::CreatePool - Zero pool size supplied.", "PoolUtils::CreatePool - Could not load template hit"}));
}

}
