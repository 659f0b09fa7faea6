#pragma once
// Where the cloud services' clients tell what they send, for whoever debugs them.
#include "platform/core/OrvaneSingleton.h"
#include <string_view>

class LogWrapper : public OrvaneSingleton<LogWrapper> {
public:
    bool EnableDebugPrints() const { return m_enableDebugPrints; }
    static void Log(std::string_view component, std::string_view message) { (void)component, (void)message; }

private:
    bool m_enableDebugPrints = false;
    static const bool g_described;
};
