/*
 * Maps the trees of offers to nested dicts: versions hold nodes, and nodes name their followers by
 * id in next and next_upsell. ReadGameData does nothing in this class, so game data leaves the
 * trees as they are.
 */
#include "gamedata/shop/OfferTreeParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

using ZT::DictSerialiser;

void OfferTreeParams::OfferNode::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("node", m_nodeId);
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("delay", m_delay);
    serialiser.Serialise("duration", m_duration);
    serialiser.Serialise("next", m_next);
    serialiser.Serialise("next_upsell", m_nextUpsell);
    // Puts the two conditions in a dict of their own, though they are plain fields of the node.
    serialiser.Serialise("blocks", [this](DictSerialiser& blocks) {
        blocks.Serialise("player_level", m_playerLevel);
        blocks.Serialise("campaign", m_campaign);
    });
    serialiser.Serialise("filter_low_value_offers", m_filterLowValueOffers);
}

void OfferTreeParams::TreeVersion::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("version", m_version);
    serialiser.Serialise("start_node", m_startNode);
    serialiser.SerialiseAsDict("nodes", "node", m_nodes);
}

void OfferTreeParams::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("latest_version", m_latestVersion);
    // A version's id is a number while the dict's ids are text, so two functions take the place of
    // a key's name: one gives the number, the other turns an id such as "3" back into 3.
    serialiser.SerialiseAsDict(
        "versions", m_versions, [](const TreeVersion& tree) { return tree.m_version; },
        [](TreeVersion& tree, const std::string& id) { tree.m_version = DictSerialiser::ConvertType<int>(id); });
}

const bool OfferTreeParams::g_described = engine::Describe<OfferTreeParams>("OfferTreeParams");
