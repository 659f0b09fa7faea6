#pragma once
// Finds out roughly where this machine's address on the internet is. The settings name the web services that tell it; without them nobody is
// asked.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/core/Vectors.h"
#include <string>

class GeoIP : public engine::Component {
public:
    enum class eStatus { INITIALISING, SUCCESS_CACHED, SUCCESS_REAL, FAILED }; // of the search for the address

    static engine::Ref<GeoIP> Instance();
    bool IsBusy() const { return m_isBusy; }
    bool HasGoodLonLat() const { return m_hasGoodGPS; }
    engine::Vector2 GetLastGoodLonLat() const { return m_lastGoodGPS; } // longitude first
    const std::string& GetExternalIP() const { return m_externalIP; }
    eStatus GetStatus() const { return m_status; }

    // Three services, each with a way of its own to be asked. Without an address they look up this machine's. Ignored while one is asked.
    void Lookup_Primary(const std::string& address = {});
    void Lookup_Secondary(const std::string& address = {});
    void Lookup_Tertiary(const std::string& address = {});
    void Lookup_IPCity(const std::string& address = {}) { (void)address; } // no longer asked

    void Start() override;

private:
    using ReadPlace = engine::Vector2 (*)(const engine::Value& answer);
    engine::Task LearnAddress();
    engine::Task Ask(std::string url, ReadPlace read);
    void Lookup(std::string_view setting, const std::string& question, ReadPlace read);
    std::string AddressOr(const std::string& address) const { return address.empty() ? m_externalIP : address; }

    std::string m_externalIP;
    bool m_isBusy = true, m_hasGoodGPS = false;
    engine::Vector2 m_lastGoodGPS{std::numeric_limits<float>::lowest(), std::numeric_limits<float>::lowest()};
    eStatus m_status = eStatus::INITIALISING;
    static const bool g_described;
};
ENUM_NAMES(GeoIP::eStatus, INITIALISING, SUCCESS_CACHED, SUCCESS_REAL, FAILED)
