/*
 * Sends JSON over HTTP as a coroutine on the singleton. GetRequest puts its parameters into the
 * address and goes through Post without a payload; Post starts Send, which waits for the exchange,
 * parses the body and then calls back.
 */
#include "platform/spare/RestService.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/net/HttpClient.h"
#include "foundation/codecs/UrlEncode.h"
#include "foundation/Debug.h"
#include "platform/spare/LogWrapper.h"

using engine::Value;

std::string RestService::FormatQueryParametersString(const Value& parameters)
{
    std::string query;
    // Keys and values are both encoded, so an & or = inside one can't split the query. No entries
    // give an empty string.
    for (const auto [key, value] : parameters.Entries())
        query.append(query.empty() ? "?" : "&").append(ZT::UrlEncode(key)).append("=").append(ZT::UrlEncode(value.ToText()));
    return query;
}

bool RestService::IsNullOrEmpty(const Value& dictionary, const Value& value)
{
    // Null counts as a match, but a dictionary without entries gives false.
    if (dictionary.IsNull()) return true;
    for (const auto [key, one] : dictionary.Entries())
        if (one == value) return true;
    return false;
}

void RestService::GetRequest(const std::string& uri, const Value& parameters, const Answer& complete, const engine::HttpHeaders& authHeader)
{
    // The query brings its own "?", so uri must not have one yet. The wrapper drops Success; a
    // failed request reaches complete as null.
    Post(
        uri + FormatQueryParametersString(parameters), {}, [complete](const ServerResponse& response) { complete(response.ResultObject); },
        authHeader);
}

void RestService::Post(const std::string& path, const Value& payLoad, const Response& onComplete, const engine::HttpHeaders& authHeader)
{
    // With no service nothing is sent and onComplete is not called.
    if (const auto service = Get()) service->StartTask(service->Send(path, payLoad, authHeader, onComplete));
}

// Without their values: some are secrets.
static std::string HeaderNames(const engine::HttpHeaders& headers)
{
    std::string names;
    for (const auto& [name, value] : headers) names.append(names.empty() ? "" : ", ").append(name);
    return names;
}

// Taken by value, because the coroutine can outlive the references that Post was given.
engine::Task RestService::Send(std::string url, Value payLoad, engine::HttpHeaders headers, Response onComplete)
{
    engine::HttpMessage message{.url = std::move(url)};
    headers.Set("Content-Type", "application/json");
    message.headers = std::move(headers);
    if (!payLoad.IsNull()) {
        message.method = "POST";
        message.body = engine::WriteJson(payLoad);
    }
    LogWrapper::Log("Post URL", message.url);
    LogWrapper::Log("Post Body", message.body.value_or(""));
    LogWrapper::Log("Post Header", HeaderNames(message.headers));
    // The message is moved away here, so the logging that reads it has to stay above.
    const auto exchange = engine::HttpClient::Current().Send(std::move(message));
    co_await engine::Until([&] { return exchange->IsDone(); });
    LogWrapper::Log("Post Response", HeaderNames(exchange->Headers()));
    const bool isFine = exchange->Error().empty();
    if (!isFine) Debug::LogError("Request failed! Error: " + exchange->Error());
    onComplete({isFine ? engine::ReadJson(exchange->Body()) : Value(), isFine});
}

const bool RestService::g_described = engine::Describe<RestService>("RestService");
