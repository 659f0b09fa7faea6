#include "player/PlayerPermissions.h"
#include "foundation/serialiser/DictReader.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"

PlayerPermissions::PlayerPermissions()
{
    ServerTransactionController::RegisterResponse("setPlayerPermissions", {this, &PlayerPermissions::SetPlayerPermissions});
    ServerTransactionController::RegisterResponse("onPermissionChanged", {this, &PlayerPermissions::OnPermissionChanged});
}

void PlayerPermissions::Destroy()
{
    ServerTransactionController::UnregisterResponse("setPlayerPermissions", {this, &PlayerPermissions::SetPlayerPermissions});
    ServerTransactionController::UnregisterResponse("onPermissionChanged", {this, &PlayerPermissions::OnPermissionChanged});
}

void PlayerPermissions::SetPlayerPermissions(const std::string& json, TransactionLogic*)
{
    ZT::DictReader reader(json);
    for (size_t kind = 0; kind < m_permissionLocks.size(); ++kind) {
        m_permissionLocks[kind] = 0;
        reader.Serialise(engine::EnumText(eLocks(kind)), m_permissionLocks[kind]);
    }
    m_permissionsChangedEvent();
}

void PlayerPermissions::OnPermissionChanged(const std::string& json, TransactionLogic*)
{
    const ZT::DictReader reader(json);
    const auto kind = ZT::DictReader::StaticCastEnum<eLocks>(reader.GetValue("lock_type"));
    if (reader.GetValue("lock_ts").IsNull()) throw engine::ValueError("onPermissionChanged tells no time");
    m_permissionLocks.at(size_t(kind)) = reader.GetValue("lock_ts").ToDouble();
    m_permissionsChangedEvent();
}

bool PlayerPermissions::HasPermission(eLocks kind) const
{
    return m_permissionLocks.at(size_t(kind)) < ServerTime::GetCurrentTimeInSeconds();
}

int PlayerPermissions::GetBanTimeRemainingSecs(eLocks kind) const
{
    return int(std::clamp(std::nearbyint(m_permissionLocks.at(size_t(kind)) - ServerTime::GetCurrentTimeInSeconds()), 0., 2e9));
}
