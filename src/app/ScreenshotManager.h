#pragma once
// Takes a picture of what the player sees, one at a time.
#include "foundation/scene/SceneSingleton.h"
#include <string>

class ScreenshotManager : public ZT::SceneSingleton<ScreenshotManager> {
public:
    enum class eLocation { S3, LOCAL_CACHE };                         // the cloud storage, or the player's folder
    void TakeScreenshot(const std::string& name, eLocation location); // nothing while another is being taken

private:
    engine::Task Take(std::string name, eLocation location);
    void OnUploaded(bool success, const std::string& picture);
    bool m_busy = false;
    static const bool g_described;
};
