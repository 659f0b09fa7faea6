#include "player/PlayerTutorial.h"
#include "foundation/serialiser/DictReader.h"
#include "player/OwnRequests.h"

PlayerTutorial::PlayerTutorial() { Handle("setPlayerTutorial", &PlayerTutorial::SetPlayerTutorial); }

void PlayerTutorial::SetPlayerTutorial(ZT::DictReader& reader) { reader.Serialise("tutorial_bits", m_tutorial); }

void PlayerTutorial::SetTutorialDone(eLesson lesson)
{
    if (IsLessonDone(lesson)) return;
    std::make_shared<CompleteTutorialLessonLogic>(lesson)->Submit();
    m_tutorial.Set(int(lesson), true);
}
