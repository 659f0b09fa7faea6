#include "gamedata/effects/ActorSpecial.h"
#include "foundation/DictReader.h"
#include "foundation/DictWriter.h"
#include <gtest/gtest.h>

template <class T> static std::string ReadAndWrite(const char* json)
{
    T record;
    ZT::DictReader reader(json);
    record.Serialise(reader);
    ZT::DictWriter writer;
    record.Serialise(writer);
    return writer.ToJSON();
}

TEST(ActorSpecial, EffectsAreReadyForBattleOnceRead)
{
    struct {
        const char *read, *written;
    } cases[] = {
        {R"({"target":"AllEnemies","effect":"Damage","turns":3,"buff":"Attack","power":120})",
         R"({"target":"AllEnemies","effect":"Damage","power":120,"secondary_power":0})"},
        {R"({"effect":"ApplyBuff","turns":4,"buff":"Poison","buff_modifiers":[{"modifier":"ResetIfHealed"},{"modifier":"Undispellable"}]})",
         R"({"target":"Enemy","effect":"ApplyBuff","turns":4,"buff":"Poison","buff_modifiers":[{"modifier":"ResetIfHealed","values":[4]},)"
         R"({"modifier":"Undispellable"}],"power":0,"secondary_power":0})"},
        {R"({"target":"Self","effect":"ApplyBuff","turns":1,"buff":"GainManaForCounterAttack","secondary_power":2})",
         R"({"target":"Self","effect":"ApplyBuff","turns":1,"buff":"GainManaForCounterAttack",)"
         R"("buff_modifiers":[{"modifier":"ActivationsPerTurn","values":[2,2]}],"power":0,"secondary_power":2})"},
        {R"({"target":"RandomEnemy","effect":"ReduceMana","special_modifiers":[{"modifier":"NumTargets","threshold":3}]})",
         R"({"target":"RandomEnemy","effect":"ReduceMana","special_modifiers":[{"modifier":"NumTargets","threshold":3}],)"
         R"("power":0,"secondary_power":0})"},
    };
    for (const auto& [read, written] : cases) {
        EXPECT_EQ(ReadAndWrite<ActorSpecial::Effect>(read), written);
        EXPECT_EQ(ReadAndWrite<ActorSpecial::Effect>(written), written);
    }
}
