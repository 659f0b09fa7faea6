/*
 * Covers giving tokens to clan buffs and collecting what two of them yield. GetData sends the
 * clan's id and the choice made, and Apply makes the same change in the player's own data. Only
 * the donation looks at its answer, to log the buff as it stands by then.
 */
#include "requests/ClanBuffRequests.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "report/Analytics.h"
#include "server/ServerTime.h"

using engine::Value;

static int ClanId() { return PlayerData::GetClanData()->GetClanId(); }

void DonateToClanBuffLogic::GetData(ZT::DictWriter& writer)
{
    writer.Serialise("clan_id", ClanId());
    writer.Serialise("category", m_category);
    writer.Serialise("is_small", m_isSmallToken);
}

void DonateToClanBuffLogic::Apply()
{
    // One token per donation, whose size picks which of the two kinds is spent.
    PlayerData::GetResources()->_SpendResource(m_isSmallToken ? eResourceType::clan_buff_tokens : eResourceType::clan_buff_tokens_lg, 1);
    PlayerData::GetClanData()->_DonateToBuff(m_category, m_isSmallToken);
}

bool DonateToClanBuffLogic::HandleResponse(const std::string&)
{
    const auto& clan = PlayerData::GetClanData()->GetPlayerClan();
    const ClanBuff* buff = clan ? clan->GetBuff(m_category) : nullptr;
    // Nothing is logged if the player has no clan by now or the clan lacks this buff.
    if (buff)
        Analytics::Log("buff_donate",
                       Value::NewObject({{"clan_id", ClanId()},
                                         {"buff_id", engine::EnumText(m_category)},
                                         {"buff_token", m_isSmallToken ? "small" : "large"},
                                         {"buff_level", buff->GetLevel() + 1},
                                         {"buff_duration", float(buff->ExpireTS() - ServerTime::GetCurrentTimeInSeconds())}}));
    return true;
}

void CollectBuildTimeBuffLogic::GetData(ZT::DictWriter& writer)
{
    std::vector<eBuildingType> types;
    // One entry per builder, so two builders at work on the same type of building list it twice.
    for (const auto& builder : PlayerData::GetBase()->GetBuilders()) types.push_back(builder->BuildingType());
    writer.Serialise("clan_id", ClanId());
    writer.Serialise("building_types", types);
}

// Marks the buff as collected, then shortens the work of each builder by an amount that depends on
// the level of its building. PlotBuildTime gathers the plot and the time saved for each.
void CollectBuildTimeBuffLogic::Apply()
{
    PlayerData::GetClanData()->PlayerBuffData._CollectBuildTime();
    for (const auto& builder : PlayerData::GetBase()->GetBuilders()) {
        const auto building = PlayerData::GetBase()->GetBuilding(builder->BuildingType(), builder->BuildingIndex());
        // A builder whose building is not found keeps its time and gets no entry in PlotBuildTime.
        if (!building) continue;
        const float saved = ClanBuffParams::Instance()->GetBuildTimeSaved(building->Level());
        builder->_ReduceBuildTime(saved);
        PlotBuildTime.emplace_back(building->PlotIndex(), saved);
    }
}

void CollectCashVanBuffLogic::GetData(ZT::DictWriter& writer) { writer.Serialise("clan_id", ClanId()); }

// The cash rewarded is m_cash, which is not part of what GetData sends.
void CollectCashVanBuffLogic::Apply()
{
    PlayerData::GetClanData()->PlayerBuffData._CollectCashVan();
    PlayerData::GetResources()->_RewardResource(eResourceType::cash, m_cash);
}
