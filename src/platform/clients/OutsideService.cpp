#include "platform/clients/OutsideService.h"
#include "foundation/Debug.h"

void NoteCall(std::string_view service, std::string_view call) { Debug::LogFormat("{}: {}", service, call); }
