#pragma once
// Chooses the picture of the loading screen: that of the running summon event, else the usual one. It is remembered for the next start,
// which begins before the player is known.
#include "engine/core/Component.h"
#include <string>

class LoadingScreenImage : public engine::Component {
public:
    void OnEnable() override;

private:
    struct Choice {
        std::string m_picture;
        double m_until; // Unix seconds; -1 for ever
    };
    static Choice Choose();
    static const bool g_described;
};
