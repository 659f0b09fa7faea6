#include "Newcomer.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/graphics/Box.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "mission/screens/CutSceneScreen.h"
#include "player/PlayerTutorial.h"
#include "player/WhoPlays.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialScreen.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/widgets/SimpleStateMachine.h"
#include <fmt/ranges.h>

using engine::Pointer, engine::RectTransform, engine::Ref, engine::Vector2, ZT::FEScreenManager;

bool Newcomer::IsDone(PlayerTutorial::eLesson lesson) { return PlayerData::Instance() && PlayerData::GetTutorial()->IsLessonDone(lesson); }

bool Newcomer::Learn(const std::function<bool()>& isReached, double patience)
{
    const double end = GetWorld().GetClock().RealTime() + patience;
    while (!isReached()) {
        if (GetWorld().GetClock().RealTime() > end) return false;
        Act();
        Play(0.25);
    }
    return true;
}

void Newcomer::Note(const std::string& told)
{
    if (told.empty() || (!m_told.empty() && m_told.back() == told)) return;
    m_told.push_back(told);
    if (!m_savesPictures) return;
    Play(0.5);
    Save(fmt::format("lesson-{:02}-{}", m_told.size(), told));
}

std::string Newcomer::Told() const
{
    constexpr size_t MOST = 12;
    const size_t first = m_told.size() - std::min(m_told.size(), MOST);
    return fmt::format(" after {}", fmt::join(m_told.begin() + long(first), m_told.end(), ", "));
}

void Newcomer::Act()
{
    const auto screens = FEScreenManager::Instance();
    if (!screens || screens->IsTransitioning() || !screens->Get<engine::EventSystem>()->IsEnabled()) return;
    if (screens->IsAtScreen("CutSceneScreen")) {
        Note(CutSceneScreen::Instance()->CurrentCutScene());
        Press("TalkBox/Next", 0.1);
    } else if (screens->IsAtScreen("InitialPlayerProfileScreen")) {
        Press("Plate", 1);
        Pointer::Type("Rook");
        Press("InitialPlayerProfileScreen/Next", 1);
    } else if (screens->IsAtScreen("TutorialOverlay") && !TutorialScreen::Instance()->IsAside()) {
        FollowHand();
    } else if (const auto mark = GetWorld().FindObject("WayMark"); mark && Pointer::CanReach(*mark->Parent())) {
        Note(mark->Name());
        Pointer().Click(*mark->Parent());
    } else if (screens->IsScreenOnStack("Match3GridScreen") && M3Game::Instance() && M3Autoplay::CanMove()) {
        MakeMove();
    } else if (!screens->IsScreenOnStack("Match3GridScreen")) {
        Note(screens->GetCurrentScreen() ? screens->GetCurrentScreen()->Name() : "");
        PressWhatShines();
    }
}

void Newcomer::PressWhatShines()
{
    const auto screens = FEScreenManager::Instance();
    if (TutorialManager::IsActive() && (screens->IsAtScreen("HomeScreen") || screens->IsAtScreen("CampaignScreen")))
        return; // he is shown the way
    const engine::Color accent{1, 176 / 255.f, 32 / 255.f, 1};
    for (const Ref<engine::Button>& button : GetWorld().FindAll<engine::Button>())
        if (const auto face = button->GetBelow<engine::Box>(); face && std::abs(face->GetColor().g - accent.g) < 0.01f &&
                                                               std::abs(face->GetColor().b - accent.b) < 0.01f &&
                                                               Pointer::CanReach(button->Owner()))
            return Pointer().Click(button->Owner());
    constexpr int PATIENCE = 6;
    const bool isOnTheRoad = screens->IsScreenOnStack("AutoplayScreen");
    if (!isOnTheRoad && ++m_tapsInVain % PATIENCE == 0) return Pointer::PressKey(engine::eKey::Escape);
    Pointer().Click(engine::Picture::Instance().Size() / 2);
}

void Newcomer::FollowHand()
{
    const Ref<engine::SceneObject> hand = GetWorld().FindObject("Veil/Pointer");
    if (!hand) return;
    Note(GetWorld().FindObject("TutorialOverlay")->Get<ZT::Variables>()->GetString("message_state"));
    const engine::Rect shown = RectTransform::Of(*hand).ViewportBounds();
    const Vector2 screen = engine::Picture::Instance().Size(), middle = shown.Centre() * screen;
    const std::string way = hand->Get<ZT::SimpleStateMachine>()->GetState();
    const Vector2 half = shown.Size() * screen / 4;
    const auto swipe = [&](Vector2 from) { Pointer().Drag(middle + from * half, middle - from * half); };
    if (way == "Left") return swipe({1, 0});
    if (way == "Right") return swipe({-1, 0});
    if (way == "Up") return swipe({0, -1});
    if (way == "Down") return swipe({0, 1});
    Pointer().Click(middle);
}
