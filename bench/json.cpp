// JSON text to a tree and back, next to RapidJSON's document on the same text.
#include "engine/core/Json.h"
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <rapidjson/document.h>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

using namespace engine;

static const std::string& Heroes() // records as in the game's tables
{
    static const std::string g_text = [] {
        std::string text = "{\"heroes\":[";
        for (int i = 0; i < 5000; ++i)
            text += fmt::format(
                R"({}{{"id":"hero_{}","name":"TEXT_HERO_NAME_{}","element":"Purple","stars":{},"power":{},"speed":{},)"
                R"("unlocked":true,"skills":["dash","shield_of_the_city"],"costs":{{"gems":{},"oil":{}}},"growth":[1.05,{},0.5]}})",
                i ? "," : "", i, i, i % 5, i * 37, 0.125 * i, i % 90, i * 11, 1.0 + i / 7.0);
        return text + "]}";
    }();
    return g_text;
}

static const std::string& ManyKeys()
{
    static const std::string g_text = [] {
        std::string text = "{";
        for (int i = 0; i < 30000; ++i) text += fmt::format("{}\"TEXT_KEY_NUMBER_{}\":{}", i ? "," : "", i, i);
        return text + "}";
    }();
    return g_text;
}

static void Read(benchmark::State& state, const std::string& (*text)())
{
    for (auto _ : state) benchmark::DoNotOptimize(ReadJson(text()));
    state.SetBytesProcessed(int64_t(state.iterations() * text().size()));
}

static void ReadRapid(benchmark::State& state, const std::string& (*text)())
{
    for (auto _ : state) {
        rapidjson::Document document;
        document.Parse(text().data(), text().size());
        benchmark::DoNotOptimize(document.IsObject());
    }
    state.SetBytesProcessed(int64_t(state.iterations() * text().size()));
}

static void Write(benchmark::State& state, const std::string& (*text)())
{
    const Value tree = ReadJson(text());
    for (auto _ : state) benchmark::DoNotOptimize(WriteJson(tree));
    state.SetBytesProcessed(int64_t(state.iterations() * text().size()));
}

static void WriteRapid(benchmark::State& state, const std::string& (*text)())
{
    rapidjson::Document document;
    document.Parse(text().data(), text().size());
    for (auto _ : state) {
        rapidjson::StringBuffer buffer;
        rapidjson::Writer writer(buffer);
        document.Accept(writer);
        benchmark::DoNotOptimize(buffer.GetSize());
    }
    state.SetBytesProcessed(int64_t(state.iterations() * text().size()));
}

static void FindAmongManyKeys(benchmark::State& state)
{
    const Value tree = ReadJson(ManyKeys());
    int i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(tree[fmt::format("TEXT_KEY_NUMBER_{}", ++i % 30000)].AsInt());
}

BENCHMARK_CAPTURE(Read, heroes, Heroes);
BENCHMARK_CAPTURE(ReadRapid, heroes, Heroes);
BENCHMARK_CAPTURE(Read, 30000_keys, ManyKeys);
BENCHMARK_CAPTURE(ReadRapid, 30000_keys, ManyKeys);
BENCHMARK_CAPTURE(Write, heroes, Heroes);
BENCHMARK_CAPTURE(WriteRapid, heroes, Heroes);
BENCHMARK(FindAmongManyKeys);

BENCHMARK_MAIN();
