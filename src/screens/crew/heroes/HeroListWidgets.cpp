#include "screens/crew/heroes/HeroListWidgets.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/items/EquipmentData.h"
#include "player/versus/PlayerRaidData.h"
#include "player/versus/WarData.h"
#include "screens/account/GamerCard.h"
#include "screens/crew/heroes/equipment/EquipmentTile.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "screens/crew/heroes/HeroTile.h"
#include "screens/crew/heroes/XpBar.h"
#include "server/buckets/ServerDataBucketController.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"
#include "ui/screens/FEScreenManager.h"
#include <fmt/format.h>

using engine::Value;

static const WarData& War() { return PlayerData::GetClanData()->GetWarData(); }

// The card lies on the stack of the list, and leads back there.
static void ShowCard(const engine::Component& item, const RosterData::HeroPtr& hero, const RosterData::CarPtr& car, bool carFirst)
{
    if (!hero && !car) return;
    const std::string stack = ZT::FlowStackOf(item.Owner());
    HeroCardScreen::OpenOn(stack, hero, car, HeroCardScreen::eMode::VIEW_ONLY, carFirst);
    HeroCardScreen::Instance()->OverrideExitAction([stack] { ZT::SendFlowEvent("ON_BACK", stack); });
}

template <class T> static std::shared_ptr<T> ReadRecord(const Value& data)
{
    const auto record = std::make_shared<T>();
    ZT::DictReader reader(data);
    record->Serialise(reader);
    return record->GetDefinition() ? record : nullptr;
}

// The card of another player lists heroes and cars, each hero beside the car at the same place. The same entry is looked for, not one like it.
static Value FindPartner(const Value& entry, const char* list, const char* partners)
{
    const auto card = GamerCard::Loaded();
    if (!card || !ZT::FEScreenManager::Instance()->IsScreenOnStack("GamerCard")) return {};
    const auto profile = ServerDataBucketController::Instance()->GetBucket(fmt::format("profile_info.{}", card->GetPlayerId()));
    if (!profile) return {};
    const auto entries = profile->GetObject(list).Items(), others = profile->GetObject(partners).Items();
    for (size_t place = 0; place < std::min(entries.size(), others.size()); ++place)
        if (entry.Find("d") && entries[place].Find("d") == entry.Find("d")) return others[place];
    return {};
}

// Heroes

void HeroCardWidget::OnInitItem(const Value& data)
{
    m_carData = nullptr;
    if (const auto hero = data.AsRecord<RosterData::Hero>()) return Init(hero, hero->GetDefinition());
    if (const auto definition = data.AsRecord<const HeroDefinition>()) return Init(nullptr, definition);
    if (!data.IsObject()) return Init(nullptr, nullptr);
    if (const Value car = FindPartner(data, "team", "cars"); car.IsObject()) m_carData = ReadRecord<RosterData::Car>(car);
    const auto hero = ReadRecord<RosterData::Hero>(data);
    Init(hero, hero ? hero->GetDefinition() : nullptr);
}

void HeroCardWidget::Init(RosterData::HeroPtr heroData, std::shared_ptr<const HeroDefinition> heroDef)
{
    m_heroData = std::move(heroData);
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("is_set", bool(heroDef));
    if (!heroDef) return;
    const Value tile = Value::NewObject(24);
    if (m_heroData) ShowRecord(tile);
    tile.Set("name", heroDef->GetName());
    tile.Set("stars", int(heroDef->m_rarity) + 1);
    tile.Set("color", engine::EnumText(heroDef->m_element));
    tile.Set("empty", false);
    tile.Set("id", heroDef->m_id);
    tile.Set("def_id", heroDef->m_id);
    HeroTile::Show(dd, tile);
}

void HeroCardWidget::ShowRecord(const Value& tile)
{
    HeroTile::Fill(tile, *m_heroData);
    HeroTile::FillTeams(tile, m_heroData->m_id.empty() ? "" : PlayerData::GetRoster()->GetFirstTeamIdContainingHero(m_heroData->m_id));
    tile.Set("index", m_heroData->m_id);
    if (const auto fighter = std::dynamic_pointer_cast<const WarData::WarTeamHero>(m_heroData)) {
        tile.Set("health", fighter->Health());
        tile.Set("health_percent", fighter->m_maxHealth > 0 ? float(fighter->Health()) / float(fighter->m_maxHealth) : 0.0f);
        if (const auto car = War().GetWarHeroCar(*m_heroData)) m_carData = car;
    }
    const auto rival = PlayerData::GetRaidData()->Opponent();
    for (size_t i = 0; rival && i < std::min(rival->m_team.size(), rival->m_cars.size()); ++i)
        if (rival->m_team[i] == m_heroData && rival->m_cars[i]) m_carData = rival->m_cars[i];
}

void HeroCardWidget::ShowHeroCard() { ShowCard(*this, m_heroData, m_carData, false); }

// Cars

void CarCardWidget::OnInitItem(const Value& data)
{
    m_heroData = nullptr;
    RosterData::CarPtr car = data.AsRecord<RosterData::Car>();
    if (car) m_heroData = War().GetWarHero(*car);
    if (!car && data.IsObject()) {
        car = ReadRecord<RosterData::Car>(data);
        if (const Value hero = FindPartner(data, "cars", "team"); hero.IsObject()) m_heroData = ReadRecord<RosterData::Hero>(hero);
    }
    Init(car && car->GetDefinition() ? car : nullptr);
}

void CarCardWidget::Init(RosterData::CarPtr car)
{
    m_carData = std::move(car);
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("is_set", bool(m_carData));
    dd.SetVariable("empty", !m_carData);
    if (!m_carData) return;
    const Value tile = Value::NewObject(16);
    HeroTile::Fill(tile, *m_carData);
    tile.Set("name", m_carData->GetName());
    HeroTile::Show(dd, tile);
}

void CarCardWidget::ShowHeroCard() { ShowCard(*this, m_heroData, m_carData, true); }

// Equipment

void HeroEquipmentWidget::OnInitItem(const Value& data)
{
    const auto item = PlayerData::GetHeroEquipment()->GetItem(data["id"].ToText());
    if (!item) return;
    const Value tile = Value::NewObject({{"id", item->m_id}});
    EquipmentTile::Fill(tile, *item);
    HeroTile::Show(*Get<ZT::Variables>(), tile);
}

// Experience

void HeroXpBuffWidget::OnInitItem(const Value& data)
{
    if (!data.IsObject()) return Debug::LogError(Name() + " received data that is not a Dictionary<string, object>", this);
    m_hero = PlayerData::GetRoster()->GetHero(data["id"].ToText());
    if (!m_hero) return;
    const int xp = data["xp"].ToInt32(), gain = data["xp_delta"].ToInt32();
    m_startXp = xp - gain;
    m_endXp = xp;
    m_totalXpForAscension = LevelingParams::Instance()->GetRarityDef(m_hero->GetRarity())->GetTotalXp(m_hero->m_ascension);
    const Value tile = Value::NewObject(16);
    HeroTile::Fill(tile, *m_hero);
    HeroTile::Show(*Get<ZT::Variables>(), tile);
    Get<ZT::Variables>()->SetVariable("xp_delta", gain);
    UpdateUI(m_startXp);
}

void HeroXpBuffWidget::UpdateUI(int xp)
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    const XpBar bar(*m_hero, xp);
    const bool isFull = xp >= m_totalXpForAscension;
    dd.SetVariable("level", isFull ? "MAX" : std::to_string(bar.m_level + 1));
    dd.SetVariable("xp_max", bar.m_max);
    dd.SetVariable("xp", isFull ? bar.m_max : bar.m_xp);
    dd.SetVariable("xp_progress", isFull ? 1 : bar.m_fill);
}

void HeroXpBuffWidget::StartXpTween(float duration)
{
    if (m_hero) StartTask(FeedXp(duration));
}

engine::Task HeroXpBuffWidget::FeedXp(float duration)
{
    for (float time = 0; time < duration;) {
        co_await engine::NextFrame();
        time += engine::World::Current().DeltaTime();
        UpdateUI(int(std::nearbyint(engine::Lerp(float(m_startXp), float(m_endXp), std::min(1.0f, time / duration)))));
    }
}

const bool HeroCardWidget::g_described =
    engine::Describe<HeroCardWidget>("HeroCardWidget").On<&HeroCardWidget::ShowHeroCard>("ShowHeroCard").Requires<ZT::Variables>();
const bool CarCardWidget::g_described =
    engine::Describe<CarCardWidget>("CarCardWidget").On<&CarCardWidget::ShowHeroCard>("ShowHeroCard").Requires<ZT::Variables>();
const bool HeroEquipmentWidget::g_described = engine::Describe<HeroEquipmentWidget>("HeroEquipmentWidget").Requires<ZT::Variables>();
const bool HeroXpBuffWidget::g_described =
    engine::Describe<HeroXpBuffWidget>("HeroXpBuffWidget").On<&HeroXpBuffWidget::StartXpTween>("StartXpTween").Requires<ZT::Variables>();
