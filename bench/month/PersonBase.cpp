// The base: who works there, what is made, and what the shops have for it.
#include "gamedata/base/BaseParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/heroes/LevelingParams.h"
#include "Person.h"
#include "player/PlayerTutorial.h"
#include "rules/BaseWork.h"

using engine::EnumText, engine::Value;

static constexpr int LEVELS = 10; // of what camps and forges can learn
static constexpr const char* FARMS[] = {"cash_farm", "metal_farm", "scrapyard"};

static const char* KindOf(bool isCamp) { return isCamp ? "training_camp" : "forge"; }
static const char* LearntAt(bool isCamp) { return isCamp ? "training_research" : "crafting_research"; }

static std::shared_ptr<const ResearchableProductionLevel> LevelOf(bool isCamp, int level)
{
    const BaseParams& base = *BaseParams::Instance();
    return isCamp ? base.m_trainingCamp.GetLevel(level) : base.m_forge.GetLevel(level);
}

size_t Person::MaxBuilders() const { return size_t(BaseWork::GetBuilders(m_account.HasSubscription("vip", m_now))); }

void Person::FinishWork()
{
    const auto isDone = [&](const Value& one) { return one["ts"].ToDouble() <= m_now; };
    if (std::ranges::any_of(State()["base"]["builders"].Items(), isDone)) Ask("finishBuildingUpgrades"), Spend(3);
}

void Person::CollectFarms()
{
    constexpr double HOUR = 3600, WORTH_A_TAP = 0.08;
    for (const char* kind : FARMS)
        for (size_t i = 0; i < State()["base"][kind].Size(); ++i) {
            const Value farm = State()["base"][kind][i];
            const auto& definition =
                dynamic_cast<const FarmDefinition&>(BaseParams::Instance()->GetBuildingDefinition(*engine::ParseEnum<eBuildingType>(kind)));
            const auto level = definition.GetLevel(farm["level"].ToInt32());
            if (!level) continue;
            const std::string resource = EnumText(definition.m_resourceType);
            const int made = BaseWork::GetFarmed(*level, m_now - farm["farm_ts"].ToDouble());
            const int taken = std::min(made, Storage(resource) - Held(resource));
            if (taken <= 0 || made < double(level->m_capacity) * WORTH_A_TAP) continue;
            const double rest = (made - taken) / double(level->m_farmRate) * HOUR;
            Ask("collectFarm",
                Value::NewObject({{"building_type", kind}, {"index", i}, {"collect_amount", taken}, {"farm_ts", m_now - rest}}));
            CountTask("collect_farm", 1);
            Spend(2);
        }
}

// Camp and forge

void Person::Produce(bool isCamp)
{
    const char* kind = KindOf(isCamp);
    for (int i = 0; size_t(i) < State()["base"][kind].Size(); ++i) {
        const auto building = [&] { return State()["base"][kind][size_t(i)]; };
        const int level = building()["level"].ToInt32();
        if (level < 0) continue;
        const Value which = Value::NewObject({{"building_index", i}});
        if (building()["research_level"].ToInt32() > 0 && building()["research_ts"].ToDouble() <= m_now)
            Ask(isCamp ? "finishResearch" : "finishCraftingResearch", which), Spend(3);
        if (building()["train_num"].ToInt32() > 0) {
            const int time = LevelOf(isCamp, building()["train_level"].ToInt32())->m_trainingTime;
            const bool isReady = BaseWork::GetMade(time, m_now - building()["train_ts"].ToDouble()) > 0;
            if (isReady && (!isCamp || HasRoom())) Ask(isCamp ? "collectTraining" : "collectCrafting", which), Spend(6), TellGame();
        }
        Research(isCamp, i, level);
        if (building()["train_num"].ToInt32() == 0) isCamp ? Train(i) : Craft(i, level);
    }
}

void Person::Research(bool isCamp, int index, int level)
{
    constexpr int KEPT_FOR_FEEDING = 200;
    const auto isLearning = [](const Value& one) { return one["research_level"].ToInt32() > 0; };
    if (std::ranges::any_of(State()["base"][KindOf(isCamp)].Items(), isLearning)) return;
    int next = 1;
    while (Account::Bit(State()["base"][LearntAt(isCamp)], next)) ++next;
    if (next > std::min(level, LEVELS - 1)) return;
    const int price = LevelOf(isCamp, next)->m_researchCost.GetResourceCost(eResourceType::cash);
    if (Held("cash") < price + (isCamp ? KEPT_FOR_FEEDING : price)) return;
    Ask(isCamp ? "startResearch" : "startCraftingResearch", Value::NewObject({{"building_index", index}, {"research_level", next}}));
    Spend(6);
}

// Whoever teaches most for a recruit, of the colour that is behind.
void Person::Train(int index)
{
    constexpr float SAME_COLOUR = 1.2f;
    constexpr int MOST = 60;
    std::vector<Hero> hopes = Hopes();
    std::erase_if(hopes, [](const Hero& hero) { return hero->IsMaxLevel(); });
    const auto weakest = std::ranges::min_element(hopes, {}, [](const Hero& hero) { return hero->GetPower(); });
    int best = 0;
    float most = 0;
    for (int level = 0; level < LEVELS; ++level) {
        if (!Account::Bit(State()["base"][LearntAt(true)], level)) continue;
        const auto hero = HeroParams::Instance()->GetHeroDef(BaseParams::Instance()->m_trainingCamp.m_levels[size_t(level)]->m_heroIcon);
        const auto rarity = LevelingParams::Instance()->GetRarityDef(hero->m_rarity);
        float xp = float(hero->IsTrainer() ? rarity->m_xpFeedPowerTrainer : rarity->m_xpFeedPowerBase);
        if (weakest != hopes.end() && hero->m_element == (*weakest)->GetElement()) xp *= SAME_COLOUR;
        xp /= float(LevelOf(true, level)->m_trainingCost.GetResourceCost(eResourceType::recruits));
        if (xp > most) most = xp, best = level;
    }
    const auto& cost = LevelOf(true, best)->m_trainingCost;
    const int room = LevelingParams::Instance()->GetRosterCapacity(m_account.Level()) - int(m_account.Heroes().Size());
    const int number = std::min({Held("recruits") / cost.GetResourceCost(eResourceType::recruits),
                                 Held("cash") / 2 / std::max(cost.GetResourceCost(eResourceType::cash), 1), room, MOST});
    if (number <= 0) return;
    Ask("startTraining",
        Value::NewObject({{"building_index", index}, {"train_level", best}, {"train_num", number}, {"train_time", m_now}}));
    Spend(8);
}

void Person::Craft(int index, int level)
{
    constexpr int CASH_SHARE = 10;
    for (int kind = std::min(level, LEVELS - 1); kind >= 0; --kind) {
        if (!Account::Bit(State()["base"][LearntAt(false)], kind)) continue;
        int number = BaseParams::Instance()->m_forge.m_maxCraftingCap[size_t(level)];
        for (const auto& one : LevelOf(false, kind)->m_trainingCost.m_items)
            number =
                std::min(number, Held(one.m_resourceType) / (one.m_resourceType == eResourceType::cash ? CASH_SHARE : 1) / one.m_amount);
        if (IsLearning() && kind == 0) number = 1;
        if (number <= 0) continue;
        Ask("startCrafting",
            Value::NewObject({{"building_index", index}, {"train_level", kind}, {"train_num", number}, {"train_time", m_now}}));
        return Spend(8);
    }
}

// Building

void Person::Build()
{
    while (State()["base"]["builders"].Size() < MaxBuilders() && BuildNext()) {
    }
}

static int MetalFor(const BuildingDefinition& building, int level)
{
    return building.m_upgrades[size_t(level)]->m_cost.GetResourceCost(eResourceType::metal);
}

// All that could be begun, whatever it costs; the stronghold for itself.
std::vector<Person::Work> Person::FindWorks(Work& stronghold) const
{
    const BaseParams& params = *BaseParams::Instance();
    const Value& base = State()["base"];
    int plots = 0;
    for (const auto entry : base.Entries())
        for (const Value& one : entry.m_value.Items()) plots += one.IsObject() && one["plot"].ToInt32() > 0;
    std::vector<Work> works;
    for (int i = 0; i < int(eBuildingType::NUM); ++i) {
        const auto type = eBuildingType(i);
        const std::string name = EnumText(type);
        const auto& definition = params.GetBuildingDefinition(type);
        const auto isAllowed = [&](int level) { return Stronghold() >= definition.m_upgrades[size_t(level)]->m_strongholdLevel; };
        const Value& list = base[name];
        const bool hasPlot = type == eBuildingType::scrapyard || plots < params.m_stronghold.m_levels[size_t(Stronghold())]->m_plots;
        if (int(list.Size()) < params.GetMaxBuildingsAtLevel(Stronghold(), type) && hasPlot && isAllowed(0))
            works.push_back({name, -1, -1, type == eBuildingType::forge && IsLearning() ? 0 : MetalFor(definition, 0)});
        for (int k = 0; size_t(k) < list.Size(); ++k) {
            const int next = list[size_t(k)]["level"].ToInt32() + 1;
            const auto isHere = [&](const Value& one) { return one["type"].AsText() == name && one["index"].ToInt32() == k; };
            if (next <= 0 || next > definition.MaxLevel() || std::ranges::any_of(base["builders"].Items(), isHere)) continue;
            const Work work{name, k, next, MetalFor(definition, next)};
            if (type == eBuildingType::stronghold)
                stronghold = work;
            else if (isAllowed(next))
                works.push_back(work);
        }
    }
    return works;
}

// The stronghold grows when what matters has caught up with it, and is saved up for when that takes less than a night.
std::vector<Person::Work> Person::ChooseWorks() const
{
    constexpr int NIGHT = 8, NONE = std::numeric_limits<int>::max();
    static const std::vector<std::string> ORDER{"training_camp",  "metal_farm", "cash_farm", "metal_store",
                                                "recruits_store", "cash_store", "scrapyard", "forge"};
    Work stronghold{"", 0, 0, NONE};
    std::vector<Work> works = FindWorks(stronghold);
    const int metal = Held("metal");
    const auto hasCaughtUp = [&](const char* type) {
        const auto buildings = State()["base"][type].Items();
        return !buildings.empty() && std::ranges::all_of(buildings, [&](const Value& one) {
            return one["level"].ToInt32() >= std::min(Stronghold(), LEVELS - 1);
        });
    };
    const bool isTime =
        Stronghold() < 3 || metal > Storage("metal") * 9 / 10 || (hasCaughtUp("training_camp") && hasCaughtUp("metal_farm"));
    if (isTime && stronghold.m_cost <= metal) return {stronghold};
    const bool needsStore = stronghold.m_cost < NONE && stronghold.m_cost > Storage("metal");
    double rate = 0;
    for (const Value& farm : State()["base"]["metal_farm"].Items())
        if (const auto level = BaseParams::Instance()->m_metalFarm.GetLevel(farm["level"].ToInt32())) rate += double(level->m_farmRate);
    const bool savesUp = isTime && !needsStore && stronghold.m_cost < metal + NIGHT * rate;
    std::erase_if(works,
                  [&](const Work& work) { return work.m_cost > metal || (savesUp && work.m_cost > metal / NIGHT && work.m_level >= 0); });
    std::ranges::sort(works, {}, [&](const Work& work) {
        const bool isUrgent = needsStore && work.m_type == "metal_store";
        return std::tuple(!isUrgent, work.m_level, std::ranges::find(ORDER, work.m_type) - ORDER.begin());
    });
    return works;
}

bool Person::BuildNext()
{
    const std::vector<Work> works = ChooseWorks();
    if (works.empty()) return false;
    const Work& work = works.front();
    const Value what = Value::NewObject({{"building_type", work.m_type}});
    if (work.m_index < 0) {
        std::set<int> taken;
        for (const auto entry : State()["base"].Entries())
            for (const Value& one : entry.m_value.Items())
                if (one.IsObject() && one.Contains("plot")) taken.insert(one["plot"].ToInt32());
        int plot = work.m_type == "scrapyard" ? -2 : 1;
        while (taken.contains(plot)) ++plot;
        what.Set("plot_index", plot);
    } else {
        what.Set("index", work.m_index);
    }
    if (!Ask(work.m_index < 0 ? "createBuilding" : "startBuildingUpgrade", what)) return false;
    if (work.m_type == "stronghold") Note(fmt::format("stronghold {}", work.m_level));
    CountTask("start_building_upgrade", 1);
    m_day.m_buildersIdle += std::max(m_now - m_buildersBusyUntil, 0.);
    for (const Value& one : State()["base"]["builders"].Items()) m_buildersBusyUntil = std::max(m_buildersBusyUntil, one["ts"].ToDouble());
    Spend(8);
    HurryLesson(work);
    return true;
}

bool Person::IsLearning() const { return !Account::Bit(State()["tutorial"], int(PlayerTutorial::eLesson::ForgeUnlocked)); }

void Person::HurryLesson(const Work& work)
{
    static const std::set<std::string> TAUGHT{"cash_farm", "cash_store", "stronghold", "training_camp", "forge"};
    const int index = std::max(work.m_index, 0);
    const bool isFirst = index == 0 && work.m_level <= int(work.m_type == "stronghold");
    if (!isFirst || !TAUGHT.contains(work.m_type) || !IsLearning()) return;
    const Value price = Value::NewObject({{"gems", 0}});
    Ask("skipBuildingUpgrade", Value::NewObject({{"building_type", work.m_type}, {"index", index}, {"client_cost", price}}));
}

// Shops

void Person::BuyFromMarket()
{
    constexpr int OPENS = 9, VIP = 10; // a player's level, keys
    if (m_habit.m_buysVip && Held("keys") >= VIP) {
        Ask("buyProduct", Value::NewObject({{"product_id", MaxBuilders() > 1 ? "kib_gems_pack_4" : "kib_vip_30"}}));
        Note("VIP");
    }
    if (m_account.Level() < OPENS) return;
    for (const std::string store : {"blackmarket", "event"}) {
        const Value closes = State()["market"][store + "_ts"], goods = State()["market"][store + "_store"].Copy();
        if (closes.ToDouble() < m_now) continue;
        for (const auto [key, stock] : goods.Entries()) {
            const std::string slot(key.substr(0, key.find(':'))), id(key.substr(key.find(':') + 1));
            const auto item = BlackMarketItemParams::Instance()->GetItemDefinition(id);
            const auto stall = BlackMarketItemParams::Instance()->GetSlotDefinition(slot);
            if (!item || !stall || stall->m_playerLevel > m_account.Level() || (stall->m_isVIP && MaxBuilders() < 2)) continue;
            const Value what = Value::NewObject({{"store_type", store}, {"slot_id", slot}, {"item_id", id}, {"expire_ts", closes}});
            for (int left = stock.ToInt32(); left > 0 && IsWanted(*item) && Ask("buyBlackMarketItem", what); --left) Spend(4);
        }
    }
}

bool Person::IsWanted(const BlackMarketItemParams::ItemDefinition& item) const
{
    constexpr int KEEPS = 3; // times the price
    if (item.m_cost.GetResourceCost(eResourceType::gems) > 0) return false;
    if (std::ranges::any_of(item.m_cost.m_items, [&](const auto& one) { return Held(one.m_resourceType) < one.m_amount * KEEPS; }))
        return false;
    const auto& [type, amount] = item.m_item.m_items.front();
    const std::string resource = EnumText(type);
    if (type == eResourceType::recruits) return Held(resource) + amount <= Storage(resource);
    if (type == eResourceType::metal) return Held("cash") > Storage("cash") / 2 && Held(resource) + amount <= Storage(resource) * 3 / 4;
    return MissingToAscend().contains(type) || MissingForCars().contains(type);
}
