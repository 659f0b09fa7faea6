#include "engine/core/Json.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/serialiser/DictWriter.h"
#include "gamedata/MultiCollection.h"
#include <gtest/gtest.h>

using enum eResourceType;

static ResourceCollection Read(const char* json)
{
    ZT::DictReader reader(json);
    ResourceCollection collection;
    collection.SetResource(xp, 1);
    collection.Serialise(reader);
    return collection;
}

template <class T> static std::string Write(T collection)
{
    ZT::DictWriter writer;
    collection.Serialise(writer);
    return writer.ToJSON();
}

TEST(ResourceCollection, KeepsTheOrderOfItsItems)
{
    EXPECT_EQ(Write(Read(R"({"metal": 5, "cash": 2, "a1_1": 3})")), R"({"metal":5,"cash":2,"a1_1":3})");
    for (const char* wrong : {R"({"gold": 5})", R"({"Cash": 5})", R"({"NUM": 5})", R"({"1": 5})", R"({"cash": "5"})", R"({"cash": null})"})
        EXPECT_THROW(Read(wrong), engine::ValueError) << wrong;
}

TEST(ResourceCollection, AddsAndTakesAway)
{
    ResourceCollection cost = Read(R"({"cash": 5, "gems": 2})");
    cost.AddResource(cash, 3);
    cost.RemoveResources(Read(R"({"gems": 2, "metal": 40})"));
    EXPECT_EQ(Write(cost), R"({"cash":8,"gems":0,"metal":-40})");
    EXPECT_TRUE(cost.HasResource(gems)) << "an item of 0 stays";
    EXPECT_EQ(cost.GetResourceCost(keys), 0);
    cost.SetResource(cash, 100);
    EXPECT_EQ(cost.GetResourceCost(cash), 8) << "the first of a kind counts";
    ResourceCollection negative;
    negative.CopyNegative(cost);
    EXPECT_EQ(negative.GetResourceCost(metal), 40);
}

TEST(MultiCollection, HoldsResourcesAndEquipment)
{
    MultiCollection cost;
    cost.SetResource(cash, 5);
    cost.SetResource(cash, 3);
    cost.AddEquipment("helmet", 1);
    cost.AddEquipment("gloves", 1);
    cost.AddEquipment("helmet", 2);
    EXPECT_EQ(cost.GetResourceCollection().GetResourceCost(cash), 8);
    const std::string json = Write(cost);
    EXPECT_EQ(json, R"({"resources":{"cash":3},"equipment":{"helmet":3,"gloves":1}})");
    ZT::DictReader reader(json);
    cost.Serialise(reader);
    EXPECT_EQ(Write(cost), json);
}
