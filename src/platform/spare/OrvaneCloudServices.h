#pragma once
// The base of a client for one of the maker's cloud services. Who derives it says where the service is and who may use it:
//
//     class Scores : public OrvaneCloudServices<Scores> {
//         std::string GetProductionServerBaseAddress() const override { return Settings::Current().Get("scores_host"); }
//         std::string GetAuthUser() const override { return Settings::Current().Get("scores_user"); } // "name:password"
//     };
//     Scores::Get()->Post(score, "scores", onComplete);
#include "foundation/codecs/Encryption.h"
#include "platform/core/OrvaneSingleton.h"
#include "platform/spare/RestService.h"
#include <fmt/core.h>

template <class T> class OrvaneCloudServices : public OrvaneSingleton<T> {
public:
    enum class ServerEnvironments { Dev, Local, Production };
    void GetRequest(const engine::Value& parms, const std::string& endpoint, const RestService::Answer& onComplete) const
    {
        Start("Problem doing a get request for Data Rates. Reason: ",
              [&] { RestService::GetRequest(GetEndpointServerUrl(endpoint), parms, onComplete, FormatAuthHeader()); });
    }
    void Post(const engine::Value& request, const std::string& endpoint, const RestService::Response& onComplete) const
    {
        Start("Problem posting for Date Rates. Reason: ",
              [&] { RestService::Post(GetEndpointServerUrl(endpoint), request, onComplete, FormatAuthHeader()); });
    }
    std::string GetEndpointServerUrl(const std::string& endpoint) const { return GetProductionServerBaseAddress() + "/" + endpoint; }

protected:
    virtual std::string GetLocalServerBaseAddress() const { return "http://localhost:1114"; } // of who develops a service
    virtual std::string GetDevServerBaseAddress() const { return {}; }
    virtual std::string GetProductionServerBaseAddress() const { return {}; } // which requests go to
    virtual std::string GetAuthUser() const { return {}; }

private:
    template <class F> static void Start(const char* trouble, F start)
    try {
        start();
    } catch (const std::exception& fault) {
        fmt::print("{}{}\n", trouble, fault.what());
        throw;
    }
    engine::HttpHeaders FormatAuthHeader() const
    {
        const std::string user = GetAuthUser();
        engine::HttpHeaders headers;
        headers.Set("Authorization", "Basic " + Encryption::GetString({reinterpret_cast<const uint8_t*>(user.data()), user.size()}));
        return headers;
    }
};
