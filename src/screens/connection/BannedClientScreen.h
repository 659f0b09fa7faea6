#pragma once
// All that a banned player gets to see: the server's message, and a way to ask for help.
#include "engine/core/Component.h"

class BannedClientScreen : public engine::Component {
public:
    void OnEnable() override;
    void OnClick();

private:
    void Log(std::string_view action) const;
    int m_bannedPlayerId = -1;
    static const bool g_described;
};
