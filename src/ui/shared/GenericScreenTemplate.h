#pragma once
// Fills a screen that the server describes, and starts its flow: the screens that mail opens.
#include "engine/core/Component.h"
#include "gamedata/settings/GenericScreenDefinition.h"
#include <string>
#include <vector>

namespace engine {
class Graph;
}

namespace ZT {

class GenericScreenTemplate : public engine::Component {
public:
    // Later sources win: the defaults, the buckets in their order, the screen's own variables. False when a bucket is missing. Then
    // everything below the screen gets "OnGenericScreenInit" with the data.
    bool Init(const GenericScreenData& data);

private:
    bool FillDictionary(const GenericScreenData& data);
    std::string m_flowFSM;
    std::vector<engine::Ref<engine::Graph>> m_fsms; // get the values as variables
    std::vector<GenericScreenDefaultParam> m_defaultValues;
    static const bool g_described;
};

}
