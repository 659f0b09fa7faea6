#pragma once
// A game that a test plays by the pointer alone. Every picture that it saves lies under build/pictures.
//
//     PlayedGame game;
//     ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
//     ASSERT_TRUE(game.Press("Campaign")) << game.Where();
//     ASSERT_TRUE(game.WaitFor("CampaignScreen")) << game.Where();
#include "app/GameRun.h"
#include <string>

class PlayedGame : public GameRun {
public:
    // Without a folder the player is gone with the game. Long waits go faster when nothing is drawn.
    explicit PlayedGame(const std::string& playerFolder = {}, engine::ePicture picture = engine::ePicture::OffScreen, int width = 540,
                        int height = 960, ePlayer newPlayer = ePlayer::KnowsTheGame);

    void DrawWell(); // as on a strong machine; to be called at the start, for pictures that somebody looks at

    // A button or a tab, by its name or by "Screen/Name" with any object above it. Waits until it can be reached; false when it never can.
    bool Press(const std::string& path, double patience = 20);
    bool Hammer(const std::string& path);                          // three quick presses, of somebody who can't wait
    bool WaitFor(const std::string& screen, double patience = 60); // until it is the top one and nothing moves
    bool Settle(double patience = 120);                            // until the player is in, all requests are answered and nothing moves
    // Swaps tiles, taps bombs and fires heroes until the battle's screen is gone; false when it never ends.
    bool Fight(double patience = 600);
    static void MakeMove();    // one of them
    void Rest(double seconds); // real time, also hours of it
    static bool IsQuiet();     // the server has answered everything
    void Save(const std::string& name);
    std::string Where() const; // for the message of a test that fails
    int Errors() const { return const_cast<PlayedGame*>(this)->GetWorld().Errors(); }

private:
    engine::Ref<engine::SceneObject> FindButton(const std::string& path, double patience);
};

// The folder of a player who comes back: for several games, one after the other. It is gone with the test.
struct KeptPlayer {
    KeptPlayer();
    ~KeptPlayer();
    KeptPlayer(const KeptPlayer&) = delete;
    std::string m_folder;
};
