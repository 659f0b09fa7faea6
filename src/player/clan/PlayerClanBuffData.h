#pragma once
// When the player last took what the clan's buffs give each member for himself, by the server's clock.
namespace ZT {
class DictSerialiser;
}

class PlayerClanBuffData {
public:
    double BuildTime() const { return m_buildTime; }
    double CashVanTime() const { return m_cashVanTime; }
    double TitanFuel() const { return m_titanFuel; } // the timer of a fuel that holds one unit
    void _CollectBuildTime();
    void _CollectCashVan();
    void Serialise(ZT::DictSerialiser& serialiser);

private:
    double m_buildTime = 0, m_cashVanTime = 0, m_titanFuel = 0;
};
