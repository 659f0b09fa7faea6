/*
 * Plays the cloud suite on the desktop: most calls leave a note or do nothing, and the two that
 * take a callback answer through the world's queue, so callers can follow their usual order of
 * steps.
 */
#include "platform/clients/ICloudSuite.h"
#include "engine/core/World.h"

namespace {

class DesktopCloudSuite : public ICloudSuite {
public:
    void CheckDependencies(engine::Action<DependencyStatus> onAnswer) override
    {
        // Posted rather than called here; the action is captured by value because it must outlive
        // this call.
        engine::World::Current().Post([onAnswer] { onAnswer(DependencyStatus::Available); });
    }
    void SetVerbose(bool) override {}
    void LogEvent(const std::string& name, const engine::Value&) override { Note("event " + name); }
    void SetUserProperty(const std::string& name, const std::string&) override { Note("user property " + name); }
    void SetUserId(const std::string&) override { Note("user id"); }
    void SetCurrentScreen(const std::string& name) override { Note("screen " + name); }
    void FetchConfig(double, engine::Action<> onEnd) override
    {
        engine::World::Current().Post([onEnd] { onEnd(); });
    }
    void ActivateConfig() override {}
    // Stays empty even after a fetch, so callers need their own defaults.
    Data Config() const override { return {}; }
    void RegisterForToken() override { Note("messages asked for; there are none here"); }

private:
    static void Note(std::string_view call) { NoteCall("Cloud suite", call); }
};

}

std::shared_ptr<ICloudSuite> ICloudSuite::MakeForDesktop() { return std::make_shared<DesktopCloudSuite>(); }
