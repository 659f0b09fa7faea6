// What is said, and who answers.
#include "localserver/city/City.h"
#include <algorithm>
#include <numeric>

using engine::Value;

static const Value& LinesFor(const City::Book& book, std::string_view occasion)
{
    const Value& talk = book.people["talk"][occasion];
    return talk.IsList() ? talk : book.people[occasion];
}

// A line comes back only when its list is used up. Each city has an order of its own.
size_t City::NextOf(std::string_view occasion, size_t count) const
{
    const Value& said = m_state["said"];
    const size_t place = size_t(said[occasion].ToInt32()) % count;
    said.Set(occasion, place + 1);
    int64_t list = 0;
    for (const char letter : occasion) list = list * 31 + letter;
    engine::Random dice = DiceOf(m_seed, {list});
    std::vector<size_t> order(count);
    std::iota(order.begin(), order.end(), 0);
    for (size_t last = count; last > 1; --last) std::swap(order[last - 1], order[size_t(dice.Range(0, int(last)))]);
    return order[place];
}

std::string_view City::MarkFor(std::string_view occasion)
{
    const auto found = std::ranges::find(MARKS, occasion, &std::pair<std::string_view, std::string_view>::first);
    return found != std::end(MARKS) ? found->second : std::string_view();
}

// Without a name, a line that needs none.
std::string City::Words(std::string_view occasion, const std::string& name) const
{
    const Value& lines = LinesFor(m_book, occasion);
    const std::string_view mark = MarkFor(occasion);
    for (size_t tries = 0; tries < lines.Size(); ++tries) {
        std::string line = lines[NextOf(occasion, lines.Size())].ToText();
        if (!mark.empty() && !name.empty())
            for (size_t at = 0; (at = line.find(mark, at)) != line.npos; at += name.size()) line.replace(at, mark.size(), name);
        if (line.find('{') == line.npos) return line;
    }
    return {};
}

std::string City::NameOf(std::string_view building) const { return m_book.text("TEXT_" + std::string(building)); }

// Rooms

std::string City::RoomId(std::string_view room) const
{
    return room == EVERYBODY ? m_book.everybody : fmt::format("{}:{}", room == CLAN ? "clan" : "clan_notif", OwnClan());
}

Value City::Sent(std::string_view room, const Value& line) const
{
    const Value sent = line.Copy();
    const auto speaker = Find(line["player_id"].ToInt32());
    sent.Set("room_id", RoomId(room));
    sent.Set("name", speaker.name);
    sent.Set("avatar", speaker.avatar);
    sent.Set("level", speaker.level);
    return sent;
}

void City::Say(std::string_view room, int id, std::string_view type, const Value& data)
{
    constexpr size_t MOST_LINES = 50;
    const Value line = Value::NewObject({{"type", type}, {"player_id", id}, {"ts", WholeNow()}, {"id", NextNumber()}});
    if (!data.Contains("n")) line.Set("n", line["id"]); // by speaker, time and number the game knows what it has
    for (const auto [key, value] : data.Entries()) line.Set(key, value);
    const Value& lines = m_state[room];
    lines.Add(line);
    if (lines.Size() > MOST_LINES) lines.RemoveAt(0);
    m_news.push_back({"chat/msg", Sent(room, line)});
}

Value City::Lines(std::string_view room, int since) const
{
    const Value told = Value::NewList();
    for (const Value& line : m_state[room].Items())
        if (line["ts"].ToInt32() >= since) told.Add(Sent(room, line));
    return told;
}

void City::ForgetNonces(std::string_view room)
{
    for (const Value& line : m_state[room].Items())
        if (IsPlayer(line["player_id"].ToInt32())) line.Set("n", -1);
}

void City::Remark(std::string_view room, std::string_view occasion, const std::string& name, int by, double after)
{
    engine::Random dice = NextDice();
    if (!by) by = ChooseSpeaker(WhoIsSilent(room), dice);
    const std::string words = by ? Words(occasion, name) : "";
    if (!words.empty()) PlanLine(room, by, words, after);
}

// Those who neither spoke last nor are about to; all when there are no others.
std::vector<int> City::WhoIsSilent(std::string_view room) const
{
    const std::vector<int> all = room == EVERYBODY ? Everybody() : OthersIn(OwnClan());
    std::vector<int> silent = all;
    for (const Value& plan : m_state["plans"].Items())
        if (plan["what"].AsText() == "say" && plan["room"].AsText() == room) std::erase(silent, plan["who"].ToInt32());
    if (const auto lines = m_state[room].Items(); !lines.empty()) std::erase(silent, lines.back()["player_id"].ToInt32());
    return silent.empty() ? all : silent;
}

void City::PlanLine(std::string_view room, int by, std::string_view words, double after)
{
    Plan(m_now + after, "say", Value::NewObject({{"room", room}, {"who", by}, {"message", words}}));
}

int City::ChooseSpeaker(const std::vector<int>& among, engine::Random& dice) const
{
    return Choose(among, dice, [&](int id) { return m_people.TemperOf(id).talks * m_people.Wakes(id, m_now); });
}

// Among themselves

void City::TalkAmongThemselves(std::string_view room, std::vector<int> crowd, engine::Random& dice)
{
    const int hour = m_people.Hour(m_now), first = ChooseSpeaker(crowd, dice);
    if (!first) return;
    const double begin = dice.Range(0, 540);
    const auto happens = [&](double chance) { return double(dice.Value01()) < chance; };
    std::erase(crowd, first);
    const auto answer = [&](std::string_view occasion) {
        if (const int other = ChooseSpeaker(crowd, dice)) PlanLine(room, other, Words(occasion), begin + dice.Range(20, 240));
    };
    const char* const greeting = hour >= 6 && hour < 10    ? "morning"
                                 : hour >= 17 && hour < 22 ? "evening"
                                 : hour >= 23 || hour < 5  ? "night"
                                                           : nullptr;
    if (greeting && room == CLAN && happens(hour >= 17 && hour < 22 ? 0.3 : 0.6)) {
        PlanLine(room, first, Words(greeting), begin);
        if (happens(0.25)) answer("to_greeting");
    } else if (happens(0.6) || crowd.size() < 2) { // an exchange may need three
        const std::string words = Words("small_talk");
        PlanLine(room, first, words, begin);
        const bool isQuestion = words.ends_with('?');
        if (happens(isQuestion ? 0.6 : 0.2)) answer(isQuestion ? "to_question" : "to_anything");
    } else
        PlayExchange(room, first, crowd, begin, dice);
}

void City::PlayExchange(std::string_view room, int first, std::vector<int> others, double after, engine::Random& dice)
{
    const Value& exchanges = LinesFor(m_book, "exchanges");
    const Value& exchange = exchanges[NextOf("exchanges", exchanges.Size())];
    std::map<std::string, int> cast{{"a", first}};
    for (const Value& line : exchange.Items()) {
        int& speaker = cast[line[0].ToText()];
        if (!speaker) {
            speaker = ChooseSpeaker(others, dice);
            std::erase(others, speaker);
        }
        if (!speaker) return; // a small clan has nobody else
        PlanLine(room, speaker, line[1].AsText(), after);
        after += dice.Range(15, 80);
    }
}

// With the player

static std::string_view OccasionOf(const std::string& text)
{
    std::string words = " ";
    for (const unsigned char letter : text) words += std::isalpha(letter) ? char(std::tolower(letter)) : ' ';
    words += ' ';
    const auto has = [&](std::initializer_list<std::string_view> any) {
        return std::ranges::any_of(any, [&](std::string_view word) { return words.find(fmt::format(" {} ", word)) != std::string::npos; });
    };
    if (has({"thanks", "thank", "thx", "ty", "cheers"})) return "to_thanks";
    if (text.find('?') != std::string::npos) return "to_question";
    return has({"hi", "hello", "hey", "hallo", "hiya", "good morning", "good evening", "morning", "evening", "ahoy"}) ? "to_greeting"
                                                                                                                      : "to_anything";
}

void City::Hear(std::string_view room, const std::string& text)
{
    const std::string_view occasion = OccasionOf(text);
    engine::Random dice = NextDice();
    const auto isAnswer = [&](const Value& plan) { return plan["is_answer"].ToBool() && plan["room"].AsText() == room; };
    const bool isComing = std::ranges::any_of(m_state["plans"].Items(), isAnswer); // who talks a lot isn't answered line by line
    const double chance = (occasion == "to_anything" ? 0.5 : 0.95) * (isComing ? 0.25 : 1);
    const auto answer = [&](double after) {
        if (const int who = ChooseSpeaker(WhoIsSilent(room), dice))
            Plan(m_now + after, "say", Value::NewObject({{"room", room}, {"who", who}, {"message", Words(occasion)}, {"is_answer", true}}));
    };
    if (double(dice.Value01()) < chance) answer(dice.Range(8, 45));
    if (occasion == "to_greeting" && double(dice.Value01()) < chance * 0.4) answer(dice.Range(50, 180));
    if (room == CLAN) DoGood();
}
