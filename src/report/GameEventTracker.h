#pragma once
// Free-form events in named streams, of which only those that are switched on are recorded.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>
#include <string_view>
#include <vector>

namespace ZT {

class GameEventTracker : public engine::Component {
public:
    static void Log(std::string_view stream, const engine::Value& data);
    static void SetEnabledStreams(std::string_view list); // with commas between them
    void Awake() override;

private:
    std::vector<std::string> m_streams; // in lower case
    static const bool g_described;
};

}
