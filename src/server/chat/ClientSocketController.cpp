/*
 * Describes ClientSocketController to the engine under its name, and nothing more.
 */
#include "server/chat/ClientSocketController.h"
#include "engine/core/Describe.h"

const bool ClientSocketController::g_described = engine::Describe<ClientSocketController>("ClientSocketController");
