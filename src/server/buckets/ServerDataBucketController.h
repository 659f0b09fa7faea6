#pragma once
// All data buckets by id. Each update calls who registered for the bucket and sends the signal "OnBucketUpdated" with it.
#include "engine/core/Component.h"
#include "server/buckets/ServerDataBucket.h"
#include <unordered_map>

class TransactionLogic;

class ServerDataBucketController : public engine::Component {
public:
    static constexpr const char* UPDATED_SIGNAL = "OnBucketUpdated";
    using Bucket = std::shared_ptr<ServerDataBucket>;
    static engine::Ref<ServerDataBucketController> Instance();

    Bucket GetBucket(const std::string& id) const; // none when it has no data
    Bucket GetOrCreateBucket(const std::string& id);
    Bucket CreateDuplicateReferenceToBucket(const std::string& refId, const std::string& targetId); // both ids name one bucket from now on
    void ClearAll();

    // Works before there is such a bucket. Registering twice is registering once, at the end.
    void RegisterBucketUpdatedCallback(const std::string& bucketId, ServerDataBucket::OnBucketUpdatedDelegate callback);
    void UnregisterBucketUpdatedCallback(const std::string& bucketId, const ServerDataBucket::OnBucketUpdatedDelegate& callback);

    // Pushed commands
    void SetDataBucket(const std::string& json, TransactionLogic* logic);
    void UpdateDataBucket(const std::string& json, TransactionLogic* logic);
    void ClearDataBucket(const std::string& json, TransactionLogic* logic);
    void ClearAllDataBuckets(const std::string& json, TransactionLogic* logic);
    void SetDataBucketTimout(const std::string& json, TransactionLogic* logic);

    void Awake() override;
    void Start() override;

private:
    engine::Task RegisterSignal();
    std::shared_ptr<ServerDataBucket::Callbacks> CallbacksOf(const std::string& id);

    std::unordered_map<std::string, Bucket> m_buckets;
    std::unordered_map<std::string, std::shared_ptr<ServerDataBucket::Callbacks>> m_updatedCallbacks;
    static const bool g_described;
};
