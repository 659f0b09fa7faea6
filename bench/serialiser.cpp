// A record of 20 fields to JSON text and back, next to the bare tree on the same text.
#include "engine/core/Json.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/serialiser/DictWriter.h"
#include <benchmark/benchmark.h>

// Times a record on its way to JSON text and back. One Serialise in Hero serves both directions: a
// writer takes the fields from it, a reader puts them back, so names and types stand in one place.
// The first benchmark goes the whole way through writer, text and reader; the second only turns a
// finished tree into text and back, so the difference between them is what the record adds.
enum class eElement { Red, Green, Purple };
ENUM_NAMES(eElement, Red, Green, Purple);

struct Hero {
    int32_t m_id = 12, m_level = 40, m_stars = 5, m_power = 3120, m_wins = 77, m_losses = 3;
    int64_t m_since = 1700000000;
    float m_speed = 1.25f, m_luck = 0.1f, m_growth = 1.05f;
    double m_progress = 0.625;
    bool m_unlocked = true, m_favourite = false, m_seen = true;
    std::string m_name = "TEXT_HERO_DASH", m_model = "Actors/GunAttackCar", m_skill = "shield";
    eElement m_element = eElement::Purple;
    engine::Color m_colour{0.5f, 1, 0, 1};
    std::vector<int32_t> m_gear{3, 14, 15, 92};

    // Not const, since a reader changes the fields. A field that is added here is both written and
    // read.
    void Serialise(ZT::DictSerialiser& serialiser)
    {
        serialiser.Serialise("id", m_id);
        serialiser.Serialise("level", m_level);
        serialiser.Serialise("stars", m_stars);
        serialiser.Serialise("power", m_power);
        serialiser.Serialise("wins", m_wins);
        serialiser.Serialise("losses", m_losses);
        serialiser.Serialise("since", m_since);
        serialiser.Serialise("speed", m_speed);
        serialiser.Serialise("luck", m_luck);
        serialiser.Serialise("growth", m_growth);
        serialiser.Serialise("progress", m_progress);
        serialiser.Serialise("unlocked", m_unlocked);
        serialiser.Serialise("favourite", m_favourite);
        serialiser.Serialise("seen", m_seen);
        serialiser.Serialise("name", m_name);
        serialiser.Serialise("model", m_model);
        serialiser.Serialise("skill", m_skill);
        serialiser.SerialiseEnum("element", m_element);
        serialiser.Serialise("colour", m_colour);
        serialiser.Serialise("gear", m_gear);
    }
};

static void RecordThereAndBack(benchmark::State& state)
{
    Hero hero;
    for (auto _ : state) {
        ZT::DictWriter writer;
        hero.Serialise(writer);
        ZT::DictReader reader(writer.ToJSON());
        // Reads into the same hero that was written, so the next pass starts from what this one
        // has read.
        hero.Serialise(reader);
    }
}
BENCHMARK(RecordThereAndBack);

static void TreeThereAndBack(benchmark::State& state)
{
    Hero hero;
    ZT::DictWriter writer;
    hero.Serialise(writer);
    // Built once before the loop, so filling the writer isn't timed.
    engine::Value tree = writer.GetHashtable();
    // The tree that was read replaces the old one, and the next pass writes that.
    for (auto _ : state) tree = engine::ReadJson(engine::WriteJson(tree));
}
BENCHMARK(TreeThereAndBack);

BENCHMARK_MAIN();
