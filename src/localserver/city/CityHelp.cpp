// Hands for buildings: whoever builds asks for some, and each makes it faster.
#include "localserver/city/City.h"
#include <algorithm>
#include <cmath>

using engine::Value;

static constexpr double HAND_SAVES = 0.05; // of the time that a building takes

const Value* City::FindHelp(std::string_view uid) const
{
    for (const Value& help : m_state["helps"].Items())
        if (help["help_uid"].AsText() == uid) return &help;
    return nullptr;
}

void City::RemoveHelp(std::string_view uid)
{
    const Value& helps = m_state["helps"];
    for (size_t place = helps.Size(); place-- > 0;)
        if (helps[place]["help_uid"].AsText() == uid) helps.RemoveAt(place);
    m_news.push_back({"deleteClanHelp", Value::NewObject({{"help_uid", uid}})});
}

// For the player they come together, before he has put his phone down: one thank-you is enough. For the others there is time until the
// evening is over.
void City::AskForHelp(int id, std::string_view building, int index, double finish)
{
    engine::Random dice = NextDice();
    const std::string uid = fmt::format("help{}", NextNumber());
    const Value request = Value::NewObject({{"building_type", building}, {"index", index}});
    const Value help = Value::NewObject({{"help_uid", uid},
                                         {"player_id", id},
                                         {"version", 1},
                                         {"helpers", Value::NewList()},
                                         {"help_required", HANDS_FOR_A_BUILDING},
                                         {"help_collects", 0},
                                         {"expire_ts", finish},
                                         {"seconds", int(std::lround((finish - m_now) * HAND_SAVES))}, // each hand
                                         {"request", request}});
    m_state["helps"].Add(help);
    m_news.push_back({"setClanHelp", help.Copy()});
    const std::string name = NameOf(building);
    const Value words =
        IsPlayer(id) ? Value::NewList({"TEXT_Chat_NeedHandWithX", "TEXT_" + std::string(building)}) : Value(Words("help", name));
    Say(NOTICES, id, "build_help", Value::NewObject({{"help_uid", uid}, {"message", words}}));

    std::vector<int> others = OthersIn(OwnClan());
    std::erase(others, id);
    double willing = 0;
    for (const int other : others) willing += m_people.TemperOf(other).helps * m_people.Wakes(other, m_now);
    const int least = IsPlayer(id) ? 2 : 1, most = IsPlayer(id) ? HANDS_FOR_A_BUILDING : HANDS_FOR_A_BUILDING - 1; // one is the player's
    const int hands = std::clamp(int(std::lround(willing * 0.8)), least, most);
    double at = m_now;
    for (int hand = 0; hand < hands && !others.empty(); ++hand) {
        const int helper = Choose(others, dice, [&](int other) { return m_people.TemperOf(other).helps * m_people.Wakes(other, m_now); });
        std::erase(others, helper);
        at += !IsPlayer(id) ? float(dice.Range(200, 2400)) : hand == 0 ? float(dice.Range(12, 75)) : 0;
        if (at < finish) Plan(at, "hand", Value::NewObject({{"room", CLAN}, {"who", helper}, {"help", uid}}));
    }
}

bool City::CanHelp(const Value& help, int id) const
{
    return !(help["player_id"] == Value(id)) && help["help_required"].ToInt32() > 0 && m_now < help["expire_ts"].ToDouble() &&
           std::ranges::find(help["helpers"].Items(), Value(id)) == help["helpers"].Items().end();
}

bool City::LendHand(std::string_view uid, int id)
{
    const Value* found = FindHelp(uid);
    if (!found || !CanHelp(*found, id)) return false;
    const Value help = *found;
    const int asker = help["player_id"].ToInt32(), wanted = help["help_required"].ToInt32() - 1;
    help["helpers"].Add(id);
    help.Set("help_required", wanted);
    help.Set("help_collects", help["help_collects"].ToInt32() + 1);
    help.Set("version", help["version"].ToInt32() + 1);
    m_news.push_back({"setClanHelp", help.Copy()});

    engine::Random dice = NextDice();
    const std::string name = NameOf(help["request"]["building_type"].AsText());
    const auto happens = [&](double chance) { return double(dice.Value01()) < chance; };
    if (IsPlayer(id)) DoGood();
    if (!IsPlayer(id) && happens(IsPlayer(asker) ? 0.3 : 0.12)) Remark(CLAN, "hand", name, id, dice.Range(5, 40));
    if (!IsPlayer(asker) && happens(IsPlayer(id) ? 0.5 : wanted == 1 ? 0.4 : 0)) Remark(CLAN, "thanks", name, asker, dice.Range(20, 200));
    return true;
}
