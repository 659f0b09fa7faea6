#include "screens/crew/heroes/AscensionResourceListItem.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/base/ResourceParams.h"
#include "player/PlayerResources.h"
#include "ui/dd/Variables.h"
#include "ui/shared/PopupDescriptionWidget.h"

namespace ZT {

void AscensionResourceListItem::OnInitItem(const engine::Value& data)
{
    if (!data.IsObject()) return Debug::LogError(Name() + " received data that is not a Dictionary<string, object>", this);
    m_type = engine::ParseEnum<eResourceType>(data["type"].ToText()).value_or(eResourceType::NUM);
    const auto item = ResourceParams::Instance()->GetItemDef(m_type);
    const std::string info = item ? item->GetLocationDesc() : "TEXT_ResourceDesc_" + std::string(engine::EnumText(m_type));
    m_hasInfo = !info.empty();

    const int needed = data["count"].ToInt32();
    const char* colour = data["can_afford"].ToBool() ? "#40FF40" : "#FF4040";
    const std::string count = PlayerResources::IsAscensionItem(m_type)
                                  ? fmt::format("<color={}>{}</color>/{}", colour, PlayerData::GetResources()->GetResource(m_type), needed)
                                  : fmt::format("<color={}>{}</color>", colour, StringUtils::GetNiceNumber(needed, true));
    Variables& dd = *Get<Variables>();
    for (const auto [key, value] : data.Entries()) dd.SetVariable(key, value);
    dd.SetVariable("count", count);
    dd.SetVariable("is_item", bool(item));
    dd.SetVariable("stars", item ? item->m_stars : 0);
    dd.SetVariable("info", info);
}

void AscensionResourceListItem::OnShowInfo(engine::Ref<PopupDescriptionWidget> popup)
{
    if (m_hasInfo && popup) popup->OnShow();
}

const bool AscensionResourceListItem::g_described = engine::Describe<AscensionResourceListItem>("ZT.AscensionResourceListItem")
                                                        .On<&AscensionResourceListItem::OnShowInfo>("OnShowInfo")
                                                        .Requires<Variables>();
}
