/*
 * Describes LogWrapper to the engine, with its debug switch named debug_prints.
 */
#include "platform/spare/LogWrapper.h"
#include "engine/core/Describe.h"

const bool LogWrapper::g_described = engine::Describe<LogWrapper>("LogWrapper").Set<&LogWrapper::m_enableDebugPrints>("debug_prints");
