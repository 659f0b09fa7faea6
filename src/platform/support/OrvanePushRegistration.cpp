#include "platform/support/OrvanePushRegistration.h"
#include "engine/core/Describe.h"
#include "platform/core/OrvaneCore.h"
#include "platform/support/OrvaneSupport.h"

void OrvanePushRegistration::Awake()
{
    Platform::Init(*this);
    if (m_autoRegister) RegisterDevice();
}

void OrvanePushRegistration::RegisterForSupportNotifications()
{
    if (const auto support = OrvaneSupport::Get()) support->RegisterDeviceToken(m_deviceToken);
}

void OrvanePushRegistration::OnDeviceRegistered(const std::string& deviceToken, std::span<const uint8_t>)
{
    OrvaneCore::Log("OrvanePushRegistration: Device registered");
    m_deviceToken = deviceToken;
    DeviceRegistrationSucceeded(deviceToken);
    RegisterForSupportNotifications();
}

void OrvanePushRegistration::OnDeviceRegistrationFail()
{
    OrvaneCore::Log("OrvanePushRegistration: Device registration fail");
    m_deviceToken.clear();
    DeviceRegistrationFailed();
}

void OrvanePushRegistration::OnDeviceUnregistered()
{
    OrvaneCore::Log("OrvanePushRegistration: Device unregistered");
    DeviceUnregistrationSucceeded();
}

void OrvanePushRegistration::OnDeviceUnregistrationFail()
{
    OrvaneCore::Log("OrvanePushRegistration: Device unregistration fail");
    DeviceUnregistrationFailed();
}

const bool OrvanePushRegistration::g_described =
    engine::Describe<OrvanePushRegistration>("OrvanePushRegistration").Set<&OrvanePushRegistration::m_autoRegister>("auto_register");
