#include "screens/base/resources/NameGoods.h"
#include "foundation/text/Localization.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "ui/shared/ConfirmationDialog.h"

std::string NameGoods(const engine::Value& goods)
{
    std::string names;
    for (const auto [type, amount] : goods.Entries())
        names += fmt::format("{}{} {}", names.empty() ? "" : ", ", amount.ToInt32(),
                             ZT::Localization::Get(fmt::format("TEXT_ResourceName_{}", type)));
    return names;
}

int FindLost(eResourceType type, int amount)
{
    const int room = PlayerData::GetBase()->GetMaxStorage(type) - PlayerData::GetResources()->GetResource(type);
    return std::clamp(amount - std::max(room, 0), 0, amount);
}

void AcceptLoss(const engine::Value& lost, engine::Action<> goOn)
{
    if (lost.Size() == 0) return goOn();
    ConfirmationDialog::Instance()->Ask("TEXT_NoRoomTitle", ZT::Localization::Format("TEXT_NoRoomBody", NameGoods(lost)), "TEXT_Continue",
                                        "TEXT_Cancel", "overlay", [goOn = std::move(goOn)](bool isAgreed) {
                                            if (isAgreed) goOn();
                                        });
}
