#pragma once
// A place where stages are played: the scenes that make it up, and whether enemies come there on foot or in vehicles.
#include "gamedata/AssetKeys.h"

namespace ZT {
class DictSerialiser;
}

struct LocaleDefinition {
    static constexpr const char* TABLE = "mission/locales";
    std::string m_id;
    std::string m_environmentScene;
    std::string m_logicScene; // may be empty
    std::string m_lightingScene;
    bool m_isOnFoot = false;
    bool m_isVehicle = false;

    void Serialise(ZT::DictSerialiser& serialiser);
    void GetRequiredAssetBundles(AssetKeys& scenes) const;
    void LoadRequiredAssetBundles() const; // asks for the downloads
};
