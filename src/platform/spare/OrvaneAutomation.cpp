/*
 * Describes the test settings to the engine while statics are initialised, so no method has to be
 * called for it.
 */
#include "platform/spare/OrvaneAutomation.h"
#include "engine/core/Describe.h"

// The quoted names stand apart from the C++ ones: renaming a field doesn't change the name it is
// described under.
const bool OrvaneAutomation::g_described = engine::Describe<OrvaneAutomation>("OrvaneAutomation")
                                               .Set<&OrvaneAutomation::m_autoRunTest>("auto_run_test")
                                               .Set<&OrvaneAutomation::m_androidTestLoop>("android_test_loop")
                                               .Set<&OrvaneAutomation::m_clickLogging>("click_logging")
                                               .Set<&OrvaneAutomation::m_testName>("test_name")
                                               .Set<&OrvaneAutomation::m_waitTimeMultiplier>("wait_time_multiplier");
