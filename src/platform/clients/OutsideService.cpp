#include "platform/clients/OutsideService.h"
#include "engine/core/Log.h"

void NoteCall(std::string_view service, std::string_view call) { engine::LogInfo("{}: {}", service, call); }
