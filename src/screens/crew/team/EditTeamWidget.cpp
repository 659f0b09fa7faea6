#include "screens/crew/team/EditTeamWidget.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "player/roster/RosterData.h"
#include "screens/crew/heroes/HeroTile.h"
#include "ui/dd/Variables.h"

void EditTeamWidget::OnInitItem(const engine::Value& data)
{
    SetTeam(data.AsRecord<EditTeamScreen::Team>());
    if (!m_team) return Debug::LogError(Name() + " received data that is not a EditTeamScreen.Team", this);
    if (!m_dd) m_dd = Get<ZT::Variables>();
    for (int i = 0; i < RosterData::MAX_TEAM_SIZE; ++i) RefreshHero(i);
}

void EditTeamWidget::SetTeam(EditTeamScreen::TeamPtr team)
{
    if (m_team) m_team->m_heroUpdated.Remove(this, &EditTeamWidget::RefreshHero);
    m_team = std::move(team);
    if (m_team) m_team->m_heroUpdated.Add(this, &EditTeamWidget::RefreshHero);
}

void EditTeamWidget::RefreshHero(int index)
{
    if (index < 0) return;
    const RosterData& roster = *PlayerData::GetRoster();
    const EditTeamScreen& screen = *EditTeamScreen::Instance();
    const auto hero = roster.GetHero(m_team->m_heroes.at(size_t(index)));
    const engine::Value place = engine::Value::NewObject(
        {{"index", index}, {"empty", !hero}, {"selected", screen.CurrentTeam() == m_team && screen.SelectedHeroIndex() == index}});
    if (hero) {
        const auto car = roster.GetCar(m_team->m_cars.at(size_t(index)));
        HeroTile::Fill(place, *hero);
        place.Set("power", hero->GetPower() + (car ? car->GetPower() : 0)); // all places together are as strong as the team
        place.Set("is_matching_category", HeroTile::IsMatchingCategory(hero.get(), car.get()));
    }
    m_dd->SetVariable(fmt::format("hero_{}", index + 1), place);
}

const bool EditTeamWidget::g_described = engine::Describe<EditTeamWidget>("EditTeamWidget").Requires<ZT::Variables>();
