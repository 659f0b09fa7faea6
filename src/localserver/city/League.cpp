#include "localserver/city/League.h"
#include "gamedata/clan/ClanLeagueParams.h"
#include "localserver/city/TitanHunt.h"
#include <algorithm>
#include <cmath>

using engine::Value;

static constexpr double DAY = 86'400, SEASON = 28 * DAY, FIRST_MONDAY = 1'767'571'200;
static constexpr int LEAGUES = 5;

int League::SeasonAt(double time) { return int(std::floor((time - FIRST_MONDAY) / SEASON)); }
double League::EndOf(int season) { return FIRST_MONDAY + (season + 1) * SEASON; }

// By now: a titan each day, and a war each week. The stronger a clan is for its titan, the more of them it beats.
League::Standing League::Count(int clan) const
{
    const ClanLeagueParams& params = *ClanLeagueParams::Instance();
    const double since = std::max(EndOf(m_season - 1), m_city.Clan(clan)["founded"].ToDouble()); // the player's own has no past
    const int begin = int(since / DAY), today = int(m_at / DAY), seed = m_city.State()["seed"].ToInt32();
    const double members = double(m_city.Clan(clan)["members"].Size()), skill = 0.25 + 0.5 * members / City::MOST_MEMBERS;
    const size_t stars = size_t(m_city.TitanDifficulty(clan));
    Standing standing{.clan = clan};
    int kills = 0;
    for (int day = begin; day < today; ++day) {
        engine::Random dice = DiceOf(seed, {clan, day});
        const double titan = dice.Value01();
        if (stars < params.m_titanPoints.size() && !(clan == m_city.OwnClan() && day >= TitanHunt::Since(m_city))) {
            const auto& points = params.m_titanPoints[stars];
            standing.titanPoints +=
                titan < skill ? points.m_finishPoints + points.m_healthPoints : int(points.m_healthPoints * (1 - titan));
        }
    }
    for (int week = ClanWar::WeekAt(since); ClanWar::IsOver(week, m_at); ++week) {
        const ClanWar::Outcome war = ClanWar::OutcomeOf(m_city, week, clan);
        standing.warsWon += war.isWon;
        kills += war.beaten;
    }
    if (clan == m_city.OwnClan()) standing.titanPoints += TitanHunt::PointsIn(m_city, m_season);
    standing.points = (standing.titanPoints + standing.warsWon * params.m_warWinPoints + kills * params.m_warKillPoints) /
                      std::max(params.m_seasonPointsDivide, 1);
    return standing;
}

// Rivals stay the same until the season is over. A clan that is new settles them anew.
std::vector<int> League::ClansByStrength(int clan) const
{
    std::vector<int> clans = m_city.FindClans([](int) { return true; }), settled;
    const Value& leagues = m_city.State()["leagues"];
    if (leagues["season"] == Value(m_season))
        for (const Value& id : leagues["clans"].Items())
            if (std::ranges::count(clans, id.ToInt32())) settled.push_back(id.ToInt32());
    if (std::ranges::count(settled, clan)) return settled;
    std::ranges::stable_sort(clans, {}, [this](int id) { return m_city.Score(id); });
    const Value ids = Value::NewList();
    for (const int id : clans) ids.Add(id);
    m_city.State().Set("leagues", Value::NewObject({{"season", m_season}, {"clans", ids}}));
    return clans;
}

Value League::Describe(int clan) const
{
    std::vector<Standing> all;
    for (const int id : ClansByStrength(clan)) all.push_back(Count(id)); // like plays against like
    const size_t place = size_t(std::ranges::find(all, clan, &Standing::clan) - all.begin());
    const size_t league = place * LEAGUES / all.size();
    const auto isRival = [&](const Standing& one) { return size_t(&one - all.data()) * LEAGUES / all.size() == league; };
    std::vector<Standing> rivals;
    std::ranges::copy_if(all, std::back_inserter(rivals), isRival);
    std::ranges::stable_sort(rivals, std::greater(), &Standing::points);

    const Value clans = Value::NewList();
    const Value told =
        Value::NewObject({{"league", league + 1}, {"num_clans", rivals.size()}, {"clans", clans}, {"finish_time", EndOf(m_season)}});
    for (const Standing& rival : rivals) {
        const Value& facts = m_city.Clan(rival.clan);
        clans.Add(Value::NewObject({{"clan_id", rival.clan},
                                    {"name", facts["name"]},
                                    {"symbol", facts["symbol"]},
                                    {"position", clans.Size() + 1},
                                    {"points", rival.points},
                                    {"wars_won", rival.warsWon},
                                    {"is_player", rival.clan == clan}}));
        if (rival.clan != clan) continue;
        told.Set("position", clans.Size());
        told.Set("points", rival.points);
        told.Set("player_clan", Value::NewObject({{"titan_points", TitanHunt::PointsNow(m_city)}}));
    }
    return told;
}

// Nothing that a full store would turn away
Value League::PrizeFor(int league, int position)
{
    const int medal = std::max(4 - position, 0); // 3 for gold
    return Value::NewObject({{"gems", 10 * league + 5 * medal}, {"summon_tokens", 1 + medal}, {"campaign_flasks", 1 + medal}});
}
