// Heroes and cars of a war team, as lists show them: those of the roster too.
#include "engine/core/Describe.h"
#include "gamedata/heroes/CarDefinition.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/LevelingParams.h"
#include "player/versus/WarData.h"
#include "ui/dd/Variables.h"
#include "ui/lists/IGridPopulatorItem.h"

using engine::Value;

// Who is known already only changes what changes.
class WarItem : public engine::Component, public ZT::IGridPopulatorItem {
protected:
    // Dereferenced without a check: both items below declare that they require ZT::Variables.
    ZT::Variables& Values() { return *Get<ZT::Variables>(); }
    template <class T> bool Show(const std::shared_ptr<T>& one) // false for an empty place
    {
        // The order matters: the pointer is tested before its id, and the definition is only
        // looked up for an id that isn't empty.
        const bool isThere = one && !one->m_defId.empty() && one->GetDefinition();
        Values().SetVariable("empty", !isThere);
        // An empty place returns before the exchange, so m_shownId keeps the last one shown. If
        // the same id comes back, only "empty" changes, since id, color and stars still stand from
        // before.
        if (!isThere || std::exchange(m_shownId, one->m_defId) == one->m_defId) return isThere;
        Values().SetVariable("id", one->m_defId);
        Values().SetVariable("color", one->GetElement());
        // Rarities count from 0 and stars from 1: a rarity of value 2 shows 3 stars.
        Values().SetVariable("stars", int(one->GetDefinition()->m_rarity) + 1);
        return true;
    }
    // When false, level and ascension are left alone; a hero's "max_ascension" and health are set
    // all the same.
    bool m_populateLevelData = true;

private:
    std::string m_shownId;
};

class WarHeroItem : public WarItem {
    void OnInitItem(const Value& data) override
    {
        const auto hero = data.AsRecord<const RosterHero>();
        if (!Show(hero)) return;
        const auto rarity = LevelingParams::Instance()->GetRarityDef(hero->GetDefinition()->m_rarity);
        // Ascensions count from 0 in the data and from 1 on show, here and below. Without a rarity
        // definition the highest is 1.
        Values().SetVariable("max_ascension", rarity ? rarity->GetMaxAscension() + 1 : 1);
        // Outside the shortcut in Show, so a hero who is known already still gets his new level
        // and ascension.
        if (m_populateLevelData) {
            Values().SetVariable("level", hero->GetLevelString());
            Values().SetVariable("ascension", hero->m_ascension + 1);
        }
        if (const auto guard = data.AsRecord<const WarData::WarTeamHero>()) ShowHealth(*guard);
    }
    // A team that was just set isn't measured yet: nobody has hurt it.
    void ShowHealth(const WarData::WarTeamHero& guard)
    {
        const bool isMeasured = guard.m_maxHealth > 0;
        Values().SetVariable("is_dead", isMeasured && guard.IsDead());
        // Measured health of 150 out of 600 gives 0.25. Unmeasured gives a full 1, which also
        // avoids dividing by a maximum of 0.
        Values().SetVariable("health", isMeasured ? std::clamp(float(guard.Health()) / float(guard.m_maxHealth), 0.f, 1.f) : 1.f);
    }
    static const bool g_described;
};
const bool WarHeroItem::g_described =
    engine::Describe<WarHeroItem>("WarHeroItem").Set<&WarHeroItem::m_populateLevelData>("levels").Requires<ZT::Variables>();

class WarCarItem : public WarItem {
    void OnInitItem(const Value& data) override
    {
        const auto car = data.AsRecord<const RosterCar>();
        if (!Show(car)) return;
        Values().SetVariable("image", car->GetDefinition()->m_vehicleTemplate);
        if (m_populateLevelData) Values().SetVariable("level", car->GetLevelString());
    }
    static const bool g_described;
};
const bool WarCarItem::g_described =
    engine::Describe<WarCarItem>("WarCarItem").Set<&WarCarItem::m_populateLevelData>("levels").Requires<ZT::Variables>();
