// Marks that scenes for developers may carry. They do nothing by themselves.
#include "engine/core/Component.h"
#include "engine/core/Describe.h"

namespace ZT {

class DebugHud : public engine::Component {
    static const bool g_described;
};
const bool DebugHud::g_described = engine::Describe<DebugHud>("ZT.DebugHud");

class LogEnableDisable : public engine::Component {
    static const bool g_described;
};
const bool LogEnableDisable::g_described = engine::Describe<LogEnableDisable>("ZT.LogEnableDisable");

}

class ServerDebugPanel : public engine::Component {
    static const bool g_described;
};
const bool ServerDebugPanel::g_described = engine::Describe<ServerDebugPanel>("ServerDebugPanel");

class ActorBuffDebugPanel : public engine::Component {
    static const bool g_described;
};
const bool ActorBuffDebugPanel::g_described = engine::Describe<ActorBuffDebugPanel>("ActorBuffDebugPanel");

class InspectorHttpServer : public engine::Component {
    static const bool g_described;
};
const bool InspectorHttpServer::g_described = engine::Describe<InspectorHttpServer>("InspectorHttpServer");
