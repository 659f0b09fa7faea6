/*
 * Accepts the attribution calls on the desktop and sends nothing; all but Initialise leave a note.
 */
#include "platform/clients/IAttribution.h"

namespace {

class DesktopAttribution : public IAttribution {
public:
    void Initialise(const std::string&, const std::string&, engine::Ref<OrvaneAnalyticsAttributionEventBridge>) override {}
    void Start() override { Note("started"); }
    void SetCustomerUserId(const std::string&) override { Note("user id"); }
    // Only the event's name is noted; its parameters are dropped.
    void SendEvent(const std::string& name, const Texts&) override { Note("event " + name); }

private:
    static void Note(std::string_view call) { NoteCall("Attribution", call); }
};

}

std::shared_ptr<IAttribution> IAttribution::MakeForDesktop() { return std::make_shared<DesktopAttribution>(); }
