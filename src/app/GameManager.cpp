/*
 * Submits the request for a new account and logs that the client is out of date.
 */
#include "app/GameManager.h"
#include "foundation/Debug.h"
#include "server/requests/SessionRequests.h"

void GameManager::CreateNewAccount() { std::make_shared<CreateAccountLogic>()->Submit(); }
void GameManager::LoadUpdateClient() { Debug::LogError("There is a newer version of the game"); }
