#include "server/chat/ChatController.h"
#include "engine/core/Describe.h"

const bool ChatController::g_described = engine::Describe<ChatController>("ChatController");
