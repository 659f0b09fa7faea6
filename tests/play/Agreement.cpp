#include "Agreement.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "localserver/Account.h"
#include "localserver/Documents.h"
#include "player/base/BaseData.h"
#include "player/items/EquipmentData.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include <map>

using engine::Value;

using Facts = std::map<std::string, std::string>;

static std::string Join(const auto& texts)
{
    std::string joined;
    for (const auto& text : texts) joined += fmt::format("{},", text);
    return joined;
}
static std::string JoinTexts(const Value& list)
{
    std::vector<std::string> texts;
    for (const Value& item : list.Items()) texts.push_back(item.ToText());
    return Join(texts);
}

static Facts KnownHere()
{
    Facts facts;
    facts["level"] = std::to_string(PlayerData::GetLevel());
    facts["campaign"] = std::to_string(PlayerData::GetNextCampaignLevel());
    for (const eResourceType type : PlayerResources::ResourceTypes())
        if (const int held = PlayerData::GetResources()->GetResource(type)) facts[engine::EnumText(type)] = std::to_string(held);
    facts["fuel"] = std::to_string(PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::campaign_fuel));
    for (int mission = 0; mission < PlayerData::GetNextCampaignLevel(); ++mission)
        facts[fmt::format("stars of {}", mission)] = std::to_string(PlayerData::GetProgress()->GetCampaignStars(mission));

    const RosterData& roster = *PlayerData::GetRoster();
    for (const auto& hero : roster.GetHeroes())
        facts[hero->m_id] = fmt::format("{} a{} x{} s{}", hero->m_defId, hero->m_ascension, hero->m_xp, hero->m_specialSkillLevel);
    for (const auto& car : roster.GetCars()) facts[car->m_id] = fmt::format("{} l{}", car->m_defId, car->m_level);
    for (const std::string& team : roster.GetTeamIds())
        if (const std::string heroes = Join(roster.GetTeamHeroes(team)); heroes.size() > RosterData::MAX_TEAM_SIZE)
            facts["team " + team] = heroes;
    for (const auto& item : PlayerData::GetHeroEquipment()->GetAllItems())
        facts[item->m_id] = fmt::format("{} a{} x{}", item->m_defId, item->m_ascension, item->m_xp);

    for (const auto& building : PlayerData::GetBase()->GetAllBuildings()) {
        std::string& fact = facts[fmt::format("plot {}", building->PlotIndex())];
        fact = fmt::format("{} l{}", engine::EnumText(building->BuildingType()), building->Level());
        if (PlayerData::GetBase()->IsUpgrading(*building)) fact += " grows";
        if (const auto workshop = std::dynamic_pointer_cast<ResearchCraftingBuildingData>(building);
            workshop && workshop->NumTrainingSinceStart())
            fact += fmt::format(" makes {}", workshop->NumTrainingSinceStart());
    }
    return facts;
}

static Facts KnownThere(const Value& account)
{
    Facts facts;
    facts["level"] = account["level"].ToText();
    facts["campaign"] = account["campaign"].ToText();
    for (const auto [name, held] : account["resources"].Entries())
        if (engine::ParseEnum<eResourceType>(name) && held.ToInt32()) facts[std::string(name)] = held.ToText();
    int most = 0;
    float refill = 0, wait = 0;
    PlayerResources::GetFuelParams(PlayerResources::eFuelType::campaign_fuel, most, refill);
    facts["fuel"] = std::to_string(PlayerResources::GetFuel(account["resources"]["campaign_fuel"].ToDouble(), most, refill, wait));
    for (int mission = 0; mission < account["campaign"].ToInt32(); ++mission)
        facts[fmt::format("stars of {}", mission)] = std::to_string(Account::Level(account["progress"]["campaign_stars"], mission));

    const Value& roster = account["roster"];
    for (const auto [id, hero] : roster["heroes"].Entries())
        facts[std::string(id)] =
            fmt::format("{} a{} x{} s{}", hero["d"].AsText(), hero["a"].ToInt32(), hero["x"].ToInt32(), hero["s"].ToInt32());
    for (const auto [id, car] : roster["cars"].Entries())
        facts[std::string(id)] = fmt::format("{} l{}", car["d"].AsText(), car["l"].ToInt32());
    for (const auto [id, team] : roster["teams"].Entries())
        if (const std::string heroes = JoinTexts(team); std::atoi(std::string(id).c_str()) && heroes.size() > RosterData::MAX_TEAM_SIZE)
            facts["team " + std::string(id)] = heroes;
    for (const auto [id, item] : account["equipment"]["items"].Entries())
        facts[std::string(id)] = fmt::format("{} a{} x{}", item["d"].AsText(), item["a"].ToInt32(), item["x"].ToInt32());

    const Value& base = account["base"];
    for (const auto [type, buildings] : base.Entries())
        for (size_t index = 0; index < buildings.Size(); ++index) {
            const Value& building = buildings[index];
            if (!building.Contains("plot")) continue;
            std::string& fact = facts["plot " + building["plot"].ToText()];
            fact = fmt::format("{} l{}", type, building["level"].ToInt32());
            for (const Value& builder : base["builders"].Items())
                if (builder["type"].AsText() == type && builder["index"].ToInt32() == int(index)) fact += " grows";
            if (const int number = building["train_num"].ToInt32()) fact += fmt::format(" makes {}", number);
        }
    return facts;
}

Value AccountOnServer() { return Documents::ReadAll(engine::PlayerFolder() + "/server", "account-")["account-1"]; }

std::string WhereTheyDiffer()
{
    const Facts here = KnownHere(), there = KnownThere(AccountOnServer());
    std::string text;
    const auto tell = [&](const std::string& name, const std::string& a, const std::string& b) {
        if (a != b) text += fmt::format("{}: {} here, {} there; ", name, a, b);
    };
    for (const auto& [name, fact] : here) tell(name, fact, there.contains(name) ? there.at(name) : "nothing");
    for (const auto& [name, fact] : there)
        if (!here.contains(name)) tell(name, "nothing", fact);
    return text;
}
