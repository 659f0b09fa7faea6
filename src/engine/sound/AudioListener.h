#pragma once
// The ears of the world: sources that stand in it are heard from here.
#include "engine/core/Component.h"

namespace engine {

class AudioListener : public Component {
public:
    static Ref<AudioListener> Current(); // the one enabled last
    void OnEnable() override;
    void OnDisable() override;

private:
    static const bool g_described;
};

}
