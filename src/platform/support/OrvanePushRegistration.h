#pragma once
// Registers the device with the system's push service, and hands its token to the help desk. The desktop has no such service: nobody
// answers a request.
#include "engine/core/Event.h"
#include "platform/core/OrvaneSingleton.h"
#include <span>

class OrvanePushRegistration : public OrvaneSingleton<OrvanePushRegistration> {
public:
    engine::Event<const std::string&> DeviceRegistrationSucceeded; // the token, a secret
    engine::Event<> DeviceRegistrationFailed, DeviceUnregistrationSucceeded, DeviceUnregistrationFailed;

    // The system's push service. This device has none.
    class Platform {
    public:
        static void Init(OrvanePushRegistration& mgr) { *ms_mgr = &mgr; }
        static void Register() {}
        static void Unregister() {}
        static void OnRegistered(const std::string&) {}
        static void OnRegisterFailed(const std::string&) {}
        static void OnUnregistered() {}
        static void OnUnregisterFailed(const std::string&) {}
        static inline const engine::WorldLocal<engine::Ref<OrvanePushRegistration>> ms_mgr; // who hears of the answers
    };
    void RegisterDevice() { Platform::Register(); }
    void UnregisterDevice() { Platform::Unregister(); }
    void RegisterForSupportNotifications();

    // For the system's service
    void OnDeviceRegistered(const std::string& deviceToken, std::span<const uint8_t> deviceTokenBytes);
    void OnDeviceRegistrationFail();
    void OnDeviceUnregistered();
    void OnDeviceUnregistrationFail();

    void Awake() override;

private:
    bool m_autoRegister = true;
    std::string m_deviceToken;
    static const bool g_described;
};
