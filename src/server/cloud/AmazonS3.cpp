#include "server/cloud/AmazonS3.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "engine/storage/Settings.h"
#include "foundation/Debug.h"
#include "report/AnalyticsTracker.h"
#include "server/http/HttpRequest.h"
#include "server/ServerTime.h"
#include <pugixml.hpp>

using engine::Task, engine::Until, engine::Value;

static constexpr int OK = 200, NOT_FOUND = 404;
static constexpr const char *AGENT = "Sevenlanes", *PNG = ".png";

void AmazonS3::Awake()
{
    const engine::Settings& settings = engine::Settings::Current();
    const std::string host = settings.Get("s3_host");
    m_bucket = settings.Get("s3_bucket");
    m_keys = {settings.Get("s3_key_id"), settings.Get("s3_secret_key")};
    if (!host.empty() && !m_bucket.empty()) m_urlBase = fmt::format("https://{}.{}/", m_bucket, host);
}

bool AmazonS3::ShouldWaitForServerTime() const
{
    return m_requireServerTime && !(ServerTime::Instance() && ServerTime::Instance()->IsSynced());
}

std::time_t AmazonS3::Now() const
{
    return std::time_t(m_requireServerTime ? ServerTime::GetCurrentTimeInSecondsUnsafe() : ServerTime::GetSystemClockCurrentUtcTime());
}

std::string AmazonS3::GetAmazonDate() const { return S3Signature::DateText(Now()); }

static bool HasSucceeded(const HttpRequest& request) { return request.error().empty() && request.status() == OK; }

static void LogFailure(std::string_view method, const HttpRequest& request)
{
    Debug::LogFormat("Error sending {} request!  Status code: {}, Error: {}", method, request.status(), request.error());
}

// Uploads

void AmazonS3::PutFile(const std::string& filename, const std::string& data, S3Callback callback)
{
    Debug::LogFormat("AmazonS3.PutFile called with filename: {}", filename);
    if (m_urlBase.empty()) return callback(false, data);
    StartTask(Put(filename, data, std::move(callback)));
}

Task AmazonS3::Put(std::string filename, std::string data, S3Callback callback)
{
    constexpr int ATTEMPTS = 3;
    constexpr double BETWEEN = 5; // seconds
    co_await Until([this] { return !ShouldWaitForServerTime(); });
    for (int attempt = 1;; ++attempt) {
        const auto request = Upload(filename, data);
        request->Send();
        co_await Until([&] { return request->isDone(); });
        const bool isDone = HasSucceeded(*request);
        if (isDone)
            Debug::Log("PUT request succeeded!");
        else
            LogFailure("PUT", *request);
        callback(isDone, data);
        if (isDone || attempt == ATTEMPTS) co_return;
        co_await engine::RealSeconds(BETWEEN);
    }
}

std::shared_ptr<HttpRequest> AmazonS3::Upload(const std::string& filename, const std::string& data) const
{
    Debug::LogFormat("Sending PUT request to: {}", m_urlBase + filename);
    S3Signature::Headers headers = {{"x-amz-content-sha256", S3Signature::HashOf(data)},
                                    {"content-length", std::to_string(data.size())},
                                    {"x-amz-acl", "public-read"},
                                    {"x-amz-date", S3Signature::TimeStamp(Now())},
                                    {"host", S3Signature::HostOf(m_urlBase)}};
    if (filename.ends_with(PNG)) headers["content-type"] = "image/png";
    auto request = std::make_shared<HttpRequest>(m_urlBase + filename, data, "PUT");
    request->AddHeader("User-Agent", AGENT);
    request->AddHeader("Authorization", S3Signature::Version4(m_keys, "PUT", "/" + filename, headers));
    for (const auto& [name, value] : headers)
        if (name != "host") request->AddHeader(name, value); // which the exchange sets by itself
    return request;
}

// Questions

std::shared_ptr<HttpRequest> AmazonS3::Ask(std::string_view method, const std::string& filename, const std::string& question) const
{
    const std::string date = GetAmazonDate();
    Debug::LogFormat("Sending {} request to: {}", method, m_urlBase + filename + question);
    auto request = std::make_shared<HttpRequest>(m_urlBase + filename + question, std::nullopt, method);
    request->AddHeader("User-Agent", AGENT);
    request->AddHeader("x-amz-date", date);
    request->AddHeader("Authorization", S3Signature::Version2(m_keys, method, date, fmt::format("/{}/{}", m_bucket, filename)));
    return request;
}

void AmazonS3::GetFile(const std::string& filename, S3Callback callback)
{
    Debug::LogFormat("AmazonS3.GetFile called with filename: {}", filename);
    if (m_urlBase.empty()) return callback(false, {});
    StartTask(Get(filename, std::move(callback)));
}

Task AmazonS3::Get(std::string filename, S3Callback callback)
{
    co_await Until([this] { return !ShouldWaitForServerTime(); });
    const auto request = Ask("GET", filename);
    request->Send();
    co_await Until([&] { return request->isDone(); });
    const bool hasFile = request->error().empty() && !request->Bytes().empty();
    if (hasFile)
        Debug::LogFormat("GET request succeeded - received bytes: {}", request->Bytes().size());
    else
        LogFailure("GET", *request);
    callback(hasFile, hasFile ? request->Bytes() : std::string());

    const auto tracker = AnalyticsTracker::Instance();
    if (!tracker) co_return;
    const Value facts = tracker->GetParamsDictionary();
    facts.Set("filename", filename);
    facts.Set("response", !request->error().empty() ? "error: " + request->error()
                          : request->status() == OK ? "ok"
                                                    : fmt::format("bad, status {}", request->status()));
    facts.Set("data_size", std::to_string(request->status() == OK ? request->Bytes().size() : 0));
    tracker->LogEvent("AmazonS3_Get", facts);
}

void AmazonS3::HeadFile(const std::string& filename, HeadCallback callback)
{
    Debug::LogFormat("AmazonS3.FileExists called with filename: {}", filename);
    if (m_urlBase.empty()) return callback({}, 0);
    StartTask(Head(filename, std::move(callback)));
}

Task AmazonS3::Head(std::string filename, HeadCallback callback)
{
    constexpr int PATIENCE = 5000; // milliseconds
    co_await Until([this] { return !ShouldWaitForServerTime(); });
    const auto request = Ask("HEAD", filename);
    request->connectTimeout(PATIENCE);
    request->Send();
    co_await Until([&] { return request->isDone(); });
    const std::string* length = request->GetResponseHeader("Content-Length");
    const auto told = [&](const char* header) {
        return request->GetResponseHeader(header) && !request->GetResponseHeader(header)->empty();
    };
    if (HasSucceeded(*request))
        callback(filename, length ? int(engine::ParseInteger(*length).value_or(0)) : 0);
    else if (request->status() == NOT_FOUND && told("x-amz-request-id") && told("x-amz-id-2")) // the storage itself says so
        callback(filename, 0);
    else {
        LogFailure("HEAD", *request);
        callback({}, 0);
    }
}

void AmazonS3::ListFiles(const std::string& bucketDir, ListCallback callback, int maxHits, const std::string& startKey)
{
    constexpr int MOST_HITS = 1000;
    Debug::LogFormat("AmazonS3.ListFiles called with bucket: {}, maxHits: {}, startKey: {}", bucketDir, maxHits, startKey);
    const std::string folder = bucketDir.ends_with('/') ? bucketDir : bucketDir + "/";
    if (m_urlBase.empty()) return callback(folder, {}, false);
    std::string question = "?prefix=" + folder;
    if (!startKey.empty()) question += "&marker=" + startKey;
    if (maxHits >= 1 && maxHits <= MOST_HITS) question += fmt::format("&max-keys={}", maxHits);
    StartTask(List(folder, std::move(callback), std::move(question)));
}

struct FileList : pugi::xml_tree_walker {
    explicit FileList(std::string_view folder) : m_folder(folder) {}
    bool for_each(pugi::xml_node& node) override
    {
        const std::string_view text = node.value();
        if (node.type() != pugi::node_pcdata) return true;
        if (std::string_view(node.parent().name()) == "IsTruncated")
            m_isTruncated = text == "true";
        else if (text.size() > m_folder.size() && text.starts_with(m_folder))
            m_files.emplace_back(text);
        return true;
    }
    const std::string_view m_folder;
    std::vector<std::string> m_files;
    bool m_isTruncated = false;
};

Task AmazonS3::List(std::string bucketDir, ListCallback callback, std::string question)
{
    co_await Until([this] { return !ShouldWaitForServerTime(); });
    const auto request = Ask("GET", {}, question);
    request->Send();
    co_await Until([&] { return request->isDone(); });
    FileList list(bucketDir);
    pugi::xml_document document;
    if (!HasSucceeded(*request) || request->Text().empty())
        LogFailure("GET", *request);
    else if (document.load_string(request->Text().c_str()))
        document.traverse(list);
    callback(bucketDir, list.m_files, list.m_isTruncated);
}

const bool AmazonS3::g_described = engine::Describe<AmazonS3>("AmazonS3").Set<&AmazonS3::m_requireServerTime>("server_time");
