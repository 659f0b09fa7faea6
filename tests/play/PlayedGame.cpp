#include "PlayedGame.h"
#include "app/GameManager.h"
#include "engine/content/ProjectFolders.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <filesystem>
#include <fmt/format.h>

using engine::Picture, engine::Pointer, ZT::FEScreenManager;

PlayedGame::PlayedGame(const std::string& playerFolder, engine::ePicture picture)
    : GameRun({.content = "content", .builtContent = engine::BuiltContentFolder(), .playerFolder = playerFolder, .picture = picture})
{
}

static bool IsAt(const engine::SceneObject& object, std::string_view path)
{
    const size_t slash = path.rfind('/');
    if (slash == std::string_view::npos) return object.Name() == path;
    if (object.Name() != path.substr(slash + 1)) return false;
    for (engine::Ref<engine::SceneObject> above = object.Parent(); above; above = above->Parent())
        if (IsAt(*above, path.substr(0, slash))) return true;
    return false;
}

bool PlayedGame::Press(const std::string& path, double patience)
{
    constexpr double REACTION = 0.3; // seconds
    engine::Ref<engine::SceneObject> object;
    const auto canPress = [&] {
        const FEScreenManager& screens = *FEScreenManager::Instance();
        if (screens.IsTransitioning() || !screens.Get<engine::EventSystem>()->IsEnabled()) return false;
        for (const engine::Ref<engine::Button>& button : GetWorld().FindAll<engine::Button>())
            if (IsAt(button->Owner(), path) && Pointer::CanReach(button->Owner())) object = &button->Owner();
        return bool(object);
    };
    if (!PlayUntil(canPress, patience)) return false;
    Pointer().Click(*object);
    Play(REACTION);
    return true;
}

bool PlayedGame::WaitFor(const std::string& screen, double patience)
{
    return PlayUntil([&] { return FEScreenManager::Instance()->IsAtScreen(screen) && !FEScreenManager::Instance()->IsTransitioning(); },
                     patience);
}

void PlayedGame::Save(const std::string& name)
{
    std::filesystem::create_directories("build/pictures");
    Picture::Instance().Capture().Save("build/pictures/game-" + name + ".png");
}

std::string PlayedGame::Where() const
{
    const auto manager = GameManager::Instance();
    const auto flow = ZT::FEFlowController::Instance();
    const auto screens = FEScreenManager::Instance();
    return fmt::format("level {}{}, state {}, screen {}{}", manager ? engine::EnumText(manager->CurrentLevel()) : "none",
                       manager && manager->IsLoading() ? " is loading" : "", flow ? flow->GetCurrentStateName() : "none",
                       screens && screens->GetCurrentScreen() ? screens->GetCurrentScreen()->Name() : "none",
                       screens && screens->IsTransitioning() ? " moves" : "");
}
