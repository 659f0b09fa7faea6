#pragma once
// Shows what a forge has made.
#include "engine/core/Event.h"
#include "gamedata/GameEnums.h"
#include "ui/screens/SingletonFEScreen.h"

class CollectCraftingDialog : public ZT::SingletonFEScreen<CollectCraftingDialog> {
public:
    static constexpr const char* OPENED_BY = "ON_COLLECT_CRAFTING";
    void Init(eResourceType item, int quantity);
    void OverrideExitAction(engine::Action<> callback) { m_exitOverrideCallback = std::move(callback); } // once, instead of the way back
    void Collect();

private:
    engine::Action<> m_exitOverrideCallback;
    static const bool g_described;
};
