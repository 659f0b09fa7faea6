#pragma once
// A battle with its screen: what a player sees and touches.
#include "../battle/Battle.h"
#include "mission/hud/Match3HUD.h"
#include <string>

class BattleScreen : public Battle {
public:
    explicit BattleScreen(engine::ePicture picture = engine::ePicture::None, int width = 540, int height = 960, uint64_t seed = 1);
    void Show(const std::vector<MissionEnemy>& enemies, const std::string& layout = "front_3"); // until it can be played
    void Save(const std::string& name) const;                                                   // a picture, under build/pictures
    Match3HUD& Hud() { return *Match3HUD::Instance(); }
    engine::SceneObject& Find(std::string_view path) { return *m_world.FindObject(path); }
};
