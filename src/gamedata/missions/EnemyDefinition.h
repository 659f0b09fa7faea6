#pragma once
// Somebody to fight against: a look, a colour and a special.
#include "gamedata/AssetKeys.h"
#include "gamedata/effects/ActorSpecial.h"
#include "gamedata/GameEnums.h"

// How an enemy's counter of moves behaves.
NAMED_ENUM(eMoveCounterStyle, Standard, EveryTurn, Weakpoint)

struct EnemyDefinition {
    static constexpr const char* TABLE = "enemy/enemies";
    std::string m_id;
    std::string m_vehicleTemplate, m_characterTemplate; // in "Actors/"
    eElement m_element = eElement::Red;
    std::string m_niceName;      // text key
    std::string m_image;         // in battle
    std::string m_frontendImage; // on screens
    std::vector<ActorSpecial::Effect> m_specials;
    std::string m_specialName;
    std::string m_specialVisual;
    std::string m_manaSpeedDescription;
    float m_manaSpeed = 0; // mana for each tile
    eMoveCounterStyle m_moveStyle = eMoveCounterStyle::Standard;
    bool m_largeOnEnemiesScreen = false;

    std::string GetName() const; // in the player's language
    const std::string& GetSpecialName() const { return m_specialName; }
    std::string GetModel() const; // the driver, or else the car: most bosses never leave theirs
    float GetManaPerTile() const { return m_manaSpeed; }
    void GetAssetBundlesToPreload(AssetKeys& keys, bool isOnFoot, bool isVehicle) const;
    void Serialise(ZT::DictSerialiser& serialiser);
};
