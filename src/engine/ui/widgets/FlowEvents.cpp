#include "engine/ui/widgets/FlowEvents.h"
#include "engine/core/WorldLocal.h"

namespace engine {

static const WorldLocal<FlowEvents::Sender> g_sender;

void FlowEvents::SetSender(Sender sender) { *g_sender = std::move(sender); }

void FlowEvents::Send(SceneObject& source, const std::string& event)
{
    const Sender sender = *g_sender; // it may replace itself
    if (sender && !event.empty()) sender(source, event);
}

}
