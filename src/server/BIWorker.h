#pragma once
// Takes the records of what players do. Nobody collects them yet: they end in the log of a development build.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string_view>

class BIWorker : public engine::Component {
public:
    void AddBaseParam(std::string_view key, const engine::Value& value) { m_baseParams.Set(key, value); } // part of every later record
    void track(std::string_view type, const engine::Value& parameters);

private:
    engine::Value m_baseParams = engine::Value::NewObject();
    static const bool g_described;
};
