#pragma once
// A screen as its author writes it down; the server sends it as GenericScreenData.
#include "foundation/serialiser/ColorItem.h"
#include "foundation/serialiser/StringItem.h"
#include "gamedata/settings/GenericScreenData.h"
#include <map>

namespace ZT {

class DictWriter;

class GenericScreenDefinition {
public:
    using Colors = std::map<std::string, engine::Color>; // by name

    std::string ID, m_screenName;
    GenericScreenData::eMissingTextureBehaviour m_missingTextureBehaviour = GenericScreenData::eMissingTextureBehaviour::WAIT;
    std::string m_notes;                 // stay with the author
    std::vector<StringItem> m_strings;   // variables with their texts
    std::vector<StringItem> m_colorRefs; // variables with the names of shared colours
    std::vector<ColorItem> m_colors;     // variables with colours of their own
    std::vector<std::string> m_requiredVariables, m_requiredImages, m_requiredDataBuckets;

    void Write(DictWriter& writer, const Colors& shared); // throws when there is no such shared colour
};

// The value of a screen's variable when nobody gives one.
struct GenericScreenDefaultParam {
    std::string m_variable, m_defaultValue;

private:
    static const bool g_described;
};

}
