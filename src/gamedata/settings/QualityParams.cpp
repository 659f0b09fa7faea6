#include "gamedata/settings/QualityParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void QualityParams::Serialise(ZT::DictSerialiser& serialiser) { serialiser.Serialise("profiles", m_profiles); }

std::shared_ptr<const DeviceProfile> QualityParams::GetProfile(eDevicePerformance quality) const
{
    return FindRow(m_profiles, &DeviceProfile::m_quality, quality);
}

const bool QualityParams::g_described = engine::Describe<QualityParams>("QualityParams");
