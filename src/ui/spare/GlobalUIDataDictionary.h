#pragma once
// Beside a UIDataDictionary: makes it known under a key, so that listeners anywhere can bind to it. Those that wake before it find nothing.
#include "engine/core/Component.h"
#include <string>

namespace ZT {

class GlobalUIDataDictionary : public engine::Component {
public:
    void Awake() override;
    void OnDestroy() override;

private:
    std::string m_key;
    static const bool g_described;
};

}
