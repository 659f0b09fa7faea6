#include "ui/spare/SetVariableScratchFromDataBucket.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/scene/SigslotController.h"
#include "server/buckets/ServerDataBucketController.h"
#include "ui/spare/VariableScratch.h"

using engine::Value;
using ZT::VariableScratch;

void SetVariableScratchFromDataBucket::OnEnable()
{
    if (m_updateOnEnable) UpdateScratch();
    ZT::SigslotController::RegisterSlot(*this, ServerDataBucketController::UPDATED_SIGNAL);
}

void SetVariableScratchFromDataBucket::OnDisable()
{
    ZT::SigslotController::UnRegisterSlot(*this, ServerDataBucketController::UPDATED_SIGNAL);
}

// Empty while the variable that belongs to it isn't set.
std::string SetVariableScratchFromDataBucket::BucketId() const
{
    if (m_appendScratchVariableId.empty()) return m_bucketId;
    const auto scratch = VariableScratch::Instance();
    if (!scratch || !scratch->ContainsKey(m_appendScratchVariableId)) return {};
    return m_bucketId + scratch->GetVariable(m_appendScratchVariableId).ToText();
}

void SetVariableScratchFromDataBucket::UpdateScratch()
{
    const auto buckets = ServerDataBucketController::Instance();
    const auto scratch = VariableScratch::Instance();
    const std::string id = BucketId();
    const auto bucket = buckets && scratch ? buckets->GetBucket(id) : nullptr;
    if (!bucket) return;
    Value data = bucket->GetData();
    for (const std::string& step : m_path) {
        data = Value(data[step]);
        if (!data.IsObject()) return ZT::Assert::LogError(fmt::format("Path in Bucket not found. bucket={} path={}", id, step), this);
    }
    for (const auto [name, value] : data.Entries())
        if (m_variableIds.empty() || std::ranges::count(m_variableIds, name)) scratch->SetVariable(name, value);
}

void SetVariableScratchFromDataBucket::OnTransitionInStarted()
{
    if (!m_updateOnEnable) UpdateScratch();
}

void SetVariableScratchFromDataBucket::OnBucketUpdated(std::shared_ptr<ServerDataBucket> bucket)
{
    if (bucket && bucket->GetId() == BucketId()) UpdateScratch();
}

const bool SetVariableScratchFromDataBucket::g_described =
    engine::Describe<SetVariableScratchFromDataBucket>("SetVariableScratchFromDataBucket")
        .Set<&SetVariableScratchFromDataBucket::m_bucketId>("bucket")
        .Set<&SetVariableScratchFromDataBucket::m_appendScratchVariableId>("append")
        .Set<&SetVariableScratchFromDataBucket::m_path>("path")
        .Set<&SetVariableScratchFromDataBucket::m_variableIds>("variables")
        .Set<&SetVariableScratchFromDataBucket::m_updateOnEnable>("update_on_enable")
        .On<&SetVariableScratchFromDataBucket::OnTransitionInStarted>("OnTransitionInStarted")
        .On<&SetVariableScratchFromDataBucket::UpdateScratch>("OnFocus")
        .On<&SetVariableScratchFromDataBucket::OnBucketUpdated>("OnBucketUpdated");
