// What heroes wear: pieces grow by being fed others, and rise at the price of others.
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "gamedata/heroes/XpClimb.h"
#include "localserver/rules/Rules.h"

using engine::Value;

struct Piece {
    Value m_state;
    std::shared_ptr<const EquipmentParams::ItemDefinition> m_definition;
    std::shared_ptr<const RarityDefinition> m_rarity;
    int m_ascension = 0, m_level = 0; // the first level is 1
    Piece(Call& call, std::string_view uid)
        : m_state(call.Player().Equipment()[uid]), m_definition(EquipmentParams::Instance()->GetItemDef(m_state["d"].ToText())),
          m_rarity(m_definition ? LevelingParams::Instance()->GetRarityDef(m_definition->m_rarity) : nullptr)
    {
        if (!m_rarity) throw Refusal("there is no such equipment");
        m_ascension = m_state["a"].ToInt32();
        m_level = XpClimb(m_rarity.get(), m_ascension, m_state["x"].ToInt32()).EquipmentLevel();
    }
    int FeedsWith(eElement colour) const
    {
        const int levels = m_level + XpClimb::GetLevelsBefore(*m_rarity, m_ascension) - 1;
        const int power = m_rarity->GetFeedPower(levels);
        return m_definition->m_element == colour ? XpClimb::WithColourBonus(power) : power;
    }
};

static void LevelUpEquipment(Call& call)
{
    const std::string uid = call.Text("item_uid");
    const Piece piece(call, uid);
    const auto feeders = call.m_body["feeder_uids"].Items();
    call.Player().Take("cash", piece.m_rarity->GetFeedCost(piece.m_level - 1) * int(feeders.size()));
    int xp = piece.m_state["x"].ToInt32();
    for (const Value& feeder : feeders) {
        if (feeder.AsText() == uid) throw Refusal("nothing can be fed to itself");
        xp += Piece(call, feeder.AsText()).FeedsWith(piece.m_definition->m_element);
        call.Player().Equipment().Remove(feeder.AsText());
    }
    piece.m_state.Set("x", xp);
    call.PushEquipment();
    call.PushResources();
}

static void AscendEquipment(Call& call)
{
    const std::string uid = call.Text("item_uid");
    const Piece piece(call, uid);
    const eElement colour = piece.m_definition->m_element;
    if (piece.m_ascension >= piece.m_rarity->GetMaxAscension()) throw Refusal("it can't rise any further");
    call.Player().Take("cash", piece.m_rarity->GetAscensionCost(colour, piece.m_ascension).GetResourceCost(eResourceType::cash));
    // One piece of each rarity up to its own
    for (int rarity = 0; rarity <= int(piece.m_definition->m_rarity); ++rarity) {
        const auto needed = EquipmentParams::Instance()->GetItemDef(colour, eRarity(rarity));
        if (!needed) continue;
        std::string spent;
        for (const auto [other, state] : call.Player().Equipment().Entries())
            if (spent.empty() && other != uid && state["d"].AsText() == needed->m_id) spent = other;
        if (spent.empty()) throw Refusal("a piece to pay with is missing");
        call.Player().Equipment().Remove(spent);
    }
    piece.m_state.Set("a", piece.m_ascension + 1);
    piece.m_state.Set("x", 0);
    call.PushEquipment();
    call.PushResources();
}

static void EditHeroEquipment(Call& call)
{
    if (!call.m_body["slot_items"].IsList()) throw Refusal("a hero wears a list");
    call.State()["equipment"]["slots"].Set(call.Text("hero_id"), call.m_body["slot_items"]);
}

const Rules& EquipmentRules()
{
    static const Rules RULES = {
        {"levelUpEquipment", LevelUpEquipment}, {"ascendEquipment", AscendEquipment}, {"editHeroEquipment", EditHeroEquipment}};
    return RULES;
}
