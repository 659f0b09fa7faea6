/*
 * Fills a list row with equipment from a data object. The data goes into the variables first, then
 * its type is looked up among the equipment definitions, and a match adds stars and info.
 */
#include "engine/core/Component.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "ui/dd/Variables.h"
#include "ui/lists/IGridPopulatorItem.h"
#include "ui/shared/PopupDescriptionWidget.h"

namespace ZT {

// Equipment in a list of what something costs or brings. None has more to tell.
class EquipmentListItem : public engine::Component, public IGridPopulatorItem {
    void OnInitItem(const engine::Value& data) override
    {
        if (!data.IsObject()) return Debug::LogError(Name() + " received data that is not a Dictionary<string, object>", this);
        const auto definition = EquipmentParams::Instance()->GetItemDef(data["type"].ToText());
        Variables& dd = *Get<Variables>();
        dd.SetVariables(data);
        // A type without a definition still has its plain data in the variables, and is_item tells
        // the view that no details follow.
        dd.SetVariable("is_item", bool(definition));
        if (!definition) return;
        dd.SetVariable("stars", int(definition->m_rarity) + 1);
        dd.SetVariable("info", definition->GetLocationDesc());
    }
    static const bool g_described;
};
const bool EquipmentListItem::g_described = engine::Describe<EquipmentListItem>("ZT.EquipmentListItem").Requires<Variables>();
}
