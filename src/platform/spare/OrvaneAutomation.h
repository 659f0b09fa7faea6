/*
 * Holds plain public values in one shared object, with the switches off by default.
 */
#pragma once
// The settings of automatic test runs.
#include "platform/core/OrvaneSingleton.h"

class OrvaneAutomation : public OrvaneSingleton<OrvaneAutomation> {
public:
    bool m_autoRunTest = false, m_androidTestLoop = false, m_clickLogging = false;
    std::string m_testName;
    // The default of 1 leaves a time multiplied by it unchanged.
    float m_waitTimeMultiplier = 1;

private:
    static const bool g_described;
};
