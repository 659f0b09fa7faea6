// The player's own licence and settings, changed by the pointer.
#include "app/GameManager.h"
#include "app/NotificationsManager.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Toggle.h"
#include "gamedata/settings/LocalisationParams.h"
#include "localserver/LocalServer.h"
#include "platform/clients/ILocalNotifications.h"
#include "PlayedGame.h"
#include "player/PlayerData.h"
#include "player/PlayerPreferences.h"
#include "server/ServerController.h"
#include "server/ServerTransactionController.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"
#include <atomic>
#include <filesystem>
#include <gtest/gtest.h>

using engine::Pointer;

TEST(Account, HasANameAndAPhoto)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    ASSERT_TRUE(game.Press("Strip/Player")) << game.Where();
    ASSERT_TRUE(game.Press("Licence/Photo")) << game.Where();
    game.Play(0.3);
    const auto photos = game.GetWorld().FindObject("Pictures/List")->GetAllBelow<engine::Toggle>();
    ASSERT_EQ(photos.size(), 42u);
    Pointer().Click(photos[2]->Owner());
    game.Play(0.3);
    ASSERT_TRUE(game.Press("Use")) << game.Where();
    EXPECT_EQ(PlayerData::GetAvatarId(), -4);

    ASSERT_TRUE(game.Press("Licence/Rename")) << game.Where();
    Pointer().Click(game.GetWorld().FindObject("PlayerProfileScreen")->GetBelow<engine::InputField>(true)->Owner());
    game.Play(0.2);
    Pointer::Type("Rook!");
    game.Play(0.2);
    ASSERT_TRUE(game.Press("Keep")) << game.Where();
    ASSERT_TRUE(game.PlayUntil([] { return PlayerData::Instance()->HasSetPlayerName(); }));
    EXPECT_EQ(PlayerData::Instance()->GetPlayerName(), "Rook") << "signs are no letters";
    EXPECT_EQ(game.Errors(), 0);
}

TEST(Account, IsReadByNobodyElse)
{
    using enum std::filesystem::perms;
    const KeptPlayer kept;
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    }
    for (const auto& entry : std::filesystem::recursive_directory_iterator(kept.m_folder))
        if (entry.is_regular_file()) EXPECT_EQ(entry.status().permissions() & (group_all | others_all), none) << entry.path();
}

TEST(Account, KeepsItsSettings)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    ASSERT_TRUE(game.Press("Right/More") && game.Press("Settings")) << game.Where();
    const auto music = game.GetWorld().FindObject("Switches/Music/Slider");
    const engine::Vector2 middle = Pointer::PlaceOf(*music);
    Pointer().Click(middle);
    game.Play(0.3);
    EXPECT_NEAR(PlayerData::GetPreferences()->MusicVolume(), 0.5f, 0.05f);
    EXPECT_FALSE(game.Press("Language/Apply", 1)) << "with one language there is nothing to choose";
    ASSERT_TRUE(game.Press("SettingsScreen/Back")) << game.Where();
    LocalisationParams::Instance()->m_supportedLanguages.push_back("it");
    ASSERT_TRUE(game.Press("Right/More") && game.Press("Settings")) << game.Where();
    EXPECT_NEAR(PlayerData::GetPreferences()->MusicVolume(), 0.5f, 0.05f);
    ASSERT_TRUE(game.Press("Language/Apply")) << game.Where();
    ASSERT_TRUE(game.PlayUntil([] { return !GameRun::IsAtHome(); }) && game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    EXPECT_EQ(game.Errors(), 0);
}

TEST(Account, KeepsNoticesOff)
{
    struct Notices : ILocalNotifications {
        int Schedule(const Configuration&) override { return 1; }
        void Cancel(int) override {}
        void ReportReceived() override {}
    };
    const KeptPlayer kept;
    for (const bool isFirst : {true, false}) {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        ILocalNotifications::Use(std::make_shared<Notices>());
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        ASSERT_TRUE(game.Press("Right/More") && game.Press("Settings")) << game.Where();
        EXPECT_EQ(NotificationsManager::Instance()->AreNotificationsEnabled(), isFirst);
        if (isFirst) Pointer().Click(*game.GetWorld().FindObject("Switches/Notifications/Toggle"));
        game.Play(0.3);
        EXPECT_FALSE(NotificationsManager::Instance()->AreNotificationsEnabled());
    }
}

// The server doesn't find him, or says so: nobody is replaced without his yes, and whoever was here can be found again.
TEST(Account, IsNeverGivenUp)
{
    const KeptPlayer kept;
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        std::atomic<bool> isAnswered = false;
        game.StopServer();
        game.StartServer([&](std::string_view path) {
            return path == "/api/login" && !isAnswered.exchange(true) ? eMishap::AnswerLacksItsItem : eMishap::None;
        });
        bool isReplaced = false;
        ServerTransactionController::SetLogMethod([&](std::string_view label, std::string_view text) {
            isReplaced = isReplaced || (label.ends_with("SendTransaction") && text == "createAccount");
        });
        GameManager::Instance()->RebootPlayer();
        ASSERT_TRUE(game.PlayUntil([&] { return bool(isAnswered); }) && game.Settle() && game.PlayUntil(&GameRun::IsAtHome))
            << game.Where();
        EXPECT_FALSE(isReplaced);
        EXPECT_EQ(PlayerData::GetPlayerId(), 1);
        ServerTransactionController::SetLogMethod({});
        game.StopServer();
        ServerController::Instance()->SetSecretKey("77:nobody");
    }
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    const auto isAtHome = [&](int player) {
        return game.PlayUntil([] { return !GameRun::IsAtHome(); }, 10) && game.PlayUntil(&GameRun::IsAtHome) &&
               PlayerData::GetPlayerId() == player;
    };
    ASSERT_TRUE(game.Press("ConfirmationScreen/OtherYes")) << game.Where();
    ASSERT_TRUE(isAtHome(2)) << game.Where();
    ASSERT_TRUE(game.Press("Right/More") && game.Press("Settings") && game.Press("Rows/OtherPlayer") &&
                game.Press("ConfirmationScreen/Yes"))
        << game.Where();
    ASSERT_TRUE(isAtHome(1)) << game.Where();
    ASSERT_TRUE(game.Press("Right/More") && game.Press("Settings") && game.Press("Rows/OtherPlayer") &&
                game.Press("ConfirmationScreen/Yes"))
        << game.Where();
    ASSERT_TRUE(game.Press("ConfirmationScreen/PreferredNo")) << "that was nobody: " << game.Where();
    ASSERT_TRUE(isAtHome(2)) << game.Where();
}

TEST(Account, IsLeftWithTheBackKey)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const auto back = [&] {
        Pointer::PressKey(engine::eKey::Escape);
        game.Play(1);
    };
    const auto menu = [&] { return bool(game.GetWorld().FindObject("Sides/Menu")); };
    ASSERT_TRUE(game.Press("Right/More") && menu()) << game.Where();
    back();
    EXPECT_FALSE(menu());
    EXPECT_FALSE(game.GetWorld().FindObject("Notice")) << "nobody wants to leave the city";
    ASSERT_TRUE(game.Press("Right/More") && game.Press("Settings") && game.WaitFor("SettingsScreen")) << game.Where();
    back();
    EXPECT_TRUE(GameRun::IsAtHome()) << game.Where();

    ASSERT_TRUE(game.Press("Strip/Player")) << game.Where();
    for (const char* editor : {"Photo", "Rename"}) {
        ASSERT_TRUE(game.Press(std::string("Licence/") + editor)) << game.Where();
        back();
        const auto& shown = *game.GetWorld().FindObject("PlayerProfileScreen")->Get<ZT::Variables>();
        EXPECT_FALSE(shown.GetBool("is_choosing_avatar") || shown.GetBool("is_renaming")) << editor;
        EXPECT_TRUE(ZT::FEScreenManager::Instance()->IsAtScreen("PlayerProfileScreen"));
    }
    back();
    EXPECT_TRUE(GameRun::IsAtHome()) << game.Where();
    EXPECT_EQ(game.Errors(), 0);
}
