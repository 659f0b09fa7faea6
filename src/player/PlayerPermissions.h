#pragma once
// Until when something is withheld from the player.
#include "engine/core/Enum.h"
#include "engine/core/Event.h"
#include <array>
#include <string>

class TransactionLogic;

class PlayerPermissions : public engine::Object {
public:
    enum class eLocks { chat_messages, NUM };
    PlayerPermissions();
    void Destroy();
    engine::Event<> m_permissionsChangedEvent;
    bool HasPermission(eLocks kind) const;
    int GetBanTimeRemainingSecs(eLocks kind) const;

private:
    void SetPlayerPermissions(const std::string& json, TransactionLogic* logic);
    void OnPermissionChanged(const std::string& json, TransactionLogic* logic);
    std::array<double, size_t(eLocks::NUM)> m_permissionLocks{};
};
ENUM_NAMES(PlayerPermissions::eLocks, chat_messages, NUM)
