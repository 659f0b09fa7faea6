/*
 * Passes each question or order about recording and broadcasting on to the providers whose bit is
 * in the caller's mask. Providers enter through AddProvider, which Awake calls for the first one.
 * Ask combines their answers into one, and Tell repeats an order to each of them. Orders return
 * nothing; their outcome is meant to come back through the static events. With no provider
 * registered, questions are answered with no and orders do nothing.
 */
#pragma once
// Records the screen, or shows it to others while it is played, by whatever the device has for that. Questions are answered with yes when one
// of the asked providers says so; the desktop has none.
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include "platform/core/OrvaneSingleton.h"
#include <map>

class OrvaneBroadcast : public OrvaneSingleton<OrvaneBroadcast> {
public:
    // Each provider needs a bit of its own among the lower 28, as k_eAll is 2^28 - 1 and would
    // miss a higher one. A mask of 3 reaches both providers named here.
    enum EBroadcastProvider : int { k_eNone = 0, k_eReplayKit = 1, k_eClipShare = 2, k_eAll = (1 << 28) - 1 }; // bits of a set
    enum class RecordError {
        None = 0,
        Unknown = -5800,
        UserDeclined = -5801,
        Disabled = -5802,
        FailedToStart = -5803,
        Failed = -5804,
        InsufficientStorage = -5805,
        Interrupted = -5806,
        ContentResize = -5807,
        BroadcastInvalidSession = -5808,
        SystemDormancy = -5809
    };
    // What a provider has to offer. The hooks for waking, destruction and focus may be left out,
    // while the rest must be implemented. Id has to stay the same, because it is the key under
    // which the provider is stored.
    class IBroadcastProvider {
    public:
        virtual ~IBroadcastProvider() = default;
        virtual EBroadcastProvider Id() const = 0;
        virtual bool IsActive() const = 0;
        virtual void OnFrontWake() {}
        virtual void OnFrontDestroy() {}
        virtual void OnFocusChanged(bool bIsFocused) { (void)bIsFocused; }
        virtual bool IsAvailable() const = 0;
        virtual bool IsMicrophoneEnabled() const = 0;
        virtual bool IsRecording() const = 0;
        virtual bool IsBroadcastingAvailable() const = 0;
        virtual bool IsBroadcasting() const = 0;
        virtual bool IsPaused() const = 0;
        virtual void StartRecording(bool bEnableMic) = 0;
        virtual void StopRecording(bool bPreviewImmediately) = 0;
        virtual void DiscardRecording() = 0;
        virtual void PreviewRecording() = 0;
        virtual void ShowBroadcastUI(bool bAutoStart) = 0;
        virtual void StartBroadcast() = 0;
        virtual void StopBroadcast() = 0;
        virtual void PauseBroadcast() = 0;
        virtual void ResumeBroadcast() = 0;
    };

    class ReplayKitProvider; // see there

    // For the providers
    using Result = engine::Event<bool, RecordError>;
    // Static, so listeners can be added before there is an instance and don't depend on which
    // provider answers.
    static inline const engine::WorldLocal<Result> OnRecordingStarted, OnRecordingStopped, OnBroadcastUIComplete, OnBroadcastStarted,
        OnBroadcastStopped;
    static inline const engine::WorldLocal<engine::Event<bool>> OnShowPreview;
    static inline const engine::WorldLocal<engine::Event<const std::vector<std::string>&>> OnPreviewFinished;
    static inline const engine::WorldLocal<engine::Event<>> OnBroadcastStartRequested;
    void AddProvider(std::shared_ptr<IBroadcastProvider> provider); // unless it is inactive

    // Without a mask, this and the methods below address every registered provider.
    bool IsAvailable(int mask = k_eAll) const { return Ask(mask, &IBroadcastProvider::IsAvailable); }
    bool IsMicrophoneEnabled(int mask = k_eAll) const { return Ask(mask, &IBroadcastProvider::IsMicrophoneEnabled); }
    bool IsRecording(int mask = k_eAll) const { return Ask(mask, &IBroadcastProvider::IsRecording); }
    bool IsBroadcastingAvailable(int mask = k_eAll) const { return Ask(mask, &IBroadcastProvider::IsBroadcastingAvailable); }
    bool IsBroadcasting(int mask = k_eAll) const { return Ask(mask, &IBroadcastProvider::IsBroadcasting); }
    bool IsPaused(int mask = k_eAll) const { return Ask(mask, &IBroadcastProvider::IsPaused); }
    void StartRecording(bool bEnableMic, int mask = k_eAll) { Tell(mask, &IBroadcastProvider::StartRecording, bEnableMic); }
    void StopRecording(bool bPreviewImmediately, int mask = k_eAll) { Tell(mask, &IBroadcastProvider::StopRecording, bPreviewImmediately); }
    void DiscardRecording(int mask = k_eAll) { Tell(mask, &IBroadcastProvider::DiscardRecording); }
    void PreviewRecording(int mask = k_eAll) { Tell(mask, &IBroadcastProvider::PreviewRecording); }
    void ShowBroadcastUI(bool bAutoStart, int mask = k_eAll) { Tell(mask, &IBroadcastProvider::ShowBroadcastUI, bAutoStart); }
    void StartBroadcast(int mask = k_eAll) { Tell(mask, &IBroadcastProvider::StartBroadcast); }
    void StopBroadcast(int mask = k_eAll) { Tell(mask, &IBroadcastProvider::StopBroadcast); }
    void PauseBroadcast(int mask = k_eAll) { Tell(mask, &IBroadcastProvider::PauseBroadcast); }
    void ResumeBroadcast(int mask = k_eAll) { Tell(mask, &IBroadcastProvider::ResumeBroadcast); }

    int ProvidersActive() const { return m_eProvidersActive; }

    void Awake() override;
    // A pause is passed on as lost focus and its end as regained focus. A provider can therefore
    // hear the same value twice and has to cope with that.
    void OnApplicationPause(bool paused) override { OnApplicationFocus(!paused); }
    void OnApplicationFocus(bool bIsFocused) { Tell(k_eAll, &IBroadcastProvider::OnFocusChanged, bIsFocused); }
    // Reaches the providers while the map still holds them, before their pointers are released
    // with this object.
    void OnDestroy() override { Tell(k_eAll, &IBroadcastProvider::OnFrontDestroy); }

private:
    bool Ask(int mask, bool (IBroadcastProvider::*question)() const) const
    {
        // The mask is tested first, so a provider outside it isn't even asked. The search ends at
        // the first yes.
        return std::ranges::any_of(m_broadcastProviders,
                                   [&](const auto& one) { return one.first & mask && (one.second.get()->*question)(); });
    }
    // The argument types are deduced from the method and from the values, and both must agree
    // exactly: a method taking bool needs a bool, not an int. Providers are called in ascending
    // order of their bits.
    template <class... A> void Tell(int mask, void (IBroadcastProvider::*what)(A...), A... arguments)
    {
        for (const auto& [id, provider] : m_broadcastProviders)
            if (id & mask) (provider.get()->*what)(arguments...);
    }
    // Ownership is shared, so a provider can live on after this object if someone else holds it.
    std::map<int, std::shared_ptr<IBroadcastProvider>> m_broadcastProviders; // by their bits
    // The bits of the providers that AddProvider accepted, joined into one mask.
    int m_eProvidersActive = k_eNone;
    bool m_replayKitActive = false, m_replayKitLogging = false;
    static const bool g_described;
};
