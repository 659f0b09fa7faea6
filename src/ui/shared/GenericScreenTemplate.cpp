/*
 * Sets up a screen from data handed over at run time: it merges the values into the dictionary on
 * the same object, pushes the flow and then tells the objects below. Filling comes first, so that
 * a missing bucket stops Init before a flow has started. Without a dictionary on the object that
 * step is left out, and the graphs get no values either.
 */
#include "ui/shared/GenericScreenTemplate.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "server/buckets/ServerDataBucketController.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/variables/FsmVariableUtils.h"

namespace ZT {

using engine::Ref;

bool GenericScreenTemplate::Init(const GenericScreenData& data)
{
    if (Get<Variables>() && !FillDictionary(data)) return false;
    if (!m_flowFSM.empty()) FEFlowController::Instance()->PushFlowFsm(m_flowFSM);
    // Receivers share a copy, so they may keep it after the caller's data is gone.
    Owner().Broadcast("OnGenericScreenInit", std::make_shared<const GenericScreenData>(data));
    return true;
}

bool GenericScreenTemplate::FillDictionary(const GenericScreenData& data)
{
    Variables& dictionary = *Get<Variables>();
    for (const GenericScreenDefaultParam& param : m_defaultValues) dictionary.SetVariable(param.m_variable, param.m_defaultValue, false);
    for (const std::string& id : data.m_buckets) {
        const std::shared_ptr<ServerDataBucket> bucket = ServerDataBucketController::Instance()->GetBucket(id);
        if (!bucket) {
            Debug::LogErrorFormat("Failed to find bucket needed for mail screen {} - {}", data.m_screenName, id);
            // Defaults and earlier buckets stay written in the dictionary, but the graphs haven't
            // been touched.
            return false;
        }
        dictionary.SetVariables(bucket->GetData(), false);
    }
    dictionary.SetVariables(data.m_variables, false);
    // Called once, after all sources are in. The graphs come last, so they get the merged values.
    dictionary.UpdateVariables();
    for (const Ref<engine::Graph>& graph : m_fsms) {
        if (graph)
            FsmVariableUtils::SetVaraiblesFromDataDictionary(*graph, dictionary);
        else
            Debug::LogErrorCat("Null Fsm in generic screen template ", Name());
    }
    return true;
}

const bool GenericScreenTemplate::g_described = engine::Describe<GenericScreenTemplate>("ZT.GenericScreenTemplate")
                                                    .Set<&GenericScreenTemplate::m_flowFSM>("flow")
                                                    .Set<&GenericScreenTemplate::m_fsms>("graphs")
                                                    .Set<&GenericScreenTemplate::m_defaultValues>("defaults");

}
