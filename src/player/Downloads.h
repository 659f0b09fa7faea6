#pragma once
// Has ready what the player may need soon. Without anybody who downloads, everything came with the game.
#include "foundation/Around.h"
#include <set>
#include <string>

class Downloads : public Around<Downloads> {
public:
    virtual ~Downloads() = default;

    virtual void PrecacheAsset(const std::string& /*key*/) {}
    virtual void CheckAssetBundles(const std::set<std::string>& /*keys*/) {}
    virtual void CheckNextMissionAssetBundles() {}
};
