#pragma once
// Loads the texts of the player's language once, when it wakes: the built-in ones, or a longer copy of them in the player's folder.
#include "engine/core/Component.h"
#include <string>

namespace ZT {

class LocalizationInit : public engine::Component {
public:
    static bool ready();
    void Awake() override;

private:
    std::string m_lang, m_cacheFilename, m_debugLanguage;
    int64_t m_version = 0; // the length of the texts in use
    static const bool g_described;
};

}
