#include "platform/device/ReplayKitProvider.h"
#include "platform/core/OrvaneCore.h"
#include <fmt/format.h>

using Provider = OrvaneBroadcast::ReplayKitProvider;

void Provider::Note(const std::string& line) const
{
    if (m_replayKitLogging) OrvaneCore::Log("OrvaneBroadcast[ReplayKit]: " + line);
}

bool Provider::Answer(std::string_view question) const
{
    Note(fmt::format("{} = '{}'.", question, HAS_SERVICE ? "True" : "False"));
    return HAS_SERVICE;
}

void Provider::OnFrontWake() { Note("ReplayKit enabled."); }

void Provider::StartRecording(bool)
{
    if (IsAvailable() && !IsRecording()) Note("Start Recording.");
}

void Provider::StopRecording(bool)
{
    if (IsAvailable() && IsRecording()) Note("Stop Recording.");
}

void Provider::DiscardRecording()
{
    if (IsAvailable() && !IsRecording()) Note("Discard Recording.");
}

void Provider::PreviewRecording()
{
    if (IsAvailable() && !IsRecording()) Note("Preview Recording.");
    (*OnShowPreview)(false);
}

void Provider::ShowBroadcastUI(bool bAutoStart)
{
    if (IsAvailable() && !IsRecording() && !IsBroadcasting())
        Note(std::string("Showing native broadcast UI. AutoStart= ") + (bAutoStart ? "True" : "False"));
}

void Provider::StartBroadcast()
{
    if (IsAvailable() && !IsRecording() && !IsBroadcasting()) Note("Starting broadcast");
}

void Provider::StopBroadcast()
{
    if (IsAvailable() && IsBroadcasting()) Note("Stopping broadcast");
}

void Provider::PauseBroadcast()
{
    if (IsAvailable() && IsBroadcasting() && !IsPaused()) Note("Pausing broadcast");
}

void Provider::ResumeBroadcast()
{
    if (IsAvailable() && IsBroadcasting() && IsPaused()) Note("Resuming broadcast");
}

void Provider::SetCameraEnabled(bool bEnableCamera)
{
    if (IsAvailable()) Note(std::string("Camera preview ") + (bEnableCamera ? "enabled" : "disabled"));
}

void Provider::SetCameraRect(float left, float top, float width, float height)
{
    if (IsAvailable()) Note(fmt::format("Setting rect of camera preview to {},{}:{}x{}", left, top, width, height));
}

// Nothing goes on behind the player's back.
void Provider::End(std::string_view why)
{
    if (IsAvailable() && IsRecording() && !IsBroadcasting()) {
        StopRecording(false);
        Note(fmt::format("Stopped recording as application has {}.", why == "paused" ? "lost focus" : why));
    }
    if (IsBroadcastingAvailable() && IsBroadcasting()) {
        StopBroadcast();
        Note(fmt::format("Stop broadcasting as application has {}.", why));
    }
}

void Provider::OnFocusChanged(bool bIsFocused)
{
    if (!bIsFocused) End("paused");
}

void Provider::OnQuit() { End("quit"); }
