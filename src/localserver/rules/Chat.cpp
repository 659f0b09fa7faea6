// What is said in the clan's two rooms and in everybody's.
#include "engine/core/Utf8.h"
#include "localserver/rules/Clans.h"

using engine::Value;

// None for a room where the player has no business.
static std::string_view FindRoom(const City& city, std::string_view id)
{
    for (const std::string_view room : City::ROOMS)
        if (city.RoomId(room) == id && (room == City::EVERYBODY || city.OwnClan())) return room;
    return {};
}

static void PollHistory(Call& call)
{
    constexpr float AGAIN_AFTER = 10; // seconds
    City city = CityAround(call);
    TellNews(call, city); // first what the lines speak of, or the game drops them
    const Value history = Value::NewObject();
    for (const auto [id, newest] : call.m_body["rooms"].Entries())
        if (const std::string_view room = FindRoom(city, id); !room.empty()) history.Set(id, city.Lines(room, newest.ToInt32()));
    call.m_own.Set("history", history);
    call.m_own.Set("poll_interval", AGAIN_AFTER);
}

// Only leaders write notices. The game doesn't say which kind of line it sends.
static void Speak(Call& call, City& city, const Value& said)
{
    constexpr size_t LONGEST = 4096; // bytes
    const std::string_view room = FindRoom(city, said["room_id"].AsText());
    const std::string text = engine::RepairText(said["message"].ToText().substr(0, LONGEST));
    const int player = call.Player().Id();
    if (room.empty() || text.empty() || (room == City::NOTICES && city.RoleIn(city.OwnClan(), player) < eClanRole::Leader)) return;
    city.Say(room, player, room == City::NOTICES ? "leader" : "msg", Value::NewObject({{"message", text}, {"n", said["n"]}}));
    city.Hear(room, text);
}

static void EmitMessage(Call& call)
{
    City city = CityAround(call);
    if (call.Text("route") == "chat/msg") Speak(call, city, call.m_body["data"]);
    TellNews(call, city);
}

// Through the lasting connection

static void JoinRoom(Call& call)
{
    City city = CityAround(call);
    TellNews(call, city);
    const std::string_view room = FindRoom(city, call.Text("room_id"));
    if (room.empty()) throw Refusal("the room " + call.Text("room_id") + " is another clan's");
    if (room == City::NOTICES) PushCalls(call, city); // or the game drops the lines that speak of them
    city.ForgetNonces(room);
    call.m_own.Set("messages", city.Lines(room));
}

static void HearLine(Call& call)
{
    City city = CityAround(call);
    Speak(call, city, call.m_body);
    TellNews(call, city);
}

// The game asks every half a minute: the moment to see what the others did.
static void Ping(Call& call)
{
    if (!HasCity(call)) return;
    City city = CityAround(call);
    TellNews(call, city);
}

const Rules& ChatRules()
{
    static const Rules RULES = {{"pollChatHistory", PollHistory},
                                {"emitChatMessage", EmitMessage},
                                {"chat/join_room", JoinRoom},
                                {"chat/msg", HearLine},
                                {"ping", Ping}};
    return RULES;
}
