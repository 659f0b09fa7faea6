/*
 * Logs each record's type and its number of facts, but not the facts themselves.
 */
#include "server/BIWorker.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"

void BIWorker::track(std::string_view type, const engine::Value& parameters)
{
    Debug::LogFormat("BI record {} with {} facts", type, parameters.Size());
}

const bool BIWorker::g_described = engine::Describe<BIWorker>("BIWorker");
