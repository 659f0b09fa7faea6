#pragma once
// A page of the team screen: the heroes of one team, as "hero_1" to "hero_5".
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/lists/IGridPopulatorItem.h"

class EditTeamWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void RefreshHero(int index);
    void OnDestroy() override { SetTeam({}); }

private:
    void SetTeam(EditTeamScreen::TeamPtr team);
    EditTeamScreen::TeamPtr m_team;
    engine::Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
