#pragma once
// The equipment that the player owns, and what each hero wears. Equipment grows like heroes do: it is fed with other pieces, and ascends.
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/MultiCollection.h"
#include "player/PlayerModel.h"
#include <map>
#include <memory>
#include <string>
#include <vector>

struct RarityDefinition;
class RosterHero;

class EquipmentData : public PlayerModel {
public:
    // Levels count from 1 within an ascension. A piece that the tables don't know any more has no stat and can't grow.
    class Item {
    public:
        std::string m_id; // its own, while m_defId tells what it is
        std::string m_defId;
        int m_ascension = 0;
        int m_xp = 0; // within the ascension

        virtual ~Item() = default;
        virtual void Serialise(ZT::DictSerialiser& serialiser);

        const std::shared_ptr<const EquipmentParams::ItemDefinition>& GetDefinition() const; // may be none

        int GetLevelAtXp(int xp) const;
        int GetLevel() const { return GetLevelAtXp(m_xp); }
        bool GetIsMaxLevelAtXp(int xp) const;
        bool IsMaxLevel() const { return GetIsMaxLevelAtXp(m_xp); }
        int GetXpSinceLevelUpAtXp(int xp) const; // past the end all that the last level took
        int GetXpSinceLevelUp() const { return GetXpSinceLevelUpAtXp(m_xp); }
        std::string GetLevelString() const;
        bool IsMaxAscension() const;

        float GetEffectStat() const;
        int GetPower() const { return 1; }

        MultiCollection GetAscensionCost(eElement element) const; // cash, and a piece of each rarity up to its own
        int GetCashCostPerFeeder() const;                         // for each piece fed to it
        int GetFeederXpPower(eElement element) const;             // what it gives a piece of that colour

    private:
        std::shared_ptr<const RarityDefinition> Rarity() const;
        int GetLevelOfAllAscensions(const RarityDefinition& rarity) const;
        mutable std::shared_ptr<const EquipmentParams::ItemDefinition> m_itemDef;
    };
    using ItemPtr = std::shared_ptr<Item>;
    using Items = std::vector<ItemPtr>;
    using Uids = std::vector<std::string>;

    EquipmentData();

    ItemPtr GetItem(const std::string& uid) const; // none when the player has no such piece
    Items GetAllItems() const { return m_items; }
    Uids GetSlots(const std::string& heroUid) const; // what the hero wears, in the order of its slots
    // What the player's hero gains from all that it wears, in that category. Heroes of others gain nothing.
    static float GetBonus(const RosterHero& hero, EquipmentParams::eCategory category);
    bool CanAfford(const MultiCollection& cost, const Item* excludedItem) const; // the equipment of it, without touching the excluded one

    void SetSlots(const std::string& heroUid, const Uids& slots) { m_slots[heroUid] = slots; }
    void DeleteSlots(const std::string& heroUid) { m_slots.erase(heroUid); } // of a hero who has left
    void RemoveItem(const Item& item);
    void _SpendEquipment(const MultiCollection& cost, const Item* excludedItem); // as much as there is

private:
    void SetHeroEquipment(ZT::DictReader& reader);
    Items m_items;
    std::map<std::string, Uids> m_slots; // by hero
};

namespace PlayerData {
EquipmentData* GetHeroEquipment();
}
