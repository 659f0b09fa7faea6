#include "sound/AudioUtils.h"

namespace AudioUtils {

float NormalisedToDB(float normalised) { return LinearToDB(MIN_LINEAR + (MAX_LINEAR - MIN_LINEAR) * std::clamp(normalised, 0.f, 1.f)); }
float LinearToDB(float linear) { return std::log(linear) * INV_LN10 * 20; }
float DBToLinear(float db) { return std::pow(10.f, db / 20); }

}
