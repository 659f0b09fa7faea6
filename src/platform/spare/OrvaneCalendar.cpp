/*
 * Describes OrvaneCalendar to the engine by name, with no fields.
 */
#include "platform/spare/OrvaneCalendar.h"
#include "engine/core/Describe.h"

const bool OrvaneCalendar::g_described = engine::Describe<OrvaneCalendar>("OrvaneCalendar");
