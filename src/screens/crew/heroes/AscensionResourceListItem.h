#pragma once
// Something that an ascension takes: "have/need", in green or red, and on request where it is found.
#include "engine/core/Component.h"
#include "gamedata/GameEnums.h"
#include "ui/lists/IGridPopulatorItem.h"

class PopupDescriptionWidget;

namespace ZT {

class AscensionResourceListItem : public engine::Component, public IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void OnShowInfo(engine::Ref<PopupDescriptionWidget> popup);

private:
    eResourceType m_type = eResourceType::NUM;
    bool m_hasInfo = false;
    static const bool g_described;
};

}
