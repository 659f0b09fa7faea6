#include "mission/screens/ResultPopupScreen.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "mission/MissionController.h"
#include "server/buckets/ServerDataBucketController.h"
#include "sound/MusicManager.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"

using engine::Value;

void ResultPopupScreen::OnTransitionInStarted()
{
    const eMissionState state = MissionController::Instance()->GetState();
    m_dd->SetVariable("state", state);
    m_dd->SetVariable("show_busy", false);
    m_dd->SetVariable("rewards", Value::NewObject());
    ShowCrew();
    const int loot = MissionController::Instance()->ResourceTotal, left = M3Game::Instance() ? M3Game::Instance()->EnemiesRemaining() : 0;
    m_dd->SetVariable("shows_bag", state == eMissionState::Won && loot > 0);
    m_dd->SetVariable("enemies_left", left > 0 ? ZT::Localization::Format("TEXT_XEnemiesRemaining", left) : "");
    m_dd->SetVariable("bag", 0);
    if (loot > 0) StartTask(FillBag(loot));
    if (const auto music = MusicManager::Instance()) music->StopMusic("at_once");
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound(state == eMissionState::Won ? "win" : "lose");
}

void ResultPopupScreen::ShowCrew()
{
    const Value crew = Value::NewList();
    if (M3Game::Instance())
        for (const auto& hero : M3Game::Instance()->PlayerActors()) {
            if (!hero) continue;
            const std::string id = hero->GetBattleActor()->Data()->GetDefId();
            crew.Add(Value::NewObject({{"id", hero->Health().IsDead() ? id + "_hurt" : id}, {"color", hero->Color()}}));
        }
    m_dd->SetVariable("crew", crew);
    m_dd->SetVariable("crew_size", int(crew.Size()));
}

engine::Task ResultPopupScreen::FillBag(int loot)
{
    co_await engine::Seconds(2); // first the crew
    m_dd->SetVariable("bag", loot);
}

void ResultPopupScreen::ShowRewards()
{
    if (const auto results = ServerDataBucketController::Instance()->GetBucket("mission.results"))
        m_dd->SetVariable("rewards", results->GetObject("rewards"));
}

void ResultPopupScreen::ShowBusy() { m_dd->SetVariable("show_busy", true); }

const bool ResultPopupScreen::g_described =
    engine::Describe<ResultPopupScreen>("ResultPopupScreen").On<&ResultPopupScreen::OnTransitionInStarted>("OnTransitionInStarted");
