#pragma once
// Signals between components that don't know each other: a signal calls the operation of its name on each component that has registered for
// it, in order of registration.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>

namespace ZT {

class SigslotController : public engine::Component {
public:
    static constexpr int MAX_NUM_SIGNALS = 64, USUAL_SLOTS = 8;
    static engine::Ref<SigslotController> Instance();

    void RegisterSignal(const std::string& functionName, int maxSlots);
    static void RegisterSlot(engine::Component& toObject, const std::string& functionName); // twice for two calls a signal
    static void UnRegisterSlot(engine::Component& toObject, const std::string& functionName);
    bool CheckSlotExists(const engine::Component& toObject, const std::string& functionName) const;
    void SendSignal(const std::string& functionName, const engine::Value& argument = {});

    void Awake() override;

private:
    static const bool g_described;
};

}
