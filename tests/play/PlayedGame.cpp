#include "PlayedGame.h"
#include "app/GameManager.h"
#include "battle/actors/BattleActor.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/content/ProjectFolders.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/Selectable.h"
#include "gamedata/GameEnums.h"
#include "mission/hud/PlayerHeroWidget.h"
#include "server/ServerTransactionController.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <filesystem>
#include <fmt/format.h>

using engine::Picture, engine::Pointer, ZT::FEScreenManager;

PlayedGame::PlayedGame(const std::string& playerFolder, engine::ePicture picture, int width, int height, ePlayer newPlayer)
    : GameRun({.content = "content",
               .builtContent = engine::BuiltContentFolder(),
               .playerFolder = playerFolder,
               .picture = picture,
               .width = width,
               .height = height},
              {}, newPlayer)
{
}

KeptPlayer::KeptPlayer() : m_folder((std::filesystem::temp_directory_path() / "sevenlanes-player-XXXXXX").string())
{
    if (!mkdtemp(m_folder.data())) throw std::system_error(errno, std::generic_category(), m_folder);
}
KeptPlayer::~KeptPlayer() { std::filesystem::remove_all(m_folder); }

void PlayedGame::DrawWell() { engine::Preferences::Current().SetInt("EditorQuality", int(eDevicePerformance::BEST)); }

static bool IsAt(const engine::SceneObject& object, std::string_view path)
{
    const size_t slash = path.rfind('/');
    if (slash == std::string_view::npos) return object.Name() == path;
    if (object.Name() != path.substr(slash + 1)) return false;
    for (engine::Ref<engine::SceneObject> above = object.Parent(); above; above = above->Parent())
        if (IsAt(*above, path.substr(0, slash))) return true;
    return false;
}

static constexpr double REACTION = 0.4;     // seconds
static constexpr double SECOND_LOOK = 0.55; // that he needs to see that there is another button now

engine::Ref<engine::SceneObject> PlayedGame::FindButton(const std::string& path, double patience)
{
    engine::Ref<engine::SceneObject> object;
    PlayUntil(
        [&] {
            const FEScreenManager& screens = *FEScreenManager::Instance();
            if (screens.IsTransitioning() || !screens.Get<engine::EventSystem>()->IsEnabled()) return false;
            for (const engine::Ref<engine::Selectable>& button : GetWorld().FindAll<engine::Selectable>())
                if (IsAt(button->Owner(), path) && Pointer::CanReach(button->Owner())) object = &button->Owner();
            return bool(object);
        },
        patience);
    if (object) Play(SECOND_LOOK); // a quicker press would be taken for one that was meant for what lay there before
    return object;
}

bool PlayedGame::Press(const std::string& path, double patience)
{
    const auto object = FindButton(path, patience);
    if (!object) return false;
    Pointer().Click(*object);
    Play(REACTION);
    return true;
}

bool PlayedGame::Hammer(const std::string& path)
{
    const auto object = FindButton(path, 20);
    for (int i = 0; i < 3 && object; ++i) {
        Pointer().Click(*object);
        Play(0.05);
    }
    Play(REACTION);
    return bool(object);
}

bool PlayedGame::WaitFor(const std::string& screen, double patience)
{
    return PlayUntil([&] { return FEScreenManager::Instance()->IsAtScreen(screen) && !FEScreenManager::Instance()->IsTransitioning(); },
                     patience);
}

bool PlayedGame::Settle(double patience)
{
    constexpr int FRAMES = 10; // in which nothing happens
    int still = 0;
    const auto isSettled = [&] {
        const auto manager = GameManager::Instance();
        const auto screens = FEScreenManager::Instance();
        const bool isStill = manager && manager->CurrentLevel() >= GameManager::eLevel::FRONTEND && !manager->IsLoading() &&
                             !screens->IsTransitioning() && !screens->IsScreenOnStack("LoadingScreen") &&
                             !ServerTransactionController::Instance()->IsBusy(true);
        return (still = isStill ? still + 1 : 0) >= FRAMES;
    };
    return PlayUntil(isSettled, patience);
}

void PlayedGame::MakeMove()
{
    const Match3Controller& board = *Match3Controller::Instance();
    const auto placeOf = [&](TilePoint point) { return Pointer::PlaceOf(board.FindTile(point)->Owner()); };
    for (const engine::Ref<PlayerHeroWidget>& portrait : engine::World::Current().FindAll<PlayerHeroWidget>()) {
        const engine::Ref<BattleActor> hero = portrait->BattleActor();
        if (hero && hero->IsManaReady()) return Pointer().Click(portrait->Owner());
    }
    if (const auto special = board.FindSpecialTile()) return Pointer().Click(placeOf(special->Point()));
    TilePoint a, b;
    if (M3Autoplay::Instance()->FindBestHint(a, b) != M3Autoplay::eHintState::NoMatch) Pointer().Drag(placeOf(a), placeOf(b));
}

bool PlayedGame::Fight(double patience)
{
    constexpr double BETWEEN_MOVES = 0.5; // seconds
    const double end = GetWorld().GetClock().RealTime() + patience;
    const auto isOver = [] { return !FEScreenManager::Instance()->IsScreenOnStack("Match3GridScreen"); };
    const auto canMove = [] { return M3Game::Instance() && M3Autoplay::CanMove(); };
    const auto isToldFirst = [] { return FEScreenManager::Instance()->IsAtScreen("CutSceneScreen"); };
    if (!PlayUntil([&] { return !isOver() || isToldFirst(); })) return false;
    if (isToldFirst()) Press("Skip");
    if (!PlayUntil([&] { return !isOver(); })) return false;
    while (GetWorld().GetClock().RealTime() < end) {
        if (!PlayUntil([&] { return isOver() || canMove(); }, patience)) return false;
        // Between two waves it is gone for a while.
        if (isOver() && !PlayUntil([&] { return !isOver(); }, 15)) return true;
        if (!canMove()) continue;
        MakeMove();
        Play(BETWEEN_MOVES);
    }
    return false;
}

void PlayedGame::Rest(double seconds)
{
    Step(std::max(1.0, seconds));
    Play(0.2);
}

bool PlayedGame::IsQuiet() { return !ServerTransactionController::Instance()->IsBusy(true); }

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
