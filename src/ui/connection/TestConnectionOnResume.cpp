/*
 * Has the server controller test the connection when the application resumes; a pause, or having
 * no controller, does nothing.
 */
#include "ui/connection/TestConnectionOnResume.h"
#include "engine/core/Describe.h"
#include "server/ServerController.h"

namespace ZT {

void TestConnectionOnResume::OnApplicationPause(bool paused)
{
    if (!paused && ServerController::Instance()) ServerController::Instance()->TestConnection();
}

const bool TestConnectionOnResume::g_described = engine::Describe<TestConnectionOnResume>("ZT.TestConnectionOnResume");

}
