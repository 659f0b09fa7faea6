#include "foundation/lists/ListExtensions.h"
#include "foundation/spare/ValueSortableList.h"
#include <gtest/gtest.h>
#include <memory>

namespace ZT {

using namespace ListExtensions;

static const std::vector<std::string> LETTERS{"a", "b", "c"};

TEST(Lists, RandomNumbersChooseElements)
{
    EXPECT_EQ(GetRandomElement(LETTERS, 0.f), "a");
    EXPECT_EQ(GetRandomElement(LETTERS, 0.5f), "b");
    EXPECT_EQ(GetRandomElement(LETTERS, 1.f), "c") << "1 occurs";
    const std::vector scores{1, 0, 3};
    EXPECT_EQ(GetRandomElement(LETTERS, scores, 0), "a");
    EXPECT_EQ(GetRandomElement(LETTERS, scores, 0.25f), "c");
    EXPECT_EQ(GetRandomElement(LETTERS, scores, 1), "c");
    EXPECT_THROW(GetRandomElement(LETTERS, std::vector{INT32_MAX, 1, 1}, 0), std::overflow_error);
    EXPECT_THROW(GetRandomElement(std::vector<int>(), 0.5f), std::out_of_range);
    EXPECT_THROW(GetRandomElement(std::vector<int>(), {}, 0.5f), std::out_of_range);

    std::vector<int> numbers;
    EXPECT_EQ(PopRandomElement(numbers, 0.5f), 0);
    numbers = {7};
    EXPECT_EQ(PopRandomElement(numbers, 1), 7);
    EXPECT_TRUE(numbers.empty());
    EXPECT_THROW(Pop(numbers), std::out_of_range);
    EXPECT_THROW(PopFront(numbers), std::out_of_range);
    EXPECT_THROW(Last(numbers), std::out_of_range);
}

TEST(Lists, ShufflingDrawsOnceForEachPlace)
{
    std::vector numbers{1, 2, 3, 4};
    int draws = 0;
    Reshuffle(numbers, [&] { return ++draws, 0.f; });
    EXPECT_EQ(numbers, (std::vector{1, 2, 3, 4}));
    EXPECT_EQ(draws, 4);
    Reshuffle(numbers, [] { return 1.f; });
    EXPECT_EQ(numbers, (std::vector{4, 1, 2, 3}));
    engine::World world;
    Reshuffle(numbers);
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, (std::vector{1, 2, 3, 4}));
}

TEST(Lists, SortByAKey)
{
    std::vector<int64_t> numbers{-2, 10, 3};
    SortDescending(numbers, [](int64_t number) { return number; });
    EXPECT_EQ(numbers, (std::vector<int64_t>{10, 3, -2}));

    const float none = std::numeric_limits<float>::quiet_NaN();
    std::vector<std::pair<int, float>> cars{{1, 5}, {2, none}, {3, 1}, {4, 5}, {5, none}};
    auto places = [&] { return ConvertList(cars, [](const auto& car) { return car.first; }); };
    SortAscending(cars, &std::pair<int, float>::second);
    EXPECT_EQ(places(), (std::vector{2, 5, 3, 1, 4})) << "equal keys keep their order";
    SortDescending(cars, &std::pair<int, float>::second);
    EXPECT_EQ(places(), (std::vector{1, 4, 3, 2, 5}));
    EXPECT_EQ(GetMax(cars, &std::pair<int, float>::second).first, 1);
    EXPECT_EQ(GetMin(cars, &std::pair<int, float>::second).first, 2);

    std::vector<std::shared_ptr<std::string>> names;
    for (const char* name : {"zebra", "Émile", "apple", "Fred", "Zoe"}) names.push_back(std::make_shared<std::string>(name));
    SortAscending(names, [](const auto& name) { return *name; });
    EXPECT_EQ(ConvertList(names, [](const auto& name) { return *name; }),
              (std::vector<std::string>{"apple", "Émile", "Fred", "zebra", "Zoe"}));
}

TEST(Lists, FindTheNearestComponent)
{
    engine::World world;
    std::vector<engine::Ref<engine::Transform>> places;
    EXPECT_FALSE(GetClosest(places, {}));
    for (const float x : {1.f, -1.f, 5.f, -5.f}) {
        places.push_back(&world.Create("place").GetTransform());
        places.back()->SetPosition({x, 0, 0});
    }
    EXPECT_EQ(GetClosest(places, {}), places[0]);
    EXPECT_EQ(GetFarthest(places, {}), places[2]);
    EXPECT_EQ(GetClosest(places, {}, [&](const auto& place) { return place->Position().x < -1; }), places[3]);
    EXPECT_FALSE(GetClosest(places, {}, [](const auto&) { return false; }));
}

TEST(Lists, KeysWithValues)
{
    ValueSortableList<std::string, int> list;
    list.AddEntry("k", 1);
    list.AddEntry("j", 2);
    list.Set("k", 3);
    EXPECT_EQ(list, (std::vector<std::pair<std::string, int>>{{"j", 2}, {"k", 3}}));
    list.AddEntry("j", 1);
    list.SortByValue();
    EXPECT_EQ(list.Get("j"), 1) << "the first of two";
    EXPECT_FALSE(list.ContainsKey("x"));
    EXPECT_THROW(list.Get("x"), std::out_of_range);
}

}
