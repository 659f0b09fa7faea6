// Screens that the server describes, and what explains itself on them.
#include "Diary.h"
#include "engine/core/Json.h"
#include "engine/graph/Graph.h"
#include "engine/ui/pointer/EventSystem.h"
#include "server/buckets/ServerDataBucketController.h"
#include "ui/dd/Variables.h"
#include "ui/shared/GenericScreenTemplate.h"
#include "ui/shared/PopupDescriptionWidget.h"
#include <gtest/gtest.h>

namespace ZT {

// Opens a screen from JSON and checks which value wins where several sources give the same one,
// then watches a popup while the selection changes. Buckets need their data before Init, which
// returns false and logs an error when one of those named can't be found. The popup is led through
// the event system, with a frame after each change so that it can react.
TEST(MailScreen, ShowsDefaultsThenBucketsThenItsOwnValues)
{
    ScreenWorld world("Mail");
    GenericScreenTemplate& screen = *world.m_world.Find<GenericScreenTemplate>();
    const Variables& shown = *screen.Get<Variables>();
    ServerDataBucketController& buckets = *ServerDataBucketController::Instance();
    buckets.GetOrCreateBucket("first")->SetData(-1, engine::ReadJson(R"({"hero": "Ada", "count": 1, "secret": 5})"));
    buckets.GetOrCreateBucket("second")->SetData(-1, engine::ReadJson(R"({"count": 2})"));
    const auto open = [&](const char* json) { return screen.Init(GenericScreenData::Read(engine::ReadJson(json))); };

    EXPECT_TRUE(open(R"({"_screen": "MailScreen", "_buckets": ["first", "second"], "hero": "Grace"})"));
    // "first" says Ada and 1, "second" replaces the count with 2, and the screen's own JSON
    // replaces the hero with Grace. The title is in none of them, so it is the default.
    EXPECT_EQ(shown.GetString("title") + " " + shown.GetString("hero") + " " + shown.GetString("count"), "News Grace 2");
    // Being in a bucket is not enough to reach the screen.
    EXPECT_FALSE(shown.ContainsVariableId("secret"));
    EXPECT_EQ(screen.Get<engine::Graph>()->FindVariable("hero")->Get().ToText(), "Grace");
    EXPECT_EQ(world.Errors(), "");

    EXPECT_FALSE(open(R"({"_screen": "MailScreen", "_buckets": ["third"]})"));
    EXPECT_EQ(world.Errors(), "Failed to find bucket needed for mail screen MailScreen - third");
}

TEST(PopupDescription, ClosesWhenSomethingElseIsSelected)
{
    ScreenWorld world("Mail");
    engine::SceneObject& screen = *world.m_world.FindObject("MailScreen");
    engine::EventSystem& events = *world.Manager().Get<engine::EventSystem>();
    const engine::Ref<engine::SceneObject> popup = screen.Find("Popup");
    // The start of the screen's transition must put the popup to sleep, so it is opened explicitly
    // below.
    popup->Send("OnTransitionInStarted");
    EXPECT_FALSE(popup->IsActive());
    events.Select(screen.Find("Help"));
    popup->Get<PopupDescriptionWidget>()->OnShow();
    for (const char* name : {"Help", "Popup/Inside", "Other"}) {
        events.Select(screen.Find(name));
        world.Step();
        EXPECT_TRUE(popup->IsActive()) << name;
    }
    // With nothing selected at all, the popup has to close within one frame.
    events.Select(nullptr);
    world.Step();
    EXPECT_FALSE(popup->IsActive());
}

}
