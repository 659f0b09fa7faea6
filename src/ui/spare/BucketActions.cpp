// What flow graphs do with data buckets and with requests that need no class of their own.
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "foundation/Debug.h"
#include "gamedata/TableHooks.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/spare/VariableScratch.h"
#include "ui/variables/FsmVariableUtils.h"

namespace ZT::Fsm {

using engine::Describe;
using engine::GraphAction;
using engine::GraphEvent;
using engine::Value;
using Bucket = ServerDataBucketController::Bucket;
using BucketIds = std::vector<std::string>;

static Bucket FindBucket(const std::string& id) { return ServerDataBucketController::Instance()->GetBucket(id); } // none without data

// A bucket that isn't there counts as not valid, so callers needn't tell missing data from old
// data.
static bool IsValid(const std::string& id)
{
    const Bucket bucket = FindBucket(id);
    return bucket && bucket->IsDataValid();
}

// Requests. What is sent are the graph's variables and the scratch's that the action names, under the same names; the answer goes back into
// the graph's variables when "read" is set, and into a data dictionary where one is named.
class GenericServerLogicBaseAction : public GraphAction {
public:
    // Reads the answer from m_logic and not from the argument, which is why SendLogic stores the
    // object there before it submits it.
    void FinishedCallback(TransactionLogic&)
    {
        const Value result = m_logic->GetResult();
        // An answer without a result leaves the graph and the dictionary as they were.
        if (result.IsNull()) return;
        if (m_readToFsm) FsmVariableUtils::SetVaraiblesFromCollection(GetGraph(), result);
        if (!m_readToDataDictionary) return;
        m_readToDataDictionary->SetVariables(result, false);
        // Called once, after all the values are written.
        m_readToDataDictionary->UpdateVariables();
    }

protected:
    void SendLogic(const Value& sendData = Value::EmptyObject())
    {
        // Built in three steps, and a later one wins where names meet: the graph's variables, the
        // scratch's, then sendData. If the graph has a level of 3 and the scratch one of 5, and
        // the action names both, 5 is sent.
        const Value data = Value::NewObject();
        for (const std::string& name : m_sendVariables) data.Set(name, FsmVariableUtils::GetVariableValue(GetGraph().FindVariable(name)));
        const auto scratch = VariableScratch::Instance();
        // There may be no scratch, and it may lack a name. Such a name adds nothing to the
        // request, so a graph variable of that name still counts.
        for (const std::string& name : m_sendVariablesFromScratch)
            if (scratch && scratch->ContainsKey(name)) data.Set(name, scratch->GetVariable(name));
        for (const auto [key, value] : sendData.Entries()) data.Set(key, value);
        // A new object for each request, so an action that is entered again doesn't see the
        // finished state of its last one.
        m_logic = std::make_shared<GenericServerTransactionLogic>(m_logicId, data);
        m_logic->Submit({this, &GenericServerLogicBaseAction::FinishedCallback});
    }
    // The server sees which of its data the game holds, and until when.
    void SendLogicWith(const BucketIds& ids)
    {
        const Value held = Value::NewObject();
        // Buckets the game doesn't hold are left out, and an expired one that is still there goes
        // along with its past time. With "shop" good until 500 and no "mail", the request carries
        // buckets = {shop: 500}.
        for (const std::string& id : ids)
            if (const Bucket bucket = FindBucket(id)) held.Set(id, bucket->GetExpireTime());
        SendLogic(Value::NewObject({{"buckets", held}}));
    }
    // Meant to be called from OnUpdate on each turn until the request has ended. SendLogic must
    // have run before, since m_logic is empty until then. Success sends no event: the action just
    // finishes.
    void FinishWithAnswer(const GraphEvent& failedEvent)
    {
        if (!m_logic->IsFinished()) return;
        Finish();
        if (!m_logic->HasSucceded()) SendEvent(failedEvent);
    }

private:
    std::string m_logicId;
    std::vector<std::string> m_sendVariables, m_sendVariablesFromScratch;
    bool m_readToFsm = false;
    engine::Ref<Variables> m_readToDataDictionary;
    // Made by SendLogic, then read by the callback and by FinishWithAnswer.
    std::shared_ptr<GenericServerTransactionLogic> m_logic;
    static const bool g_described;
};
// The derived actions describe only their own fields and take these from here, as "request",
// "send" and "read" in the example below show. The strings are what graphs write, so changing one
// breaks the graphs that use it.
const bool GenericServerLogicBaseAction::g_described = Describe<GenericServerLogicBaseAction>("ZT.Fsm.GenericServerLogicBaseAction")
                                                           .Set<&GenericServerLogicBaseAction::m_logicId>("request")
                                                           .Set<&GenericServerLogicBaseAction::m_sendVariables>("send")
                                                           .Set<&GenericServerLogicBaseAction::m_sendVariablesFromScratch>("send_scratch")
                                                           .Set<&GenericServerLogicBaseAction::m_readToFsm>("read")
                                                           .Set<&GenericServerLogicBaseAction::m_readToDataDictionary>("dictionary");

// <ZT.Fsm.SendGenericServerLogic request="getGamerCard" send="player_id" read="true" failed="ON_CLOSE"/>
class SendGenericServerLogic : public GenericServerLogicBaseAction {
    GraphEvent m_failedEvent;
    // Adds nothing of its own: the request carries just the variables that the action names.
    void OnEnter() override { SendLogic(); }
    void OnUpdate() override { FinishWithAnswer(m_failedEvent); }
    static const bool g_described;
};
const bool SendGenericServerLogic::g_described =
    Describe<SendGenericServerLogic>("ZT.Fsm.SendGenericServerLogic").Set<&SendGenericServerLogic::m_failedEvent>("failed");

// Asks for new data unless all of the buckets are still good.
class CheckDataBuckets : public GenericServerLogicBaseAction {
    BucketIds m_bucketIds;
    GraphEvent m_failedEvent;
    void OnEnter() override
    {
        // One bad bucket is enough for a request, and that request then names all of them, the
        // good ones too. An empty list counts as good and finishes at once. No request is made on
        // this path, so it relies on Finish to end the updates, which would read m_logic.
        if (std::ranges::all_of(m_bucketIds, IsValid))
            Finish();
        else
            SendLogicWith(m_bucketIds);
    }
    void OnUpdate() override { FinishWithAnswer(m_failedEvent); }
    static const bool g_described;
};
const bool CheckDataBuckets::g_described = Describe<CheckDataBuckets>("ZT.Fsm.CheckDataBuckets")
                                               .Set<&CheckDataBuckets::m_bucketIds>("buckets")
                                               .Set<&CheckDataBuckets::m_failedEvent>("failed");

// Sends nothing by itself: whoever holds it asks whether new data is needed, and for it.
class KeepDataBucketsUpToDate : public GenericServerLogicBaseAction {
public:
    // The same test as in CheckDataBuckets, so an empty list never needs an update. It takes no
    // account of a request under way: the holder has to see to it that Send isn't called again
    // meanwhile.
    bool RequiresUpdate() const { return !std::ranges::all_of(m_bucketIds, IsValid); }
    void Send()
    {
        // The request goes out before the event, so whoever reacts to the event finds it already
        // submitted. The class doesn't call Finish, neither here nor when the answer comes.
        SendLogicWith(m_bucketIds);
        SendEvent(m_sendingEvent);
    }

private:
    BucketIds m_bucketIds;
    GraphEvent m_sendingEvent, m_failedEvent, m_succeededEvent; // the last two are never sent
    static const bool g_described;
};
const bool KeepDataBucketsUpToDate::g_described = Describe<KeepDataBucketsUpToDate>("ZT.Fsm.KeepDataBucketsUpToDate")
                                                      .Set<&KeepDataBucketsUpToDate::m_bucketIds>("buckets")
                                                      .Set<&KeepDataBucketsUpToDate::m_sendingEvent>("sending")
                                                      .Set<&KeepDataBucketsUpToDate::m_failedEvent>("failed")
                                                      .Set<&KeepDataBucketsUpToDate::m_succeededEvent>("succeeded");

// Reading

class GetAllDataBucketVariables : public GraphAction {
    std::string m_bucketId;
    void OnEnter() override
    {
        Finish();
        // A missing bucket is passed over without a message, and the graph's variables keep their
        // values.
        if (const Bucket bucket = FindBucket(m_bucketId)) FsmVariableUtils::SetVaraiblesFromCollection(GetGraph(), bucket->GetData());
    }
    static const bool g_described;
};
const bool GetAllDataBucketVariables::g_described =
    Describe<GetAllDataBucketVariables>("ZT.Fsm.GetAllDataBucketVariables").Set<&GetAllDataBucketVariables::m_bucketId>("bucket");

// <ZT.Fsm.GetDataBucketVariable bucket="card" from="level" to="card_level"/>; without "to" into the variable of the same name
class GetDataBucketVariable : public GraphAction {
    std::string m_bucketId, m_variableName, m_targetVariableName;
    void OnEnter() override
    {
        // Finishing first means that the early return below can't leave the graph waiting for this
        // action.
        Finish();
        const Bucket bucket = FindBucket(m_bucketId);
        if (!bucket) return LogError("Couldn't find bucket " + m_bucketId);
        const Value value = bucket->GetObject(m_variableName);
        // This only reports. The empty value is still handed on to the target variable below.
        if (value.IsNull()) LogError(fmt::format("Couldn't find variable in bucket {} {}", m_bucketId, m_variableName));
        FsmVariableUtils::SetVaraibleFromObject(GetGraph(), m_targetVariableName.empty() ? m_variableName : m_targetVariableName, value);
    }
    static const bool g_described;
};
const bool GetDataBucketVariable::g_described = Describe<GetDataBucketVariable>("ZT.Fsm.GetDataBucketVariable")
                                                    .Set<&GetDataBucketVariable::m_bucketId>("bucket")
                                                    .Set<&GetDataBucketVariable::m_variableName>("from")
                                                    .Set<&GetDataBucketVariable::m_targetVariableName>("to");

// Its events are the wrong way round, and graphs are written to match: "yes" means that new data is needed.
class IsDataBucketValid : public GraphAction {
    std::string m_bucketId;
    GraphEvent m_yesEvent, m_noEvent;
    void OnEnter() override
    {
        Finish();
        // A bucket that isn't there sends "yes" as well, because IsValid is false for it.
        SendEvent(IsValid(m_bucketId) ? m_noEvent : m_yesEvent);
    }
    static const bool g_described;
};
const bool IsDataBucketValid::g_described = Describe<IsDataBucketValid>("ZT.Fsm.IsDataBucketValid")
                                                .Set<&IsDataBucketValid::m_bucketId>("bucket")
                                                .Set<&IsDataBucketValid::m_yesEvent>("yes")
                                                .Set<&IsDataBucketValid::m_noEvent>("no");

// The value is a picture's name or a list of them.
class PreloadImagesInDataBucket : public GraphAction {
    std::string m_bucketId, m_variableName;
    void OnEnter() override
    {
        // Finishes before anything is loaded, so the graph doesn't wait for the pictures. If the
        // bucket is missing, nothing is loaded and nothing is reported.
        Finish();
        const Bucket bucket = FindBucket(m_bucketId);
        if (!bucket) return;
        const Value value = bucket->GetObject(m_variableName);
        const auto load = [](const Value& name) { TableHooks::Current().m_loadTexture(name.ToText()); };
        // A single name is loaded here and the entries of a list by the line below, each turned
        // into text first.
        if (value.IsText()) load(value);
        std::ranges::for_each(value.Items(), load);
    }
    static const bool g_described;
};
const bool PreloadImagesInDataBucket::g_described = Describe<PreloadImagesInDataBucket>("ZT.Fsm.PreloadImagesInDataBucket")
                                                        .Set<&PreloadImagesInDataBucket::m_bucketId>("bucket")
                                                        .Set<&PreloadImagesInDataBucket::m_variableName>("variable");

// Waiting

// The value is a time of the server's clock. While there is none, this waits for it too.
class WaitForTimeInDataBucket : public GraphAction {
    std::string m_bucketId, m_variableName;
    std::optional<double> m_time;
    void OnEnter() override
    {
        // The action can be entered more than once, and a time left from the last round would end
        // the wait too early. The direct call to OnUpdate lets a time already past finish on
        // entry.
        m_time.reset();
        OnUpdate();
    }
    void OnUpdate() override
    {
        // Once a time has been read the bucket isn't looked up again, so later changes to its data
        // don't move the end of the wait. Until then each update tries again, both for the bucket
        // and for the key in it.
        const Bucket bucket = m_time ? nullptr : FindBucket(m_bucketId);
        if (bucket && bucket->ContainsKey(m_variableName)) m_time = bucket->GetDouble(m_variableName);
        // With a time of 1000 this waits at 999.5 and finishes at 1000.
        if (m_time && ServerTime::GetCurrentTimeInSeconds() >= *m_time) Finish();
    }
    static const bool g_described;
};
const bool WaitForTimeInDataBucket::g_described = Describe<WaitForTimeInDataBucket>("ZT.Fsm.WaitForTimeInDataBucket")
                                                      .Set<&WaitForTimeInDataBucket::m_bucketId>("bucket")
                                                      .Set<&WaitForTimeInDataBucket::m_variableName>("variable");

// In spite of its name it waits until the data is good, and graphs are written to match.
class WaitForBucketToExpire : public GraphAction {
    std::string m_bucketId;
    GraphEvent m_event;
    Bucket m_bucket;
    void OnEnter() override
    {
        // Forgets the bucket of the last round, so that each entry looks it up afresh.
        m_bucket.reset();
        OnUpdate();
    }
    void OnUpdate() override
    {
        // Looked up until it is found and then held, so the rest of the wait is about this one
        // object, even if the id should later lead to another.
        if (!m_bucket) m_bucket = FindBucket(m_bucketId);
        // The data counts as good only before its expiry: with 500 as the expire time the event
        // goes out at 499, while at 500 the action keeps waiting. It goes on once GetExpireTime
        // gives a time that is still ahead.
        if (!m_bucket || m_bucket->GetExpireTime() <= ServerTime::GetCurrentTimeInSeconds()) return;
        Finish();
        SendEvent(m_event);
    }
    static const bool g_described;
};
const bool WaitForBucketToExpire::g_described = Describe<WaitForBucketToExpire>("ZT.Fsm.WaitForBucketToExpire")
                                                    .Set<&WaitForBucketToExpire::m_bucketId>("bucket")
                                                    .Set<&WaitForBucketToExpire::m_event>("event");

}
