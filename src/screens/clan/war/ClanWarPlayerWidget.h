#pragma once
// Somebody's garage on the map of a clan war: who guards it, how strong they are, and who is there right now. From here one attacks it, or
// changes one's own guards.
#include "engine/core/Component.h"
#include "player/versus/WarData.h"

class TransactionLogic;

class ClanWarPlayerWidget : public engine::Component {
public:
    void Init(WarData::WarPlayerPtr player, bool isPlayerClan);
    void Refresh();
    void SetSelected(bool selected); // who has seen a fresh defeat needs no mark there any more
    void OnAttack();                 // the road into the battle; who may not go there is told why
    void OnEditTeam();
    void OnInfo();

    const WarData::WarPlayerPtr& Player() const { return m_player; }
    bool IsLocalPlayer() const;
    bool IsSelected = false, IsPlayerClan = false;
    bool CanAttack = false;
    bool IsEngaged = false; // somebody else attacks it
    int Power = 0;

private:
    const WarData::WarClan& Clan() const;
    void ShowAttacker();
    engine::Task UpdateState();
    const char* WhyNot() const; // he can't attack it, as the key of a text; none when he can
    void OnReserveWarLogicFinished(TransactionLogic* logic);

    WarData::WarPlayerPtr m_player;
    bool m_newlyDefeated = false;
    engine::TaskHandle m_stateTask;
    static const bool g_described;
};
