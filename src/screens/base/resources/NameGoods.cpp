#include "screens/base/resources/NameGoods.h"
#include "foundation/text/Localization.h"

std::string NameGoods(const engine::Value& goods)
{
    std::string names;
    for (const auto [type, amount] : goods.Entries())
        names += fmt::format("{}{} {}", names.empty() ? "" : ", ", amount.ToInt32(),
                             ZT::Localization::Get(fmt::format("TEXT_ResourceName_{}", type)));
    return names;
}
