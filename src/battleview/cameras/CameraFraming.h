#pragma once
// Turns a camera in its place, and opens it, so that boxes take a stated part of the picture. All measures are shares of a screen of 9:16;
// on a wider one things stay as large as there, on a narrower one they move towards the middle.
#include "battle/around/BattleCamera.h"
#include "battle/rules/M3Game.h"
#include "battleview/cameras/CameraTrackable.h"
#include <vector>

struct CameraFraming {
    static constexpr float TARGET_ASPECT = BattleCamera::USUAL_ASPECT;

    float m_aspect = TARGET_ASPECT, m_nearClip = 0.3f, m_farClip = 1000; // of the camera
    float m_width = 0.96f, m_maxHeight = 1000;                           // the boxes fill one of them, and none more
    float m_centreX = 0.5f, m_centreY = 0.8175f;
    float m_roll = 0; // of the camera about its view, in degrees

    // With no boxes there is nothing to look at: ask before.
    ZT::CameraManager::CameraPose Fit(engine::Vector3 position, const std::vector<M3Game::BoundsWithRotation>& boxes) const;
};
