#include "player/clan/PlayerClanData.h"
#include "foundation/serialiser/DictReader.h"
#include "player/PlayerData.h"
#include "server/ServerTransactionController.h"

PlayerClanData::PlayerClanData()
{
    ServerTransactionController::RegisterResponse("setTitanData", {this, &PlayerClanData::SetTitanData});
    ServerTransactionController::RegisterResponse("addTitanAttack", {this, &PlayerClanData::AddTitanAttack});
    m_warData.Init();
}

void PlayerClanData::Destroy()
{
    m_warData.Destroy();
    ServerTransactionController::UnregisterResponse("setTitanData", {this, &PlayerClanData::SetTitanData});
    ServerTransactionController::UnregisterResponse("addTitanAttack", {this, &PlayerClanData::AddTitanAttack});
}

void PlayerClanData::Login(int) { m_warData.Login(); }

void PlayerClanData::Update()
{
    if (IsPlayerInClan()) m_warData.Update();
}

void PlayerClanData::SetTitanData(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    m_titanData.Serialise(reader);
    m_titanUpdatedEvents();
}

void PlayerClanData::AddTitanAttack(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    m_titanData.AddAttack(reader);
    m_titanUpdatedEvents();
}

bool PlayerClanData::HasTitanChest() const { return PlayerData::GetMailbox()->HasMail("titan_chest"); }
bool PlayerClanData::HasWarChest() const { return PlayerData::GetMailbox()->HasMail("war_chest"); }
