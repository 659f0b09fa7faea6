// What flow graphs ask about the player's clan.
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/clan/PlayerClanData.h"
#include "requests/ClanEntryRequests.h"
#include "screens/clan/home/ClanHomeScreen.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "ui/flow/FEFlowController.h"

namespace ZT {

using engine::Describe, engine::GraphAction, engine::GraphEvent;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

class SetClanHomeTab : public GraphAction {
    enum class eTab : int32_t { Members, Titan, Alliances, War };
    friend ENUM_NAMES(eTab, Members, Titan, Alliances, War);
    void OnEnter() override
    {
        ClanHomeScreen::Instance()->SetTab(engine::EnumText(m_tab));
        Finish();
    }
    eTab m_tab = eTab::Members;
    static const bool g_described;
};
const bool SetClanHomeTab::g_described = Describe<SetClanHomeTab>("ZT.SetClanHomeTab").Set<&SetClanHomeTab::m_tab>("tab");

class IsPlayerInClan : public GraphAction {
    void OnEnter() override
    {
        SendEvent(Clan().IsPlayerInClan() ? m_inClanEvent : m_noClanEvent);
        Finish();
    }
    GraphEvent m_inClanEvent, m_noClanEvent;
    static const bool g_described;
};
const bool IsPlayerInClan::g_described =
    Describe<IsPlayerInClan>("ZT.IsPlayerInClan").Set<&IsPlayerInClan::m_inClanEvent>("yes").Set<&IsPlayerInClan::m_noClanEvent>("no");

// Asks the server for a clan, the player's own unless another one is named, when what is known of it has grown old.
class CheckClanDataExpired : public GraphAction {
    void OnEnter() override
    {
        const int own = Clan().GetClanId(), clan = m_clanId == -1 ? own : m_clanId;
        if (clan == -1 || !IsExpired(clan)) return Finish();
        const TransactionLogic::TransactionFinishedFunc finish{this, [this](TransactionLogic&) { Finish(); }};
        if (clan == own)
            std::make_shared<GenericServerTransactionLogic>("getPlayerClanData")->Submit(finish);
        else
            std::make_shared<GetClanDataLogic>(clan)->Submit(finish);
    }
    static bool IsValid(const std::string& bucketId)
    {
        const auto bucket = ServerDataBucketController::Instance()->GetBucket(bucketId);
        return bucket && bucket->IsDataValid();
    }
    static bool IsExpired(int clanId)
    {
        return !IsValid(fmt::format("clans.clan.data.{}", clanId)) || (clanId == Clan().GetClanId() && !IsValid("clans.player.data"));
    }
    int m_clanId = -1;
    bool m_checkMemberData = true; // both are always looked at
    static const bool g_described;
};
const bool CheckClanDataExpired::g_described = Describe<CheckClanDataExpired>("ZT.CheckClanDataExpired")
                                                   .Set<&CheckClanDataExpired::m_clanId>("clan")
                                                   .Set<&CheckClanDataExpired::m_checkMemberData>("members");

// A clan that the server recommends is offered now and then to who has none.
class CheckForClanUpsell : public GraphAction {
    void OnEnter() override
    {
        if (!Clan().IsPlayerInClan() && !Clan().RecommendedClan.IsNull() && IsDue()) {
            PerPlayerPrefs::SetDouble(SHOWN, ServerTime::GetCurrentTimeInSeconds());
            SendFlowEvent("ON_CLAN_UPSELL");
        }
        Finish();
    }
    static bool IsDue()
    {
        constexpr double HOUR = 3600;
        const double pause = double(ClientTweakParams::Instance()->m_clanUpsellCooldown) * HOUR;
        return ServerTime::GetCurrentTimeInSeconds() >= PerPlayerPrefs::GetDouble(SHOWN) + pause;
    }
    static constexpr const char* SHOWN = "clan_upsell_ts";
    static const bool g_described;
};
const bool CheckForClanUpsell::g_described = Describe<CheckForClanUpsell>("ZT.CheckForClanUpsell");

}
