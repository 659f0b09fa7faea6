// What much of something costs: a screen that opens with a few heroes, mails, members, lines or fighters, and with as many as a player can
// ever have. Milliseconds of processor time: to learn of them, the longest frame, and all frames until the screen stands; then what it takes.
#include "../tests/screens/Home.h"
#include "engine/core/Json.h"
#include "gamedata/heroes/HeroParams.h"
#include "requests/chat/ChatController.h"
#include "requests/chat/KibChatController.h"
#include <ctime>
#include <fmt/format.h>
#include <malloc.h>

using engine::Value;

static double Milliseconds()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

static double UsedMegabytes()
{
    const auto heap = mallinfo2();
    return double(heap.uordblks + heap.hblkhd) / 1e6;
}

template <class Make> static Value List(int count, Make make)
{
    const Value list = Value::NewList();
    for (int i = 0; i < count; ++i) list.Add(make(i));
    return list;
}

static void Push(Home& game, const char* command, const Value& data) { game.Push(command, engine::WriteJson(data)); }

static void TellHeroes(Home& game, int count)
{
    const Value heroes = Value::NewObject();
    for (int i = 0; i < count; ++i) {
        const auto& hero = HeroParams::Instance()->m_heroes[size_t(i) % HeroParams::Instance()->m_heroes.size()];
        heroes.Set(fmt::format("h{}", i), Value::NewObject({{"d", hero->m_id}, {"a", 1}, {"x", i}, {"s", 2}}));
    }
    Push(game, "setRoster",
         Value::NewObject({{"capacity", count}, {"heroes", heroes}, {"cars", Value::NewObject()}, {"teams", Value::NewObject()}}));
}

static void TellMails(Home& game, int count)
{
    Push(game, "SetMail", Value::NewObject({{"mail", List(count, [](int i) {
                                                 return Value::NewObject({{"tag", fmt::format("m{}", i)},
                                                                          {"ts", 5 + i},
                                                                          {"expire", 1'900'000'000},
                                                                          {"locations", Value::NewList({"inbox"})},
                                                                          {"title", "TEXT_OK"}});
                                             })}}));
}

static void TellClan(Home& game, int count)
{
    const Value members = List(count, [](int i) { return Value::NewObject({{"player_id", i - 1}, {"n", "Ann"}, {"t", i}}); });
    Push(game, "setClanData", Value::NewObject({{"clan_id", 4}, {"name", "The Kerbs"}, {"join_criteria", "E"}, {"members", members}}));
    game.Push("setClanMemberData", R"({"clan_id":4,"player_id":-1})");
}

static void TellLines(Home& game, int count)
{
    engine::SceneObject& chat = game.m_world.Create("chat");
    chat.Add<ChatController>();
    ChatRoom& room = chat.Add<KibChatController>().CreateGlobalChatRoom();
    for (int i = 0; i < count; ++i) {
        const Value data = Value::NewObject({{"player_id", i % 50}, {"n", "Ann"}, {"message", fmt::format("That was number {}.", i)}});
        room.AddMessage(std::make_shared<ChatRoom::Message>(ChatRoom::Message{"msg", i % 50, int(Player::START) - count + i, i, data}));
    }
}

static void TellWar(Home& game, int count)
{
    TellClan(game, 30);
    const auto side = [&](int clan) {
        const Value fighters = List(count / 2, [&](int i) {
            const Value guard = Value::NewObject({{"i", "g"}, {"d", "pepper"}, {"max_health", 100}, {"damage", 0}, {"max_points", 10}});
            return Value::NewObject(
                {{"player_id", clan * 100 + i}, {"clan_id", clan}, {"n", "Ann"}, {"score", i}, {"team", List(5, [&](int) {
                                                                                                    return guard;
                                                                                                })}});
        });
        return Value::NewObject(
            {{"clan_id", clan}, {"name", "X"}, {"start_ts", Player::START - 3600}, {"players", fighters}, {"history", Value::NewList()}});
    };
    Push(game, "setWarData",
         Value::NewObject({{"state", "ACTIVE"}, {"result", "NOT_FINISHED"}, {"clan", side(4)}, {"opponent_clan", side(5)}}));
}

static void Measure(const char* what, int count, void (*tell)(Home&, int), const char* state)
{
    Home game;
    const double before = UsedMegabytes(), start = Milliseconds();
    tell(game, count);
    game.Step(1);
    const double told = Milliseconds();
    ZT::FEFlowController::Instance()->SetState(state);
    double longest = 0;
    for (int frame = 0; frame < 40; ++frame) {
        const double from = Milliseconds();
        game.Step(1);
        longest = std::max(longest, Milliseconds() - from);
    }
    fmt::print("{:8}{:8}{:10.1f}{:10.1f}{:10.1f}{:10.1f}  {}\n", what, count, told - start, longest, Milliseconds() - told,
               UsedMegabytes() - before, ZT::FEScreenManager::Instance()->GetCurrentScreen()->Name());
}

int main()
{
    fmt::print("{:16}{:>10}{:>10}{:>10}{:>10}\n", "", "told", "longest", "opened", "MB");
    const struct {
        const char* m_what;
        int m_few, m_many;
        void (*m_tell)(Home&, int);
        const char* m_state;
    } cases[] = {{"heroes", 30, 3'000, TellHeroes, "EnterCrew"},
                 {"mails", 10, 1'000, TellMails, "Inbox"},
                 {"members", 3, 30, TellClan, "ClanHome"},
                 {"lines", 100, 10'000, TellLines, "Chat"},
                 {"fighters", 6, 60, TellWar, "WarMap"}};
    for (const auto& [what, few, many, tell, state] : cases)
        for (const int count : {few, few, many}) Measure(what, count, tell, state); // the first one reads the screen's files
}
