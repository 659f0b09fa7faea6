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

    void RegisterDevice() {}
    void UnregisterDevice() {}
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
