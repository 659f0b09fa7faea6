#pragma once
// Records and broadcasts by a service that this device doesn't have, so it is inactive and has nothing. What it would do is written to the log.
#include "platform/device/OrvaneBroadcast.h"

class OrvaneBroadcast::ReplayKitProvider : public OrvaneBroadcast::IBroadcastProvider {
public:
    ReplayKitProvider(bool isActive, bool isLogging) : m_replayKitActive(isActive), m_replayKitLogging(isLogging) {}
    static engine::Ref<OrvaneBroadcast> Settings() { return OrvaneBroadcast::Get(); }
    EBroadcastProvider Id() const override { return k_eReplayKit; }
    bool IsActive() const override { return m_replayKitActive && HAS_SERVICE; }
    void OnFrontWake() override;
    void OnFocusChanged(bool bIsFocused) override;
    void OnQuit();

    bool IsAvailable() const override { return Answer("Is ReplayKit Available"); }
    bool IsMicrophoneEnabled() const override { return Answer("Is Microphone Enabled"); }
    bool IsRecording() const override { return Answer("Is Recording"); }
    bool IsBroadcastingAvailable() const override { return Answer("Is ReplayKit broadcasting available"); }
    bool IsBroadcasting() const override { return Answer("Is Broadcasting"); }
    bool IsPaused() const override { return Answer("Is Paused"); }
    bool IsCameraEnabled() const { return Answer("Is ReplayKit camera enabled"); }

    void StartRecording(bool bEnableMic) override;
    void StopRecording(bool bPreviewImmediately) override;
    void DiscardRecording() override;
    void PreviewRecording() override;
    void ShowBroadcastUI(bool bAutoStart) override;
    void StartBroadcast() override;
    void StopBroadcast() override;
    void PauseBroadcast() override;
    void ResumeBroadcast() override;
    void SetCameraEnabled(bool bEnableCamera);
    void SetCameraRect(float left, float top, float width, float height);

private:
    static constexpr bool HAS_SERVICE = false;
    bool Answer(std::string_view question) const;
    void Note(const std::string& line) const;
    void End(std::string_view why);
    bool m_replayKitActive, m_replayKitLogging;
};
