#include "player/PlayerTutorial.h"
#include "foundation/serialiser/DictReader.h"
#include "server/requests/AccountRequests.h"
#include "server/ServerTransactionController.h"

PlayerTutorial::PlayerTutorial()
{
    ServerTransactionController::RegisterResponse("setPlayerTutorial", {this, &PlayerTutorial::SetPlayerTutorial});
}

void PlayerTutorial::Destroy()
{
    ServerTransactionController::UnregisterResponse("setPlayerTutorial", {this, &PlayerTutorial::SetPlayerTutorial});
}

void PlayerTutorial::SetPlayerTutorial(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    reader.Serialise("tutorial_bits", m_tutorial);
}

void PlayerTutorial::SetTutorialDone(eLesson lesson)
{
    if (IsLessonDone(lesson)) return;
    std::make_shared<CompleteTutorialLessonLogic>(lesson)->Submit();
    m_tutorial.Set(int(lesson), true);
}
