#include "localserver/GameHost.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/JsonFile.h"
#include "foundation/codecs/hmac.h"
#include "foundation/Debug.h"
#include "foundation/text/ByteReader.h"
#include "localserver/Call.h"
#include "localserver/Listener.h"
#include <filesystem>
#include <fmt/format.h>

using engine::Value;

static constexpr int API_VERSION = 1;
static constexpr int BAD_REQUEST = 400, UNAUTHORISED = 401, NOT_FOUND = 404, UNAVAILABLE = 503;
static constexpr std::string_view ACCOUNT = "account-";

static engine::WorldOptions TablesOnly(const LocalServerOptions& options)
{
    engine::WorldOptions world{.content = options.content, .builtContent = options.builtContent};
    world.isClockVirtual = false;
    world.seed = uint64_t(std::chrono::system_clock::now().time_since_epoch().count());
    return world;
}

static std::map<std::string, Value> ReadTables(const std::string& folder)
{
    std::map<std::string, Value> tables;
    for (const std::string& path : engine::ListFiles(folder, "*.json"))
        tables[std::filesystem::path(path).stem()] = engine::ReadJsonFile(path);
    return tables;
}

GameHost::GameHost(LocalServerOptions options, std::string url)
    : m_options(std::move(options)), m_url(std::move(url)), m_world(TablesOnly(m_options)),
      m_tables(ReadTables(m_options.content + "/tables/server")), m_loot(GetTable("loot"))
{
    m_world.Instantiate("GameParams");
    m_world.Step(0);
    m_documents.emplace(m_options.folder, [this](const std::string& name, const Value& tree) {
        if (!name.starts_with(ACCOUNT)) return;
        Account::BringUpToDate(std::atoi(name.c_str() + ACCOUNT.size()), tree, *m_clock);
    });
    const auto utc = m_options.utc ? m_options.utc : [this] { return m_world.GetClock().UtcSeconds(); };
    m_clock.emplace(utc, m_options.speed, m_documents->Get("clock"));
}

GameHost::~GameHost()
{
    if (m_accounts.empty()) return; // nobody has played meanwhile
    try {
        m_clock->Note(m_documents->Get("clock")); // its speed may be another the next time
        m_documents->Keep();
    } catch (const std::system_error& error) {
        Debug::LogErrorFormat("The server can't keep the time: {}", error.what());
    }
}

static std::string AccountName(int id) { return fmt::format("{}{}", ACCOUNT, id); }

Account* GameHost::FindAccount(int id)
{
    const Value state = m_documents->Get(AccountName(id));
    return state.Size() ? &m_accounts.try_emplace(id, state).first->second : nullptr;
}

// By this the server knows a request that comes again.
static std::string NumberOf(const Value& body)
{
    return fmt::format("{}:{}:{}", body["session_ts"].ToText(), body["nonce"].ToText(), body["submit_ts"].ToText());
}

// Who asks for an account again, because the answer got lost, has it already.
int GameHost::IdForNewAccount(const std::string& number)
{
    int id = 1;
    while (const Account* known = FindAccount(id)) {
        if (known->State()["created_by"].AsText() == number) break;
        ++id;
    }
    return id;
}

GameHost::Answer GameHost::Ping()
{
    m_isFull = m_isFull && !engine::WhyNothingFits(m_options.folder).empty();
    return {.body =
                engine::WriteJson(Value::NewObject({{"status", m_isFull ? "SERVER_DOWN" : "OK"}, {"api", API_VERSION}, {"sts", Now()}}))};
}

std::string GameHost::GetText(const std::string& key)
{
    if (m_texts.empty()) m_texts = ZT::ByteReader::Open(m_options.content + "/texts/en.txt").ReadDictionary();
    const auto found = m_texts.find(key);
    return found != m_texts.end() ? found->second : std::string();
}

GameHost::Answer GameHost::Page(const std::string& textKey)
{
    constexpr const char* FRAME = "<!doctype html><meta charset=utf-8><title>Sevenlanes</title>"
                                  "<body style='font:18px sans-serif;max-width:40em;margin:2em auto;white-space:pre-line'>";
    return {.body = FRAME + GetText(textKey), .type = "text/html"};
}

GameHost::Answer GameHost::Bundle(const std::string& name)
{
    if (!m_bundles) m_bundles.emplace(m_options.content, GetTable("bundles"));
    const std::optional<std::string> file = m_bundles->Find(name, Now());
    return file ? Answer{.body = *file, .type = "application/octet-stream"} : Answer{.status = NOT_FOUND};
}

GameHost::Answer GameHost::Handle(const Asked& asked)
{
    const engine::UseWorld use(&m_world);
    const std::string path = asked.target.substr(0, asked.target.find('?'));
    try {
        if (path == "/ping") return Ping();
        if (path == "/help") return Page("TEXT_Help_Page");
        if (path == "/terms") return Page("TEXT_TermsOfService_Page");
        if (path == "/privacy") return Page("TEXT_PrivacyPolicy_Page");
        if (path == "/credits") return Page("TEXT_Credits_Page");
        if (path.starts_with("/bundles/")) return Bundle(path.substr(9));
        if (path.starts_with("/api/")) return CarryOut(path.substr(5), asked);
        return {.status = NOT_FOUND};
    } catch (const Refusal& refusal) {
        engine::LogWarning("The server refuses {}: {}", path, refusal.what());
        return {.status = BAD_REQUEST, .body = refusal.what(), .type = "text/plain"};
    } catch (const std::system_error& error) {
        Debug::LogErrorFormat("The server can't keep what {} did: {}", path, error.what());
        m_isFull = true;
        return {.status = UNAVAILABLE, .type = "text/plain"};
    } catch (const std::exception& error) {
        Debug::LogErrorFormat("The server can't answer {}: {}", path, error.what());
        return {.status = BAD_REQUEST, .body = error.what(), .type = "text/plain"};
    }
}

GameHost::Answer GameHost::CarryOut(const std::string& handler, const Asked& asked)
{
    if (!m_options.secret.empty() && ZT::hmac::MD5(m_options.secret, asked.body + asked.nonce) != asked.signature)
        return {.status = BAD_REQUEST, .body = "The signature is wrong"};
    const Value body = engine::ReadJson(asked.body);
    if (!body.IsObject()) return {.status = BAD_REQUEST, .body = "No JSON object"};
    m_documents->Keep(); // what happened between two requests
    if (handler == "createAccount") return CarryOutOnce(IdForNewAccount(NumberOf(body)), handler, body);
    if (handler == "login") return LetIn(body);
    const int id = body["player_id"].ToInt32();
    if (!FindPlayer(id, body["authtoken"].AsText())) return {.status = UNAUTHORISED, .body = "Log in first"};
    return CarryOutOnce(id, handler, body);
}

Account* GameHost::FindPlayer(int id, std::string_view token)
{
    Account* account = FindAccount(id);
    return account && !token.empty() && account->State()["token"].AsText() == token ? account : nullptr;
}

// Those who log in show their account's key.
GameHost::Answer GameHost::LetIn(const Value& body)
{
    const std::string key = body["secretkey"].ToText();
    const Account* account = FindAccount(std::atoi(key.c_str()));
    if (account && account->State()["key"].AsText().empty()) account->State().Set("key", key); // it was spoilt, and only the game can ask
    if (account && account->State()["key"].AsText() == key) return LetInSomehow(account->Id(), body);
    Call call{*this, nullptr, body, Now()};
    call.m_own.Set("status", account ? "INVALID_SECRET_KEY" : "ACCOUNT_NOT_FOUND");
    return {.body = call.Reply("login")};
}

// The others around him are the server's own tale. When it makes no sense any more he gets a new one, and the old one stays beside it.
GameHost::Answer GameHost::LetInSomehow(int id, const Value& body)
{
    const std::string name = fmt::format("city-{}", id);
    try {
        return CarryOutOnce(id, "login", body);
    } catch (const std::system_error&) {
        throw;
    } catch (const Refusal&) { // he was let in long ago
        throw;
    } catch (const std::exception& error) {
        const Value city = m_documents->Get(name), aside = m_documents->Get("spoilt-" + name);
        if (city.Size() == 0) throw;
        Debug::LogErrorFormat("{} makes no sense and is put aside: {}", name, error.what());
        for (const auto [key, value] : city.Entries()) aside.Set(key, value.Copy());
        city.Clear();
        return CarryOutOnce(id, "login", body);
    }
}

// Of older requests only the number stays.
static void Remember(const Value& answers, const std::string& number, const std::string& reply)
{
    constexpr size_t MOST_REPLIES = 8, MOST_NUMBERS = 1000;
    answers.Set(number, reply);
    if (answers.Size() > MOST_REPLIES) answers.Entries()[answers.Size() - MOST_REPLIES - 1].m_value = "";
    if (answers.Size() > MOST_NUMBERS) answers.Remove(std::string(answers.Entries()[0].m_key));
}

GameHost::Answer GameHost::CarryOutOnce(int id, const std::string& handler, const Value& body)
{
    const Value answers = m_documents->Get(fmt::format("answers-{}", id));
    const std::string number = NumberOf(body);
    if (!answers.Contains(number))
        AllOrNothing([&] {
            const std::string reply = Apply(id, handler, body);
            if (handler == "login") answers.Clear(); // what was asked before is no longer let in
            Remember(answers, number, reply);
        });
    const std::string reply = answers[number].ToText();
    if (reply.empty()) throw Refusal("that was done long ago");
    return {.body = reply, .headers = {{"ZT-SetServerTime", fmt::format("{:.3f}", Now())}, {"ZT-ExecuteTime", "1"}}, .isForPlayer = true};
}

void GameHost::AllOrNothing(const std::function<void()>& action)
{
    try {
        action();
        m_clock->Note(m_documents->Get("clock"));
        m_documents->Keep();
    } catch (...) {
        m_documents->GoBack();
        m_news.clear();
        throw;
    }
    TellNews();
}

std::string GameHost::Apply(int id, const std::string& handler, const Value& body)
{
    if (handler == "createAccount") {
        const Value state = m_documents->Get(AccountName(id)), fresh = Account::NewState(id, Now(), !m_options.teachesNewcomers);
        for (const auto [key, value] : fresh.Entries()) state.Set(key, value);
        state.Set("created_by", NumberOf(body));
    }
    Account& account = *FindAccount(id);
    Call call{*this, &account, body, Now()};
    account.SetTime(call.m_now);
    if (handler != "login") // which tells everything
        for (const Value& push : account.State()["waiting"].Items()) call.Push(push["ID"].ToText(), push["data"]);
    account.State().Remove("waiting");
    call.CarryOut(handler);
    account.State().Set("last_active", call.m_now);
    return call.Reply(handler);
}

// Lasting connections

static std::string_view Parameter(std::string_view target, std::string_view name)
{
    const std::string beginning = fmt::format("{}=", name);
    for (size_t at = target.find('?'); at != target.npos; at = target.find('&', at + 1))
        if (const std::string_view rest = target.substr(at + 1); rest.starts_with(beginning))
            return rest.substr(beginning.size(), rest.find('&') - beginning.size());
    return {};
}

int GameHost::WhoWantsToListen(const std::string& target)
{
    const engine::UseWorld use(&m_world);
    const int id = std::atoi(std::string(Parameter(target, "player_id")).c_str());
    return m_documents->Has(AccountName(id)) && FindPlayer(id, Parameter(target, "authtoken")) ? id : 0;
}

void GameHost::LetListen(Listener& listener, int account)
{
    Listener*& known = m_listeners[listener.m_account = account];
    if (known) known->Close();
    known = &listener;
}

void GameHost::Forget(Listener& listener)
{
    const auto known = m_listeners.find(listener.m_account);
    if (known != m_listeners.end() && known->second == &listener) m_listeners.erase(known);
}

static void Tell(Listener& listener, const std::string& command, const Value& data)
{
    if (!command.starts_with("chat/"))
        listener.Tell("action", Value::NewObject({{"action_id", command}, {"data", engine::WriteJson(data)}}));
    else if (command != "chat/msg" || listener.m_rooms.contains(data["room_id"].AsText()))
        listener.Tell(command, data);
}

void GameHost::TellNews()
{
    for (const News& news : std::exchange(m_news, {}))
        if (const auto found = m_listeners.find(news.account); found != m_listeners.end()) Tell(*found->second, news.command, news.data);
}

void GameHost::Hear(Listener& listener, const std::string& event, const Value& data)
{
    const engine::UseWorld use(&m_world);
    const std::string room = data["room_id"].ToText();
    if (event == "chat/leave_room") return void(listener.m_rooms.erase(room));
    if (event != "ping" && !event.starts_with("chat/")) return; // all else is asked for by requests, which are counted
    try {
        m_documents->Keep();
        AllOrNothing([&] {
            Call call{*this, FindAccount(listener.m_account), data, Now()};
            call.CarryOut(event);
            std::vector<News> answer; // comes before the news, which may speak of it
            for (const auto& [command, pushed] : call.m_pushes) answer.push_back({listener.m_account, command, pushed});
            if (event == "chat/join_room") {
                call.m_own.Set("room_id", room);
                answer.push_back({listener.m_account, "chat/joined_room", call.m_own});
            }
            m_news.insert(m_news.begin(), answer.begin(), answer.end());
        });
        if (event == "chat/join_room") listener.m_rooms.insert(room); // what was said until now stands in the answer
    } catch (const std::exception& error) {
        engine::LogWarning("The server can't do {} for account {}: {}", event, listener.m_account, error.what());
    }
}
