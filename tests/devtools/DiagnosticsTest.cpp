// The small tools: tables, the frame counter, who drove where.
#include "../server/Shown.h"
#include "devtools/diagnostics/CSVWriter.h"
#include "devtools/diagnostics/DebugFpsCounter.h"
#include "devtools/diagnostics/LicensedCarTracker.h"
#include "devtools/spare/TestTransaction.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/World.h"
#include <gtest/gtest.h>

using engine::World;

TEST(CSVWriter, FillsTheLastRow)
{
    CSVWriter table;
    table.SetHeadings({"A", "B"});
    // A is never set in this row, which leaves an empty cell before the comma.
    table.SetColumn("B", 5);
    table.NewRow();
    EXPECT_EQ(table.ToText(), "A, B\n, 5\n\n");
    // Fills the columns from 0 on. Column 2 has no heading, which is allowed by number, but not by
    // name, as the last check shows.
    table.SetColumns<std::string>(0, {"x", "y"});
    table.SetColumn(2, 7);
    EXPECT_EQ(table.ToText(), "A, B\n, 5\nx, y, 7\n");
    // Drops the row x, y, 7, so the next values take its place instead of following it.
    table.DeleteRow();
    table.SetRow<float>({1.5f, 12345678, 1e-7f});
    EXPECT_EQ(table.ToText(), "A, B\n, 5\n1.5, 1.234568e+07, 1e-07\n");
    EXPECT_THROW(table.SetColumn("C", 1), std::invalid_argument);
}

TEST(DebugFpsCounter, ShowsTheMeanOfWhatItKnows)
{
    World world;
    auto& counter = world.Create("Counter").Add<ZT::DebugFpsCounter>(); // its first sample knows no frame
    // The rates are averaged, not the times: (60.5 + 60.5 + 30.5) / 3 = 50.5, which is cut to 50.
    // The mean time would give about 45.
    for (const double rate : {60.5, 60.5, 30.5}) counter.AddSample(1 / rate);
    EXPECT_EQ(counter.Text(), "50");
    // Fifteen samples are enough to push out the old ones. 7.5 is cut, not rounded, and padded to
    // two digits.
    for (int i = 0; i < 15; ++i) counter.AddSample(1 / 7.5);
    EXPECT_EQ(counter.Text(), "07");
    for (int i = 0; i < 15; ++i) counter.AddSample(2);
    EXPECT_EQ(counter.Text(), "00") << "slower than a frame a second";
}

TEST(LicensedCarTracker, ListsEachCarOnceInAStage)
{
    World world({.content = engine::ProjectFolder() + "/content"});
    auto& tracker = world.Create("Tracker").Add<LicensedCarTracker>();
    const auto drive = [&] {
        // Made inactive, so that the car has its name before it is switched on and can be noted.
        engine::SceneObject& car = world.Create("Car", nullptr, false);
        car.Add<LicensedCar>().m_carName = "Comet";
        car.SetActive(true);
        return engine::Ref<engine::SceneObject>(&car);
    };
    // No stage has begun, so this car must leave no trace in the three stages counted below.
    world.DestroyNow(*drive()); // before the first stage
    StageNotes::Current().NewStage("Wave 0", false);
    // Two cars of the same name make one entry.
    const auto first = drive(), second = drive();
    StageNotes::Current().NewStage("Environment", true);
    world.DestroyNow(*first);
    world.DestroyNow(*second);
    // This car is still in the world when Wave 1 begins, yet it must not be listed there.
    drive();
    StageNotes::Current().NewStage("Wave 1", false);
    ASSERT_EQ(tracker.Stages().size(), 3u);
    EXPECT_EQ(tracker.Stages()[0].m_carsUsed, std::vector<std::string>{"Comet"});
    EXPECT_EQ(tracker.Stages()[1].m_carsUsed, std::vector<std::string>{"Comet"});
    EXPECT_TRUE(tracker.Stages()[2].m_carsUsed.empty()) << "who stands around doesn't drive on";
}

TEST(TestTransaction, CarriesSomething)
{
    World world;
    Shown<ZT::TestTransaction> request;
    EXPECT_TRUE(request.IsOrderDependent());
    EXPECT_EQ(request.Body()["somedata"].ToText(), "Some data for you");
}
