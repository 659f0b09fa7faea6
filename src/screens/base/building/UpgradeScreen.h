#pragma once
// What the next level of a building brings, costs and asks for. Say which building, then send "ON_ENTER_UPGRADE".
#include "engine/core/Component.h"

class BuildingData;
namespace ZT {
class Variables;
}

class UpgradeScreen : public engine::Component {
public:
    static void InitScreen(const BuildingData& data);
    void OnUpgradeClicked();

private:
    void OnTransitionInStarted();
    static const bool g_described;
};
