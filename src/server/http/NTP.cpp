#include "server/http/NTP.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/net/Datagram.h"
#include "engine/storage/Settings.h"

static constexpr uint16_t PORT = 123;
static constexpr double PATIENCE = 10; // seconds
static constexpr size_t LENGTH = 48, TRANSMIT_TIME = 40;
static constexpr char CLIENT_REQUEST = 0x1B; // version 3
static constexpr int64_t FROM_1900_TO_1970 = 2208988800;

static std::string TimeServer() { return engine::Settings::Current().Get("time_server"); }

bool NTP::HasServer() { return !TimeServer().empty(); }

void NTP::Awake() { m_lastGoodTime = engine::World::Current().GetClock().UtcSeconds(); }

void NTP::GetUtcTime(TimeCallback callback)
{
    if (m_busy) return;
    m_busy = true;
    m_lastCallSucceeded = false;
    engine::World& world = engine::World::Current();
    world.StartThread([&world, self = engine::Ref<NTP>(this), host = TimeServer(), callback = std::move(callback)](std::stop_token stop) {
        std::string question(LENGTH, '\0');
        question[0] = CLIENT_REQUEST;
        const auto answer = host.empty() ? std::nullopt : engine::AskByDatagram(host, PORT, question, PATIENCE, stop);
        world.Post([self, callback, time = answer ? ReadTime(*answer) : std::nullopt] {
            if (self) self->Finish(time, callback);
        });
    });
}

void NTP::Finish(std::optional<double> time, const TimeCallback& callback)
{
    m_lastCallSucceeded = time.has_value();
    m_lastGoodTime = time.value_or(m_lastGoodTime);
    callback(m_lastCallSucceeded, m_lastGoodTime);
    m_busy = false;
}

static int64_t ReadNumber(std::string_view bytes)
{
    int64_t number = 0;
    for (const char byte : bytes) number = number << 8 | uint8_t(byte);
    return number;
}

std::optional<double> NTP::ReadTime(std::string_view answer)
{
    if (answer.size() < LENGTH) return {};
    const int64_t seconds = ReadNumber(answer.substr(TRANSMIT_TIME, 4)), fraction = ReadNumber(answer.substr(TRANSMIT_TIME + 4, 4));
    return double((seconds - FROM_1900_TO_1970) * 1000 + (fraction * 1000 >> 32)) / 1000;
}

const bool NTP::g_described = engine::Describe<NTP>("NTP");
