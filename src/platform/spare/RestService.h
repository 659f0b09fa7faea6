#pragma once
// Requests that take and answer JSON.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "engine/net/HttpHeaders.h"
#include "platform/core/OrvaneSingleton.h"

class RestService : public OrvaneSingleton<RestService> {
public:
    struct ServerResponse {
        engine::Value ResultObject; // null when nothing came that makes sense
        bool Success = false;
    };
    using Answer = engine::Action<const engine::Value&>;
    using Response = engine::Action<const ServerResponse&>;
    static void GetRequest(const std::string& uri, const engine::Value& parameters, const Answer& complete,
                           const engine::HttpHeaders& authHeader);
    static void Post(const std::string& path, const engine::Value& payLoad, const Response& onComplete,
                     const engine::HttpHeaders& authHeader);                                // without a payload it is a GET
    static std::string FormatQueryParametersString(const engine::Value& parameters);        // "?a=1&b=2"
    static bool IsNullOrEmpty(const engine::Value& dictionary, const engine::Value& value); // none, or one of its values is that one

private:
    engine::Task Send(std::string url, engine::Value payLoad, engine::HttpHeaders headers, Response onComplete);
    static const bool g_described;
};
