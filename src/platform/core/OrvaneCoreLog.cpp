// The log, the way back to the main thread, and how the class begins.
#include "engine/core/Describe.h"
#include "engine/picture/Texture.h"
#include "foundation/CallStack.h"
#include "foundation/Debug.h"
#include "platform/core/OrvaneCore.h"
#include <fmt/format.h>
#include <malloc.h>

using engine::World;

// Other threads may not look at the world, so their calls follow on its own.
static bool IsOwnThread() { return World::Current().IsOwnThread(); }

// ExecuteActions waits for the end of a frame before it touches its queue, so no queued action
// runs inside Awake.
void OrvaneCore::Awake()
{
    StartTask(ExecuteActions());
    ReadDeviceFacts();
}

// Listeners are called on the world's thread only. A call from another thread posts itself with
// copies of both arguments, since the caller's own may be gone by then. Muted channels still raise
// the event, with false as its last argument, and leave the decision to the listener.
void OrvaneCore::Log(const std::string& sOutput, const Channels& channels)
{
    if (!IsOwnThread()) return World::Current().Post([=] { Log(sOutput, channels); });
    (*LogEvent)(sOutput, channels, IsAnyLogChannelActive(channels));
}

void OrvaneCore::LogWarning(const std::string& sOutput, const Channels& channels)
{
    if (!IsOwnThread()) return World::Current().Post([=] { LogWarning(sOutput, channels); });
    (*LogWarningEvent)(sOutput, channels, IsAnyLogChannelActive(channels));
}

// Works as Log does, but also writes to Debug when one of the channels is active.
void OrvaneCore::LogError(const std::string& sOutput, const Channels& channels)
{
    if (!IsOwnThread()) return World::Current().Post([=] { LogError(sOutput, channels); });
    // Asked once for both uses below, as the question can itself add an unknown channel.
    const bool isActive = IsAnyLogChannelActive(channels);
    (*LogErrorEvent)(sOutput, channels, isActive);
    if (isActive) Debug::LogError(sOutput);
}

// The exception may not outlive the call, so from another thread only its text travels and
// listeners get a std::runtime_error instead of the original type. The stack trace is then that of
// the posted call, not of the place that logged.
void OrvaneCore::LogException(const std::exception& exception, const Channels& channels)
{
    if (!IsOwnThread())
        return World::Current().Post(
            [channels, text = std::string(exception.what())] { LogException(std::runtime_error(text), channels); });
    const bool isActive = IsAnyLogChannelActive(channels);
    (*LogExceptionEvent)(exception, channels, isActive);
    if (isActive) Debug::LogError(GetStackTrace(exception.what()));
}

// The trace is taken before LogWarning may move to the world's thread, so it shows the caller's
// own stack.
void OrvaneCore::LogStackTrace(const std::string& sTitle, const Channels& channels) { LogWarning(GetStackTrace(sTitle), channels); }

// Title "T" with functions a and b gives three lines with bNewLines, and "Ta:::b:::" without. The
// result is also kept in g_sStackTrace.
std::string OrvaneCore::GetStackTrace(const std::string& sTitle, bool bNewLines)
{
    std::string text = sTitle;
    if (!text.empty() && bNewLines) text += '\n';
    for (const std::string& function : ZT::CallStack()) text.append(function).append(bNewLines ? "\n" : ":::");
    return *g_sStackTrace = text;
}

// The pointer leads into m_logChannels itself. Use it at once, because SetLogChannelStatus may
// append to that list.
OrvaneCore::LogChannel* OrvaneCore::FindLogChannel(const std::string& sName)
{
    const auto found = std::ranges::find(m_logChannels, sName, &LogChannel::m_sName);
    return found == m_logChannels.end() ? nullptr : &*found;
}

void OrvaneCore::SetLogChannelStatus(const std::string& sName, bool bActive)
{
    // Asks Exists and not Get, so that touching a channel doesn't make the instance. Without one
    // the status is dropped.
    if (!Exists()) return;
    if (LogChannel* channel = Get()->FindLogChannel(sName))
        channel->m_bActive = bActive;
    else
        Get()->m_logChannels.push_back({sName, bActive});
}

// Stops at the first active channel, so names after it aren't looked at. An unknown name is added
// as active and answers yes: with "A" muted and "B" unknown, B joins the list and the result is
// true.
bool OrvaneCore::IsAnyLogChannelActive(const Channels& channels)
{
    // Before there is an instance everything counts as active, so that early errors still reach
    // Debug.
    if (!Exists()) return true;
    if (channels.empty()) return IsAnyLogChannelActive({k_sDefaultChannel});
    for (const std::string& name : channels) {
        const LogChannel* channel = Get()->FindLogChannel(name);
        if (!channel) SetLogChannelStatus(name, true);
        // The pointer stays null for a channel that was just added, hence the first test; it also
        // guards the read behind it.
        if (!channel || channel->m_bActive) return true;
    }
    return false;
}

// One line of the memory list. m_kind isn't owned and has to point to a string literal.
struct LoadedThing {
    const char* m_kind;
    std::string m_name; // with the size of a texture
    size_t m_bytes;
};

// Each object and component has a block of its own.
static size_t BlockOf(const engine::Object& object) { return malloc_usable_size(const_cast<void*>(dynamic_cast<const void*>(&object))); }

// Adds the object, then its components as "owner (type)", then the same for each child, down the
// whole tree.
static void AddObjects(std::vector<LoadedThing>& things, const engine::SceneObject& object)
{
    things.push_back({"object", object.Name(), BlockOf(object)});
    for (const auto& component : object.Components())
        things.push_back({"object", fmt::format("{} ({})", object.Name(), component->GetType().Name()), BlockOf(*component)});
    for (const auto& child : object.Children()) AddObjects(things, *child);
}

// Does nothing unless verbose. Assets are listed with the bytes they report themselves, scene
// objects and components with the size of their heap block, so memory that those blocks point to
// isn't counted.
void OrvaneCore::MemLog(const std::string&, bool verbose)
{
    if (!verbose) return;
    std::vector<LoadedThing> things;
    for (const auto& asset : engine::Assets::Loaded()) {
        const auto* texture = dynamic_cast<const engine::Texture*>(asset.get());
        const std::string size = texture ? fmt::format(" dim={}x{}", texture->Width(), texture->Height()) : "";
        things.push_back({texture ? "tex2d" : "object", asset->Path() + size, asset->Bytes()});
    }
    World::Current().ForEachRoot([&](const engine::SceneObject& root) { AddObjects(things, root); });
    // Biggest first; a stable sort keeps things of equal size in the order they were gathered,
    // assets before scene objects.
    std::ranges::stable_sort(things, std::greater(), &LoadedThing::m_bytes);
    Log(fmt::format("MEMLOG objects={}", things.size()));
    size_t total = 0;
    for (size_t i = 0; i < things.size(); ++i) {
        Log(fmt::format("MEMLOG {} {} name={} mem={}", things[i].m_kind, i, things[i].m_name, things[i].m_bytes));
        total += things[i].m_bytes;
    }
    Log(fmt::format("MEMLOG mem={}", total));
}

void OrvaneCore::GlobalBroadcastMessage(std::string_view sMethodName, const engine::Value& parameter)
{
    World::Current().Broadcast(sMethodName, parameter);
}

// An action never runs inside this call, not even on the main thread: it waits in the queue for
// ExecuteActions. If there is no instance, it is dropped.
void OrvaneCore::ExecuteOnMainThread(std::function<void()> action)
{
    if (!IsOwnThread()) return World::Current().Post([action] { ExecuteOnMainThread(action); });
    if (const auto core = Get()) core->m_executeOnMainThread.push_back(std::move(action));
}

// Runs one batch at the end of each frame, in the order the actions were queued.
engine::Task OrvaneCore::ExecuteActions()
{
    while (true) {
        co_await engine::EndOfFrame();
        // Emptying the queue first lets an action queue another one without disturbing the loop
        // below; the new one waits for the next frame.
        const auto batch = std::exchange(m_executeOnMainThread, {});
        for (const std::function<void()>& action : batch) {
            try {
                action();
            } catch (...) {
                // One failing action is reported and the rest of the batch goes on. Uncaught, it
                // would end this task, and later actions would stay in the queue.
                World::Current().Report("an action for the main thread", std::current_exception());
            }
        }
    }
}

using engine::Describe;
// The describing happens as a side effect of initialising the constant. The texts are the outward
// names of the members, so renaming one affects whatever data uses it.
const bool OrvaneCore::LogChannel::g_described = Describe<OrvaneCore::LogChannel>("OrvaneCore.LogChannel")
                                                     .Set<&OrvaneCore::LogChannel::m_sName>("name")
                                                     .Set<&OrvaneCore::LogChannel::m_bActive>("active");
const bool OrvaneCore::DeviceList::g_described =
    Describe<OrvaneCore::DeviceList>("OrvaneCore.DeviceList").Set<&OrvaneCore::DeviceList::m_devices>("devices");
const bool OrvaneCore::GPUList::g_described = Describe<OrvaneCore::GPUList>("OrvaneCore.GPUList").Set<&OrvaneCore::GPUList::m_gpus>("gpus");
const bool OrvaneCore::LanguageGrouping::g_described = Describe<OrvaneCore::LanguageGrouping>("OrvaneCore.LanguageGrouping")
                                                           .Set<&OrvaneCore::LanguageGrouping::m_sName>("name")
                                                           .Set<&OrvaneCore::LanguageGrouping::m_sLanguages>("languages");
// Only the configured lists are described; running state such as m_powerIndex, m_fontMap or the
// open dialog is left out.
const bool OrvaneCore::g_described = Describe<OrvaneCore>("OrvaneCore")
                                         .Set<&OrvaneCore::m_logChannels>("log_channel")
                                         .Set<&OrvaneCore::m_deviceQualityCategories>("device_quality_category")
                                         .Set<&OrvaneCore::m_gpuQualityCategories>("gpu_quality_category")
                                         .Set<&OrvaneCore::m_languageGroupings>("language_grouping");
