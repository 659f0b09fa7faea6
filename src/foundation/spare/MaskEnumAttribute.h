#pragma once
#include "engine/core/Enum.h"

// Says that a whole number is a set of an enumeration's flags, and how an editor shows them.
struct MaskEnumAttribute {
    enum class DisplayFormat : int32_t { ShowAsDropDown, ShowAsBoolList };
    const engine::EnumTable* EnumType;
    DisplayFormat Format = DisplayFormat::ShowAsDropDown;
};
