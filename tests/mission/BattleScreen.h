#pragma once
// A battle with its screen: what a player sees and touches.
#include "../battle/Battle.h"
#include "battle/actors/Actor.h"
#include "engine/ui/pointer/Pointer.h"
#include "mission/hud/Match3HUD.h"
#include "ui/dd/Variables.h"
#include <string>

class BattleScreen : public Battle {
public:
    explicit BattleScreen(engine::ePicture picture = engine::ePicture::None, int width = 540, int height = 960, uint64_t seed = 1);
    void Show(const std::vector<MissionEnemy>& enemies, const std::string& layout = "front_3"); // until it can be played
    void Show(const std::vector<M3Game::ActorData>& enemies, const std::string& layout);

    Match3HUD& Hud() { return *Match3HUD::Instance(); }
    ZT::Variables& Shown() { return *Hud().Get<ZT::Variables>(); }
    engine::SceneObject& Find(const std::string& path) { return *m_world.FindObject("Match3GridLayer/Root/" + path); } // only active ones
    engine::SceneObject& Portrait(int index) { return Find("Panel/Crew/Row/" + std::to_string(index)); }
    ZT::Variables& Shown(engine::SceneObject& object) { return *object.Get<ZT::Variables>(); }
    engine::Vector2 PlaceOf(EnemyActor& enemy); // on the screen

    void Press(engine::Vector2 place, double seconds = 0.1); // and lets go
    void Press(const engine::SceneObject& object, double seconds = 0.1) { Press(engine::Pointer::PlaceOf(object), seconds); }
};
