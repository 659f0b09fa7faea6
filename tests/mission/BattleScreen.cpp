#include "BattleScreen.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/EventSystem.h"
#include "foundation/text/LocalizationInit.h"
#include "mission/MissionController.h"
#include "ui/screens/FEScreenManager.h"

BattleScreen::BattleScreen(engine::ePicture picture, int width, int height, uint64_t seed) : Battle(seed, picture, width, height)
{
    m_world.Create("Missions").Add<MissionController>();
    BattleMission::Provide(m_mission);
    m_world.Create("Texts").Add<ZT::LocalizationInit>();
    m_world.Create("Events").Add<engine::EventSystem>();
    m_world.Instantiate("Frontend/ScreenManager");
    m_world.Instantiate("Frontend/Screens/Match3GridScreen");
    Wait(0.1);
}

void BattleScreen::Show(const std::vector<MissionEnemy>& enemies, const std::string& layout)
{
    std::vector<M3Game::ActorData> data;
    for (const MissionEnemy& enemy : enemies) data.push_back(std::make_shared<BattleEnemyData>(enemy, true));
    Show(data, layout);
}

void BattleScreen::Show(const std::vector<M3Game::ActorData>& enemies, const std::string& layout)
{
    Game().Init(0, enemies, layout);
    ZT::FEScreenManager::Instance()->PushScreen("Match3GridScreen", "game");
    for (int frame = 0; frame < 100 && !Hud().IsHudReady(); ++frame) Wait(0.03);
    Wait(0.5);
}

engine::Vector2 BattleScreen::PlaceOf(EnemyActor& enemy)
{
    return engine::Vector2(enemy.GetActor()->GetViewportBounds(*engine::Camera::Main()).m_centre) * engine::Picture::Instance().Size();
}

void BattleScreen::Press(engine::Vector2 place, double seconds)
{
    engine::Pointer finger;
    finger.Press(place);
    Wait(seconds);
    finger.Release();
    Wait(0.1);
}
