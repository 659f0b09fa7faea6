#pragma once
// Somebody who has never seen the game. He looks at the screen and does what the hand shows him; where none does he plays a battle as he
// can, and else presses what shines.
#include "PlayedGame.h"
#include "player/PlayerTutorial.h"
#include <string>
#include <vector>

class Newcomer : public PlayedGame {
public:
    explicit Newcomer(const std::string& playerFolder = {}, engine::ePicture picture = engine::ePicture::None)
        : PlayedGame(playerFolder, std::getenv("LESSON_PICTURES") ? engine::ePicture::OffScreen : picture, 540, 960, ePlayer::Newcomer)
    {
    }
    bool Learn(const std::function<bool()>& isReached, double patience = 600);
    static bool IsDone(PlayerTutorial::eLesson lesson);
    std::vector<std::string> m_told;                       // each message, talk and screen that he has met, in that order
    std::string Told() const;                              // the last of them
    bool m_savesPictures = std::getenv("LESSON_PICTURES"); // of each message

private:
    void Act();
    void FollowHand();
    void PressWhatShines();
    void Note(const std::string& told);
    int m_tapsInVain = 0;
};
