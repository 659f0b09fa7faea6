#include "app/ScreenshotManager.h"
#include "engine/core/Describe.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "server/cloud/AmazonS3.h"
#include <filesystem>

void ScreenshotManager::TakeScreenshot(const std::string& name, eLocation location)
{
    if (std::exchange(m_busy, true)) return;
    StartTask(Take(name, location));
}

engine::Task ScreenshotManager::Take(std::string name, eLocation location)
{
    co_await engine::EndOfFrame();
    if (location == eLocation::LOCAL_CACHE) {
        const std::string path = engine::PathInside(engine::PlayerFolder(), name);
        if (!path.empty()) {
            engine::MakeFolder(std::filesystem::path(path).parent_path());
            engine::Picture::Instance().Capture().Save(path);
        }
    } else if (const auto storage = Get<AmazonS3>()) {
        const std::string path = engine::PlayerFolder() + "/screenshot.png";
        engine::Picture::Instance().Capture().Save(path);
        storage->PutFile(name + ".png", engine::ReadFile(path), {this, &ScreenshotManager::OnUploaded});
        engine::DeleteFile(path);
        co_return;
    }
    m_busy = false;
}

void ScreenshotManager::OnUploaded(bool, const std::string&) { m_busy = false; }

const bool ScreenshotManager::g_described = engine::Describe<ScreenshotManager>("ScreenshotManager");
