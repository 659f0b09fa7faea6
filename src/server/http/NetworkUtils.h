#pragma once
#include <string>

// The addresses under which this device is known.
class NetworkUtils {
public:
    // What a web service answered that the setting "address_check" names; empty until then. Unless only the known one is asked for, that
    // service is asked now, for a later call.
    static const std::string& GetPublicIP(bool forceUseCached);
    static std::string GetLocalIP(); // of the home network, else 127.0.0.1
};
