#include "screens/base/resources/NameGoods.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "ui/shared/ConfirmationDialog.h"

std::string NameGoods(const engine::Value& goods)
{
    std::string names;
    for (const auto [type, amount] : goods.Entries())
        names += fmt::format("{}{} {}", names.empty() ? "" : ", ", ZT::StringUtils::GetNiceNumber(amount.ToInt32()),
                             ZT::Localization::Get(fmt::format("TEXT_ResourceName_{}", type)));
    return names;
}

engine::Value FindLost(const ResourceCollection& given)
{
    const engine::Value lost = engine::Value::NewObject();
    for (const auto& [type, amount] : given.m_items) {
        const int room = PlayerData::GetBase()->GetMaxStorage(type) - PlayerData::GetResources()->GetResource(type);
        if (const int rest = std::clamp(amount - std::max(room, 0), 0, amount)) lost.Set(engine::EnumText(type), rest);
    }
    return lost;
}

engine::Value FindLost(const Mailbox::Mails& taken)
{
    ResourceCollection given;
    for (const auto& mail : taken)
        for (const auto [name, amount] : mail->GetScreenData().m_variables["rewards"].Entries())
            if (const auto type = engine::ParseEnum<eResourceType>(name)) given.AddResource(*type, amount.ToInt32());
    return FindLost(given);
}

void AcceptLoss(const engine::Value& lost, engine::Action<> goOn, engine::Action<> leave)
{
    if (lost.Size() == 0) return goOn();
    ConfirmationDialog::Instance()->Ask("TEXT_NoRoomTitle", ZT::Localization::Format("TEXT_NoRoomBody", NameGoods(lost)), "TEXT_Continue",
                                        "TEXT_Cancel", "overlay",
                                        [goOn = std::move(goOn), leave = std::move(leave)](bool isAgreed) { (isAgreed ? goOn : leave)(); });
}
