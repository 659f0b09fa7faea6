/*
 * Holds an end time for each lock, in seconds of server time, and raises an event after each push.
 */
#pragma once
// Until when something is withheld from the player.
#include "engine/core/Enum.h"
#include "player/PlayerModel.h"
#include <array>
#include <string>

class PlayerPermissions : public PlayerModel {
public:
    // NUM must stay last, as it sizes the array.
    enum class eLocks { chat_messages, NUM };
    PlayerPermissions();
    engine::Event<> m_permissionsChangedEvent;
    bool HasPermission(eLocks kind) const;
    int GetBanTimeRemainingSecs(eLocks kind) const;

private:
    void SetPlayerPermissions(ZT::DictReader& reader);
    void OnPermissionChanged(ZT::DictReader& reader);
    // Indexed by eLocks; 0 lies long past and so withholds nothing.
    std::array<double, size_t(eLocks::NUM)> m_permissionLocks{};
};
ENUM_NAMES(PlayerPermissions::eLocks, chat_messages, NUM)

namespace PlayerData {
PlayerPermissions* GetPermissions();
}
