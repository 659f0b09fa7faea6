#include "gamedata/base/ResourceParams.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/missions/MissionParams.h"

using ZT::Localization;

void ResourceParams::ItemDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("stars", m_stars);
    serialiser.Serialise("rare", m_rare);
    serialiser.Serialise("loot_start_prov", m_lootStartProvince);
    serialiser.Serialise("loot_common_provs", m_lootCommonProvinces);
    serialiser.Serialise("element", m_element);
}

void ResourceParams::GeneralItemDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("stars", m_stars);
    serialiser.Serialise("location", m_locationDesc);
}

void ResourceParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("asc_items", m_ascItems);
    serialiser.Serialise("crafting_items", m_craftingItems);
    serialiser.Serialise("general_items", m_generalItems);
}

std::shared_ptr<const ResourceParams::ItemDefinition> ResourceParams::GetItemDef(eResourceType item) const
{
    const auto found = FindRow(m_ascItems, &ItemDefinition::m_id, item);
    return found ? found : FindRow(m_craftingItems, &ItemDefinition::m_id, item);
}

// With the numbers of chapter and district, and the district's name.
static std::string FormatProvince(std::string_view key, const std::string& province)
{
    const int chapter = std::stoi(province), district = std::stoi(province.substr(province.find('-') + 1));
    const std::string name =
        fmt::format("TEXT_District_{}", MissionParams::Instance()->GetChapterFirstDistrict(chapter - 1) + district - 1);
    return Localization::Format(key, chapter, district, Localization::Get(name));
}

std::string ResourceParams::ItemDefinition::GetLocationDesc() const
{
    if (m_rare) return Localization::Get("TEXT_LocationDesc_Rare");
    std::string text = m_lootStartProvince == "1-1" ? Localization::Get("TEXT_LocationDesc_Common")
                                                    : FormatProvince("TEXT_LocationDesc_Starting", m_lootStartProvince);
    if (m_lootCommonProvinces.empty()) return text;
    text += "\n" + Localization::Get("TEXT_LocationDesc_Increased") + "\n";
    for (const std::string& province : m_lootCommonProvinces) text += "\n• " + FormatProvince("TEXT_SeasonProvince", province);
    return text;
}

std::string ResourceParams::ItemDefinition::GetUsageDesc() const
{
    return FindRow(Instance()->m_ascItems, &ItemDefinition::m_id, m_id) ? AscensionDesc() : CraftingDesc();
}

std::string ResourceParams::ItemDefinition::AscensionDesc() const
{
    const std::string key = m_rare ? "TEXT_LocationDesc_Rare" : "TEXT_LocationDesc_Common";
    if (m_element >= eElement::NUM) return Localization::Get(key + "AscAllColors");
    return Localization::Format(key + "AscColor", Localization::Get("TEXT_Colour_" + engine::EnumText(m_element) + "_Plural"));
}

// The best that can be crafted from it.
std::string ResourceParams::ItemDefinition::CraftingDesc() const
{
    constexpr int MOST = 3;
    std::string text = Localization::Get("TEXT_LocationDesc_Crafting") + "\n";
    int count = 0;
    for (const auto& level : BaseParams::Instance()->m_forge.m_levels | std::views::reverse)
        if (level->m_trainingCost.HasResource(m_id) && ++count <= MOST)
            text += "\n• " + Localization::Get("TEXT_ResourceName_" + engine::EnumText(level->m_craftedItem));
    ZT::Assert::TestFormat(count, "Unable to find Tech Lab item to craft using: {}", engine::EnumText(m_id));
    return text;
}

const bool ResourceParams::g_described = engine::Describe<ResourceParams>("ResourceParams");
