/*
 * Passes an item's data on to the Variables component beside it, which the description requires.
 * Data that isn't an object of values is logged as an error and leaves the variables as they were.
 */
#include "ui/lists/SimpleUIGridPopulatorItem.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "ui/dd/Variables.h"

namespace ZT {

void SimpleUIGridPopulatorItem::OnInitItem(const engine::Value& data)
{
    if (data.IsObject())
        Get<Variables>()->SetVariables(data);
    else
        Debug::LogError(Debug::ContextText(this) + " received data that is not a Dictionary<string, object>", this);
}

const bool SimpleUIGridPopulatorItem::g_described =
    engine::Describe<SimpleUIGridPopulatorItem>("ZT.SimpleUIGridPopulatorItem").Requires<Variables>();
}
