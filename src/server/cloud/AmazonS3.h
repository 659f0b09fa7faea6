#pragma once
// Files in the cloud storage that the settings name ("s3_host", "s3_bucket", "s3_key_id", "s3_secret_key"). Without them everything fails at
// once.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "server/cloud/S3Signature.h"
#include <memory>
#include <string>
#include <vector>

class HttpRequest;

class AmazonS3 : public engine::Component {
public:
    using S3Callback = engine::Action<bool, const std::string&>;  // whether it went well, and the file's bytes
    using HeadCallback = engine::Action<const std::string&, int>; // the file and its length: 0 when it isn't there, no name after a failure
    using ListCallback =
        engine::Action<const std::string&, const std::vector<std::string>&, bool>; // the folder, its files, and there are more

    void PutFile(const std::string& filename, const std::string& data, S3Callback callback = {}); // answers after each of three attempts
    void GetFile(const std::string& filename, S3Callback callback);
    void HeadFile(const std::string& filename, HeadCallback callback);
    void ListFiles(const std::string& bucketDir, ListCallback callback, int maxHits = 0, const std::string& startKey = {});

    bool ShouldWaitForServerTime() const;
    std::string GetAmazonDate() const; // for requests

    void Awake() override;

private:
    engine::Task Put(std::string filename, std::string data, S3Callback callback);
    engine::Task Get(std::string filename, S3Callback callback);
    engine::Task Head(std::string filename, HeadCallback callback);
    engine::Task List(std::string bucketDir, ListCallback callback, std::string question);
    std::shared_ptr<HttpRequest> Upload(const std::string& filename, const std::string& data) const;
    std::shared_ptr<HttpRequest> Ask(std::string_view method, const std::string& filename, const std::string& question = {}) const;
    std::time_t Now() const;

    S3Keys m_keys;
    std::string m_bucket, m_urlBase; // the latter empty when no storage is named
    bool m_requireServerTime = true; // dates by the server's clock, once it is known
    static const bool g_described;
};
