#include "localserver/AwayBattles.h"
#include "engine/core/Describe.h"
#include "localserver/city/Teams.h"

// A third of the battles between equals, every second one with a twentieth more, and nearly all with a fifth.
bool AwayBattles::AreWonByAttackers(const engine::Value& attackers, const engine::Value& defenders, uint64_t seed)
{
    constexpr float BETWEEN_EQUALS = -0.53f, FOR_STRENGTH = 13.3f;
    const float strength = float(PowerOf(attackers)) / float(std::max(PowerOf(defenders), 1)) - 1;
    return engine::Random(seed).Value01() < 1 / (1 + std::exp(-BETWEEN_EQUALS - FOR_STRENGTH * strength));
}

std::unique_ptr<AwayBattles> AwayBattles::Make()
{
    for (const engine::Type* type : engine::Type::All())
        if (type->Is<AwayBattles>()) return type->Make<AwayBattles>();
    return std::make_unique<AwayBattles>();
}
