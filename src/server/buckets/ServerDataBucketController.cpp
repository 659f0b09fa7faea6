/*
 * Keeps the buckets by id and turns pushed commands into changes of them. Start registers the
 * handlers; those that name a bucket parse the JSON, take the id through ReadId and act on that
 * bucket, which tells its listeners when its data is set or updated. Callback lists live in a map
 * of their own and are shared with the buckets, so they can exist earlier and outlive them.
 */
#include "server/buckets/ServerDataBucketController.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/scene/SigslotController.h"
#include "gamedata/TableHooks.h"
#include "server/ServerTransactionController.h"

using engine::Value;

static constexpr int MOST_RECEIVERS = 32;
static const engine::WorldLocal<engine::Ref<ServerDataBucketController>> g_instance;

engine::Ref<ServerDataBucketController> ServerDataBucketController::Instance() { return *g_instance; }

void ServerDataBucketController::Awake()
{
    *g_instance = this;
    // Asks for the instance at each call and captures nothing, so without a controller the call
    // does nothing.
    TableHooks::Current().m_fillDataBucket = [](const std::string& id, const Value& data) {
        if (Instance()) Instance()->GetOrCreateBucket(id)->SetData(ServerDataBucket::NEVER_EXPIRES, data);
    };
}

void ServerDataBucketController::Start()
{
    using This = ServerDataBucketController;
    ServerTransactionController::RegisterResponse("setDataBucket", {this, &This::SetDataBucket});
    ServerTransactionController::RegisterResponse("updateDataBucket", {this, &This::UpdateDataBucket});
    ServerTransactionController::RegisterResponse("clearDataBucket", {this, &This::ClearDataBucket});
    ServerTransactionController::RegisterResponse("clearAllDataBuckets", {this, &This::ClearAllDataBuckets});
    ServerTransactionController::RegisterResponse("setDataBucketTimout", {this, &This::SetDataBucketTimout});
    StartTask(RegisterSignal());
}

engine::Task ServerDataBucketController::RegisterSignal()
{
    // There may be no SigslotController yet when Start runs, and the signal is registered with it.
    co_await engine::Until([] { return bool(ZT::SigslotController::Instance()); });
    ZT::SigslotController::Instance()->RegisterSignal(UPDATED_SIGNAL, MOST_RECEIVERS);
}

ServerDataBucketController::Bucket ServerDataBucketController::GetBucket(const std::string& id) const
{
    const auto found = m_buckets.find(id);
    // A bucket that was cleared or never filled counts as missing here, though it keeps its place
    // in m_buckets.
    return found != m_buckets.end() && found->second->HasData() ? found->second : nullptr;
}

std::shared_ptr<ServerDataBucket::Callbacks> ServerDataBucketController::CallbacksOf(const std::string& id)
{
    // Whoever asks first, a registration or a new bucket, makes the list; both then share it.
    auto& callbacks = m_updatedCallbacks[id];
    if (!callbacks) callbacks = std::make_shared<ServerDataBucket::Callbacks>();
    return callbacks;
}

ServerDataBucketController::Bucket ServerDataBucketController::GetOrCreateBucket(const std::string& id)
{
    Bucket& bucket = m_buckets[id];
    if (!bucket) bucket = std::make_shared<ServerDataBucket>(id, CallbacksOf(id));
    return bucket;
}

ServerDataBucketController::Bucket ServerDataBucketController::CreateDuplicateReferenceToBucket(const std::string& refId,
                                                                                                const std::string& targetId)
{
    // With refId "a" and targetId "b" both ids lead to a bucket whose GetId is "b" and which calls
    // those registered for "b". A bucket that stood under "a" before is no longer found there.
    const Bucket bucket = GetOrCreateBucket(targetId);
    m_buckets[refId] = bucket;
    return bucket;
}

// The callback lists stay, so those who registered are called again once a bucket of that id is
// made anew and filled. Whoever still holds an old bucket keeps it with its data.
void ServerDataBucketController::ClearAll() { m_buckets.clear(); }

void ServerDataBucketController::RegisterBucketUpdatedCallback(const std::string& bucketId,
                                                               ServerDataBucket::OnBucketUpdatedDelegate callback)
{
    const auto callbacks = CallbacksOf(bucketId);
    // Registered in the order A, B, A the list ends as B, A.
    std::erase(*callbacks, callback);
    callbacks->push_back(std::move(callback));
}

void ServerDataBucketController::UnregisterBucketUpdatedCallback(const std::string& bucketId,
                                                                 const ServerDataBucket::OnBucketUpdatedDelegate& callback)
{
    // An update goes through a copy of the list, so a callback removed during it may still be
    // called in that round.
    std::erase(*CallbacksOf(bucketId), callback);
}

// Pushed commands

// The bucket's id; empty, and complained about, when the command doesn't name one.
static std::string ReadId(const Value& command, std::string_view complaint, const std::string& json)
{
    // An id that is a number counts as not named, as AsText gives an empty text for it.
    std::string id(command["id"].AsText());
    if (id.empty()) ZT::Assert::LogError(std::string(complaint) + json);
    return id;
}

static double ReadTimeout(const Value& command)
{
    if (!command.Contains("tout")) throw engine::ValueError("a data bucket needs \"tout\"");
    return command["tout"].ToDouble();
}

void ServerDataBucketController::SetDataBucket(const std::string& json, TransactionLogic*)
{
    const Value command = engine::ReadJson(json);
    const std::string id = ReadId(command, "Bucket data needs an id field - ", json);
    if (id.empty()) return;
    // Replaces the data whole, and an empty object is accepted. A missing "tout" throws before the
    // data is touched.
    if (command["data"].IsObject())
        GetOrCreateBucket(id)->SetData(ReadTimeout(command), command["data"]);
    else
        ZT::Assert::LogError("Bucket data needs an data field - " + json);
}

void ServerDataBucketController::UpdateDataBucket(const std::string& json, TransactionLogic*)
{
    const Value command = engine::ReadJson(json);
    const std::string id = ReadId(command, "Bucket data needs an id field - ", json);
    if (id.empty()) return;
    if (!command["data"].IsObject()) {
        ZT::Assert::LogError("Bucket data needs an data field - " + json);
        return;
    }
    const Bucket bucket = GetOrCreateBucket(id);
    // The timeout goes first, so that listeners called by UpdateData already see the new expiry.
    // Without "tout" the old one stays.
    if (command.Contains("tout")) bucket->SetTimout(ReadTimeout(command));
    bucket->UpdateData(command["data"]);
}

void ServerDataBucketController::ClearDataBucket(const std::string& json, TransactionLogic*)
{
    const std::string id = ReadId(engine::ReadJson(json), "ClearDataBucket needs an id field - ", json);
    // Leaves the emptied bucket in m_buckets, so whoever holds it sees the data that is set next.
    if (const Bucket bucket = GetBucket(id)) bucket->Clear();
}

void ServerDataBucketController::ClearAllDataBuckets(const std::string&, TransactionLogic*) { ClearAll(); }

void ServerDataBucketController::SetDataBucketTimout(const std::string& json, TransactionLogic*)
{
    const Value command = engine::ReadJson(json);
    const std::string id = ReadId(command, "SetDataBucketTimout needs an id field - ", json);
    if (id.empty()) return;
    // Searches m_buckets directly, as GetBucket would hide a bucket without data. Listeners aren't
    // told of the new time.
    if (const auto found = m_buckets.find(id); found != m_buckets.end())
        found->second->SetTimout(ReadTimeout(command));
    else
        Debug::LogWarning("SetDataBucketTimout couldn't find bucket - " + id);
}

const bool ServerDataBucketController::g_described = engine::Describe<ServerDataBucketController>("ServerDataBucketController");
