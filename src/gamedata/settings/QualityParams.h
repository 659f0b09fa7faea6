#pragma once
// The table of device profiles.
#include "gamedata/GameTable.h"
#include "gamedata/Rows.h"
#include "gamedata/settings/DeviceProfile.h"

class QualityParams : public GameTable<QualityParams> {
public:
    Rows<DeviceProfile> m_profiles;

    bool IsReady() const { return !m_profiles.empty(); }
    std::shared_ptr<const DeviceProfile> GetProfile(eDevicePerformance quality) const;

    std::string_view GetGameDataId() const override { return "quality_params"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
