#pragma once
// The sequences in which the server deals out offers. The game only writes this table.
#include "gamedata/ServerGameParamsEntry.h"
#include <vector>

class OfferTreeParams : public ServerGameParamsEntry {
public:
    struct OfferNode {
        std::string m_nodeId;
        std::string m_defId; // the offer it deals
        int m_delay = 0;
        int m_duration = 0;
        std::string m_next, m_nextUpsell; // nodes
        int m_playerLevel = 0;            // of those whom it may reach
        int m_campaign = 0;
        bool m_filterLowValueOffers = false;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    struct TreeVersion {
        int m_version = 0;
        std::string m_startNode;
        std::vector<OfferNode> m_nodes;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    int m_latestVersion = 0;
    std::vector<TreeVersion> m_versions;

    std::string_view GetGameDataId() const override { return "offer_tree"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;
    void ReadGameData(const engine::Value&) override {}

private:
    static const bool g_described;
};
