#pragma once
// Milestones of a new player that adverts are measured by. So far there is no instance.
#include "foundation/scene/SceneSingleton.h"
#include <string>

class AeoEvents : public ZT::SceneSingleton<AeoEvents> {
public:
    void OnResourceSpend(const std::string& type) { (void)type; }
    void OnHeroLevelUp() {}
    void OnHeroPromote() {}
    void OnFinishLevel(int numMatch5, bool won, const std::string& missionId) { (void)numMatch5, (void)won, (void)missionId; }
};
