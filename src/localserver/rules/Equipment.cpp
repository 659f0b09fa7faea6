// What heroes wear: pieces grow by being fed others, and rise at the price of others.
#include "gamedata/heroes/EquipmentParams.h"
#include "localserver/rules/Rules.h"
#include "rules/EquipmentPrice.h"
#include "rules/Feeding.h"
#include "rules/XpClimb.h"

using engine::Value;

struct Piece {
    Value m_state;
    std::shared_ptr<const EquipmentParams::ItemDefinition> m_definition;
    std::shared_ptr<const RarityDefinition> m_rarity;
    Piece(Call& call, std::string_view uid)
        : m_state(call.Player().Equipment()[uid]), m_definition(EquipmentParams::Instance()->GetItemDef(m_state["d"].ToText())),
          m_rarity(m_definition ? LevelingParams::Instance()->GetRarityDef(m_definition->m_rarity) : nullptr)
    {
        if (!m_rarity) throw Refusal("there is no such equipment");
    }
    int Ascension() const { return m_state["a"].ToInt32(); }
    Feeding::Grown Grown() const { return {*m_rarity, Ascension(), m_state["x"].ToInt32()}; }
};

static void LevelUpEquipment(Call& call)
{
    const std::string uid = call.Text("item_uid");
    const Piece piece(call, uid);
    const auto feeders = call.m_body["feeder_uids"].Items();
    call.Player().Take("cash", Feeding::GetEquipmentCost(piece.Grown()) * int(feeders.size()));
    int xp = piece.m_state["x"].ToInt32();
    for (const Value& feeder : feeders) {
        if (feeder.AsText() == uid) throw Refusal("nothing can be fed to itself");
        const Piece fed(call, feeder.AsText());
        xp += Feeding::GetEquipmentXp(fed.Grown(), fed.m_definition->m_element == piece.m_definition->m_element);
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
    if (piece.Ascension() >= piece.m_rarity->GetMaxAscension()) throw Refusal("it can't rise any further");
    if (!XpClimb(piece.m_rarity.get(), piece.Ascension(), piece.m_state["x"].ToInt32()).IsEquipmentAtTop())
        throw Refusal("it has levels left to reach");
    const MultiCollection price = GetAscensionPrice(piece.m_definition->m_rarity, piece.m_definition->m_element, piece.Ascension());
    call.Player().Take(price.GetResourceCollection());
    for (const auto& needed : price.m_equipmentItems) {
        std::string spent;
        for (const auto [other, state] : call.Player().Equipment().Entries())
            if (spent.empty() && other != uid && state["d"].AsText() == needed.m_equipmentType) spent = other;
        if (spent.empty()) throw Refusal("a piece to pay with is missing");
        call.Player().Equipment().Remove(spent);
    }
    piece.m_state.Set("a", piece.Ascension() + 1);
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
