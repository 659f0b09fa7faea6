#pragma once
// What small signs tell of the clan's titan: whether it needs the player, and how full the chest is that the clan earns with it.
#include "engine/core/Component.h"
#include "engine/ui/pointer/Handlers.h"
#include <string>

class TitanBreadcrumbWidget : public engine::Component {
public:
    static std::string GetState(); // "CHEST" to be opened, "FUEL" to fight it, or "INACTIVE"
    void OnEnable() override;

private:
    static const bool g_described;
};

class TitanChestWidget : public engine::Component, public engine::IPointerClickHandler {
public:
    void Refresh();
    void OnClicked(); // opens it, or tells what is missing
    void OnEnable() override;
    void OnDisable() override;
    void OnPointerClick(engine::PointerEventData&) override { OnClicked(); }

private:
    void OnFocus();
    bool m_refreshOnNextFocus = false;
    static const bool g_described;
};
