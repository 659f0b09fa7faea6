#include "platform/clients/IProductAnalytics.h"

namespace {

class DesktopProductAnalytics : public IProductAnalytics {
public:
    void Initialise(const std::string&, bool) override { Note("started"); }
    void SetUserId(const std::string&) override { Note("user id"); }
    void StartSession() override { Note("session started"); }
    void EndSession() override { Note("session ended"); }
    void LogEvent(const std::string& name, const engine::Value&) override { Note("event " + name); }
    void LogRevenue(double) override { Note("revenue"); }
    void SetUserProperties(const engine::Value&) override { Note("user properties"); }

private:
    static void Note(std::string_view call) { NoteCall("Product analytics", call); }
};

}

std::shared_ptr<IProductAnalytics> IProductAnalytics::MakeForDesktop() { return std::make_shared<DesktopProductAnalytics>(); }
