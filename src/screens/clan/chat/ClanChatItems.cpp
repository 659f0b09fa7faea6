// Lines of the clan's chat that are more than text: somebody builds and wants help, somebody wants to join, a war is over.
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "screens/clan/chat/ChatSender.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/lists/IGridPopulatorItem.h"

using engine::Describe, engine::Value;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }

class ClanChatBuildHelpItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const Value& data) override
    {
        const auto message = data.AsRecord<const ChatRoom::Message>();
        if (!message) return;
        m_helpId = message->GetStringData("help_uid");
        Refresh();
    }
    void OnHelpClicked()
    {
        const auto request = std::make_shared<GenericServerTransactionLogic>("helpClanMember");
        request->AddData("help_uid", m_helpId);
        request->AddData("clan_id", Clan().GetClanId());
        request->Submit();
        Get<ZT::Variables>()->SetVariable("state", "HELPED");
    }
    void OnEnable() override { Clan().m_clanHelpUpdated.Add(this, &ClanChatBuildHelpItem::Refresh); }
    void OnDisable() override
    {
        if (PlayerData::Instance()) Clan().m_clanHelpUpdated.Remove(this, &ClanChatBuildHelpItem::Refresh);
    }
    void Update() override
    {
        if (ServerTime::GetCurrentTimeInSeconds() > m_endsAt) Refresh();
    }

private:
    void Refresh()
    {
        const PlayerClanData::Help help = Clan().GetHelpData(m_helpId);
        if (!help) return;
        const int given = int(help->m_helpers.size());
        ZT::Variables& dd = *Get<ZT::Variables>();
        for (const auto [key, value] : help->m_request.Entries()) dd.SetVariable(key, value);
        dd.SetVariable("help_required", help->m_helpRequired);
        dd.SetVariable("helps", given);
        dd.SetVariable("all_helps", given + help->m_helpRequired);
        dd.SetVariable("finish_ts", help->m_expireTS);
        if (const auto member = Clan().FindPlayerData(help->m_playerId)) {
            dd.SetVariable("player_name", member->m_name);
            dd.SetVariable("avatar", member->m_avatar);
            dd.SetVariable("level", member->m_level);
        }
        dd.SetVariable("state", StateOf(*help));
        const bool isOver = help->m_expireTS < ServerTime::GetCurrentTimeInSeconds();
        m_endsAt = isOver ? std::numeric_limits<double>::infinity() : help->m_expireTS;
    }
    static const char* StateOf(const ClanHelp& help)
    {
        const int player = PlayerData::GetPlayerId();
        if (help.m_helpRequired <= 0) return "COMPLETE";
        if (std::ranges::count(help.m_helpers, player)) return "HELPED";
        if (help.m_expireTS < ServerTime::GetCurrentTimeInSeconds()) return "FINISHED";
        return help.m_playerId == player ? "OWN" : "HELP";
    }
    std::string m_helpId;
    double m_endsAt = std::numeric_limits<double>::infinity(); // server time, when nobody can help any more
    static const bool g_described;
};
const bool ClanChatBuildHelpItem::g_described = Describe<ClanChatBuildHelpItem>("ClanChatBuildHelpItem")
                                                    .On<&ClanChatBuildHelpItem::OnHelpClicked>("OnHelpClicked")
                                                    .Requires<ZT::Variables>();

class ClanChatJoinRequestItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const Value& data) override
    {
        const auto message = data.AsRecord<const ChatRoom::Message>();
        if (!message) return;
        m_playerId = message->m_playerId;
        const ChatSender sender = ChatSender::Of(*message);
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("player_id", m_playerId); // whom the answer is about
        dd.SetVariable("name", sender.m_name);
        dd.SetVariable("avatar", sender.m_avatar);
        dd.SetVariable("level", sender.m_level);
        Refresh();
    }
    void OnEnable() override { Clan().m_clanUpdatedEvents.Add(this, &ClanChatJoinRequestItem::OnClanUpdated); }
    void OnDisable() override
    {
        if (PlayerData::Instance()) Clan().m_clanUpdatedEvents.Remove(this, &ClanChatJoinRequestItem::OnClanUpdated);
    }

private:
    void OnClanUpdated(const PlayerClanData::ClanPtr&) { Refresh(); }
    void Refresh()
    {
        const PlayerClanData::Invite invite = m_playerId == -1 ? nullptr : Clan().GetInviteData(m_playerId);
        const auto clan = Clan().GetPlayerClan();
        if (!invite || !clan) return;
        ZT::Variables& dd = *Get<ZT::Variables>();
        dd.SetVariable("request_message", invite->m_message);
        if (invite->m_responseFrom > 0)
            dd.SetVariable("response_message",
                           ZT::Localization::Format(invite->m_accepted ? "TEXT_Clan_AcceptedBy" : "TEXT_Clan_RejectedBy",
                                                    clan->GetMemberName(invite->m_responseFrom)));
        dd.SetVariable("respond_state", StateOf(*invite, *clan));
    }
    static std::string StateOf(const ClanInvite& invite, const ClanData& clan)
    {
        constexpr size_t MOST_MEMBERS = 30;
        if (!invite.m_acceptStatus.empty()) return invite.m_acceptStatus;
        if (invite.m_responseFrom > 0) return invite.m_accepted ? "SUCCESS" : "REJECTED"; // the server hasn't said so yet
        if (clan.m_members.size() >= MOST_MEMBERS) return "TOO_MANY_PLAYERS";
        return Clan().GetOwnRole() < ClanMember::eRole::LEADER ? "ROLE_TOO_LOW" : "CAN_RESPOND";
    }
    int m_playerId = -1;
    static const bool g_described;
};
const bool ClanChatJoinRequestItem::g_described = Describe<ClanChatJoinRequestItem>("ClanChatJoinRequestItem").Requires<ZT::Variables>();

class ClanChatWarResultItem : public engine::Component, public ZT::IGridPopulatorItem {
    void OnInitItem(const Value& data) override
    {
        const auto message = data.AsRecord<const ChatRoom::Message>();
        if (!message) return;
        std::string players;
        for (const Value& player : message->Data["top_players"].Items())
            players += fmt::format("{}{} - {}", players.empty() ? "" : "\n", player["n"].AsText(),
                                   ZT::StringUtils::GetNiceNumber(player["score"].AsInt()));
        Get<ZT::Variables>()->SetVariable("top_player_message", players);
        Get<ZT::Variables>()->SetVariable("result_message", message->Data["message"]);
    }
    static const bool g_described;
};
const bool ClanChatWarResultItem::g_described = Describe<ClanChatWarResultItem>("ClanChatWarResultItem").Requires<ZT::Variables>();
