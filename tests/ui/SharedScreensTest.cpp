// The dialog and the top bar that all screens share, as they are in the game.
#include "../player/Player.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/pointer/Pointer.h"
#include "foundation/text/LocalizationInit.h"
#include "player/PlayerResources.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"
#include "ui/shared/TopBar.h"
#include <gtest/gtest.h>

using engine::SceneObject;
using eDialogType = ConfirmationDialog::eDialogType;

namespace {

// The order of the members matters. Place() runs while m_screens is set up and builds the screens,
// and only after that can m_dialog and m_shown find theirs. It uses m_world, which Player as the
// base has made by then.
struct Shared : Player {
    ZT::FEScreenManager& Place()
    {
        m_world.Create("Texts").Add<ZT::LocalizationInit>();
        for (const char* part : {"ScreenManager", "FlowController", "Screens/ConfirmationDialog", "Screens/TopBar"})
            m_world.Instantiate(std::string("Frontend/") + part);
        // The new objects get two steps to start before the manager is asked for.
        Step(2);
        return *ZT::FEScreenManager::Instance();
    }
    void Step(int frames = 10)
    {
        // Ten steps of 0.03 s are 0.3 s, time enough for the dialog to come or go.
        for (int i = 0; i < frames; ++i) m_world.Step(0.03);
    }
    bool IsAsked() const { return m_screens.IsAtScreen("ConfirmationDialog"); }
    ZT::FEScreenManager& m_screens = Place();
    ConfirmationDialog& m_dialog = *ConfirmationDialog::Instance();
    ZT::Variables& m_shown = *m_dialog.Get<ZT::Variables>();
    std::string m_answers;
    // Adds one letter for each answer, so a second answer to the same question would show as "yy"
    // or "yn". It holds this, so the dialog must not call it after the test's world is gone.
    ConfirmationDialog::Callback m_note = [this](bool yes) { m_answers += yes ? 'y' : 'n'; };
};

}

TEST(ConfirmationDialog, AnswersOnce)
{
    Shared game;
    game.m_dialog.Init(eDialogType::DEFAULT, "TEXT_Store", "TEXT_StoreInactive", "TEXT_Yes", "TEXT_No", "overlay", game.m_note);
    game.Step();
    ASSERT_TRUE(game.IsAsked());
    EXPECT_EQ(game.m_shown.GetString("yes_option"), "YES");
    SceneObject& yes = *game.m_screens.FindLayer("ConfirmationDialogLayer")->Owner().FindBelow("Yes");
    engine::Pointer().Click(yes);
    // The second click and the No after closing come too late: a question takes one answer and
    // ignores the rest.
    engine::Pointer().Click(yes);
    game.Step();
    game.m_dialog.OnNoClicked();
    EXPECT_EQ(game.m_answers, "y");
    EXPECT_FALSE(game.IsAsked());

    // Asks with the given text for No, presses Escape and gives the answers that came. Escape
    // counts as No, but only if there is a No button.
    const auto back = [&](const char* no) {
        game.m_answers.clear();
        game.m_dialog.Init(eDialogType::ADVERT_PREFS, "", "", "Sure", no, "game", game.m_note);
        game.Step();
        engine::Pointer::PressKey(engine::eKey::Escape);
        game.Step();
        return game.m_answers;
    };
    EXPECT_EQ(back("Never"), "n");
    EXPECT_EQ(game.m_shown.GetString("no_option"), "Never") << "as it was given";
    EXPECT_EQ(back(""), "") << "only one button";
    // The question is still open after the Escape that did nothing. Closing it this way must not
    // give an answer either.
    game.m_dialog.Close();
    game.Step();
    EXPECT_EQ(game.m_answers, "");
    game.m_dialog.Init(eDialogType::DEFAULT, "", "", "TEXT_OK", "", "game", game.m_note);
    game.Step();
    engine::Pointer::PressKey(engine::eKey::Escape);
    game.Step();
    EXPECT_EQ(game.m_answers, "") << "there is nothing to go back to";
    EXPECT_TRUE(game.IsAsked());
    EXPECT_EQ(game.m_world.GetLog().Count(engine::eLog::Error), 0);
}

TEST(ConfirmationDialog, AsksForGems)
{
    Shared game;
    // A price of 0 is answered with yes inside the call, without a step and without showing the
    // dialog.
    game.m_dialog.InitGems("", "", 0, "overlay", game.m_note);
    EXPECT_EQ(game.m_answers, "y") << "nothing to pay";
    PlayerData::GetResources()->_SetResource(eResourceType::gems, 540);
    game.m_dialog.InitGems("TEXT_Store", "", 50, "overlay", game.m_note);
    game.Step();
    EXPECT_TRUE(game.IsAsked());
    SceneObject& popup = *game.m_screens.FindLayer("ConfirmationDialogLayer")->Owner().Find("Popup");
    EXPECT_EQ(popup.FindBelow("Yes")->Find("Face/Label")->Get<engine::Label>()->Text(), "50");
    EXPECT_FALSE(popup.FindBelow("No")->IsActive());
    EXPECT_EQ(game.m_shown.GetInt("gems_balance"), 540);
    EXPECT_TRUE(game.m_shown.GetBool("has_gems_button") && !game.m_shown.GetBool("has_no_button"));
    // This is still the "y" of the free question. Having 540 gems for a price of 50 doesn't answer
    // for the player.
    EXPECT_EQ(game.m_answers, "y");
}

TEST(TopBar, FollowsThePlayerWhileItShows)
{
    Shared game;
    TopBar& bar = *TopBar::Instance();
    ZT::Variables& shown = *bar.Get<ZT::Variables>();
    PlayerResources& resources = *PlayerData::GetResources();
    ZT::FELayer& layer = *bar.Get<ZT::FELayer>();
    resources._SetResource(eResourceType::cash, 100);
    // The bar isn't shown yet, so it doesn't listen to the resources and has no value for cash.
    EXPECT_FALSE(shown.ContainsVariableId("cash"));
    layer.TransitionIn();
    EXPECT_EQ(shown.GetInt("cash"), 100);
    resources._SetResource(eResourceType::cash, 200);
    EXPECT_EQ(shown.GetInt("cash"), 200);
    // A share of the most that fits, not a number up to 100.
    EXPECT_FLOAT_EQ(shown.GetFloat("cash_percent"), 200.0f / shown.GetFloat("cash_max"));

    int backs = 0;
    bar.SetBackAction([&] { ++backs; });
    bar.OnBackClicked();
    // The action is used up by the first click, so the second finds none and backs stays at 1.
    bar.OnBackClicked();
    EXPECT_EQ(backs, 1);

    layer.TransitionOut();
    resources._SetResource(eResourceType::cash, 300);
    // The player has 300 now, but a bar on its way out has stopped listening and keeps the last
    // value it showed.
    EXPECT_EQ(shown.GetInt("cash"), 200);
}
