#include "screens/crew/team/EditTeamRosterWidgets.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "player/roster/RosterData.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/HeroTile.h"
#include "ui/dd/Variables.h"

using engine::Value;

static EditTeamScreen& Screen() { return *EditTeamScreen::Instance(); }

static void ShowMarks(ZT::Variables& dd, const EditTeamScreen::RosterItem& item, std::string_view whyUnavailable)
{
    const Value marks = Value::NewObject({{"unavailable", whyUnavailable}, {"can_be_chosen", whyUnavailable.empty()}});
    HeroTile::FillTeams(marks, item.m_rosterString);
    HeroTile::Show(dd, marks);
}

// Heroes

void EditTeamRosterHeroWidget::OnInitItem(const Value& data)
{
    SetHero(data.AsRecord<EditTeamScreen::RosterHero>());
    if (!m_hero) return Debug::LogError(Name() + " received data that is not a Hero", this);
    if (!m_dd) m_dd = Get<ZT::Variables>();
    const Value tile = Value::NewObject({{"uid", m_hero->Id()}});
    HeroTile::Fill(tile, *m_hero->m_item);
    HeroTile::Show(*m_dd, tile);
    Refresh();
}

void EditTeamRosterHeroWidget::SetHero(std::shared_ptr<EditTeamScreen::RosterHero> hero)
{
    if (m_hero) m_hero->m_updated.Remove(this, &EditTeamRosterHeroWidget::Refresh);
    m_hero = std::move(hero);
    if (m_hero) m_hero->m_updated.Add(this, &EditTeamRosterHeroWidget::Refresh);
}

const char* EditTeamRosterHeroWidget::WhyUnavailable(bool isSelected) const
{
    if (HeroTile::IsTrainer(*m_hero->m_item)) return "TrainerHero";
    if (Screen().IsHeroBlocked(m_hero->Id())) return "AlreadyUsedHero";
    return !isSelected && Screen().IsHeroInCurrentTeam(m_hero->Id()) ? "AlreadyInTeam" : "";
}

void EditTeamRosterHeroWidget::Refresh()
{
    const bool isSelected = Screen().SelectedHeroId() == m_hero->Id();
    m_dd->SetVariable("selected", isSelected);
    ShowMarks(*m_dd, *m_hero, WhyUnavailable(isSelected));
}

void EditTeamRosterHeroWidget::ShowHeroCard()
{
    const auto car = PlayerData::GetRoster()->GetCar(Screen().GetCurrentCarSelection(m_hero->Id()));
    HeroCardScreen::Open(m_hero->m_item, car, HeroCardScreen::eMode::NORMAL);
}

void EditTeamRosterHeroWidget::SelectReplacement() { Screen().SelectReplacement(*m_hero->m_item); }

// Cars

void EditTeamRosterCarWidget::OnInitItem(const Value& data)
{
    SetCar(data.AsRecord<EditTeamScreen::RosterCar>());
    if (!m_car) return Debug::LogError(Name() + " received data that is not a Hero", this);
    if (!m_dd) m_dd = Get<ZT::Variables>();
    const Value tile = Value::NewObject({{"uid", m_car->Id()}});
    HeroTile::Fill(tile, *m_car->m_item);
    const auto driver = PlayerData::GetRoster()->GetHero(Screen().SelectedHeroForCar());
    tile.Set("is_matching_category", HeroTile::IsMatchingCategory(driver.get(), m_car->m_item.get()));
    HeroTile::Show(*m_dd, tile);
    Refresh();
}

void EditTeamRosterCarWidget::SetCar(std::shared_ptr<EditTeamScreen::RosterCar> car)
{
    if (m_car) m_car->m_updated.Remove(this, &EditTeamRosterCarWidget::Refresh);
    m_car = std::move(car);
    if (m_car) m_car->m_updated.Add(this, &EditTeamRosterCarWidget::Refresh);
}

void EditTeamRosterCarWidget::Refresh()
{
    const bool isSelected = Screen().SelectedCarId() == m_car->Id();
    m_dd->SetVariable("selected", isSelected);
    ShowMarks(*m_dd, *m_car, !isSelected && Screen().IsCarInCurrentTeam(m_car->Id()) ? "AlreadyInTeam" : "");
}

void EditTeamRosterCarWidget::ShowHeroCard() { Screen().ShowCarCardWithCurrentHero(m_car->m_item); }
void EditTeamRosterCarWidget::SelectReplacement() { Screen().SelectReplacement(*m_car->m_item); }

const bool EditTeamRosterHeroWidget::g_described = engine::Describe<EditTeamRosterHeroWidget>("EditTeamRosterHeroWidget")
                                                       .On<&EditTeamRosterHeroWidget::ShowHeroCard>("ShowHeroCard")
                                                       .On<&EditTeamRosterHeroWidget::SelectReplacement>("SelectReplacement")
                                                       .Requires<ZT::Variables>();
const bool EditTeamRosterCarWidget::g_described = engine::Describe<EditTeamRosterCarWidget>("EditTeamRosterCarWidget")
                                                      .On<&EditTeamRosterCarWidget::ShowHeroCard>("ShowHeroCard")
                                                      .On<&EditTeamRosterCarWidget::SelectReplacement>("SelectReplacement")
                                                      .Requires<ZT::Variables>();
