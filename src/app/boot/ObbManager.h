#pragma once
// Makes sure that the content which comes apart from the program is there. On a desktop it comes with it: an empty file of its own says so.
#include "engine/core/Enum.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>

class ObbManager : public ZT::SceneSingleton<ObbManager> {
public:
    enum class eState { NONE, DOWNLOADING, READY, ERROR };
    eState State() const { return m_state; }
    void DownloadObb();                                      // unless it is there or on its way
    static void DeleteOldFiles(const std::string& mainPath); // other such files in its folder and below

private:
    std::string m_file = "content.obb"; // empty: there is nowhere to look for one
    eState m_state = eState::NONE;
    static const bool g_described;
};
ENUM_NAMES(ObbManager::eState, NONE, DOWNLOADING, READY, ERROR)
