#pragma once
// What a new component is started from. Nothing uses it.
#include "engine/core/Component.h"
#include <memory>
#include <string>

namespace engine {
class Texture;
}

class ScriptTemplate : public engine::Component {
public:
    enum class EPlatformResolution : int32_t { k_eIPad, k_eIPhone };
    struct RankDef {
        std::string m_sName;
        std::shared_ptr<engine::Texture> m_icon;
    };
    static constexpr int k_nReviewLaunchCount = 5;

    static engine::Ref<ScriptTemplate> Get(); // made when it is first asked for, and kept from scene to scene
    float DoMagic(int nInput) const { return float(nInput); }

private:
    void Awake() override;
    int m_nCurrentLevel = -1;
    float m_fTileSizeX = 100;
    static const bool g_described;
};
