/*
 * Keeps the server time at which each lock ends, replaced as a set or changed one by one, and
 * compares it with the clock when asked.
 */
#include "player/PlayerPermissions.h"
#include "foundation/serialiser/DictReader.h"
#include "server/ServerTime.h"

PlayerPermissions::PlayerPermissions()
{
    Handle("setPlayerPermissions", &PlayerPermissions::SetPlayerPermissions);
    Handle("onPermissionChanged", &PlayerPermissions::OnPermissionChanged);
}

void PlayerPermissions::SetPlayerPermissions(ZT::DictReader& reader)
{
    // Starts from zeros, so a lock that the push leaves out has ended. The held ones are replaced
    // only after all were read.
    decltype(m_permissionLocks) locks{};
    for (size_t kind = 0; kind < locks.size(); ++kind) reader.Serialise(engine::EnumText(eLocks(kind)), locks[kind]);
    m_permissionLocks = locks;
    m_permissionsChangedEvent();
}

void PlayerPermissions::OnPermissionChanged(ZT::DictReader& reader)
{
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
    // A lock until 1009.6 has 10 seconds left at 1000; a past one has 0. The upper bound keeps the
    // result within int.
    return int(std::clamp(std::nearbyint(m_permissionLocks.at(size_t(kind)) - ServerTime::GetCurrentTimeInSeconds()), 0., 2e9));
}
