#include "foundation/maths/IntRange.h"
#include "foundation/maths/LinearKeyValueGraph.h"
#include <gtest/gtest.h>

namespace ZT {

TEST(IntRange, MapsAFractionOntoWholeNumbers)
{
    const IntRange range{10, 20};
    EXPECT_EQ(range.GetValue(0.55f), 15);
    EXPECT_EQ(range.GetValue(5, 0), 10) << "no levels at all";
    EXPECT_EQ(range.GetValue(30, 20), 20);
    EXPECT_EQ((IntRange{-3, 0}.GetValue(0.5f)), -2) << "rounded down";
}

TEST(LinearKeyValueGraph, FollowsItsLinesBothWays)
{
    const LinearKeyValueGraph graph{{{0, 100}, {1, 200}, {3, 400}}};
    EXPECT_EQ(graph.Evaluate(2), 300);
    EXPECT_EQ(graph.Evaluate(-1), 0) << "goes on along the first line";
    EXPECT_EQ(graph.Evaluate(9), 400);
    EXPECT_EQ(graph.CalculateKey(390), 2) << "without the fraction";
    EXPECT_EQ(graph.CalculateKey(500), 3);
    EXPECT_EQ(LinearKeyValueGraph().Evaluate(1), 0);
    EXPECT_EQ((LinearKeyValueGraph{{{2, 7}}}.Evaluate(0)), 7);
}

}
