#include "screens/clan/chat/ClanChatScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/ui/widgets/InputField.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "foundation/text/TimeString.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerPermissions.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "requests/chat/KibChatController.h"
#include "requests/WarRequests.h"
#include "screens/clan/chat/ClanChatList.h"
#include "screens/clan/chat/ClanChatMessageItem.h"
#include "ui/dd/Variables.h"
#include "ui/screens/WhileShown.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value, ZT::Localization;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }
static KibChatController& Chat() { return *KibChatController::Instance(); }

void ClanChatScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_textEntry->SetLimit(ClientTweakParams::Instance()->m_chatCharacterLimit);
    m_textEntry->SetFilter(&ZT::StringUtils::ValidateChatMessage);
    m_textEntry->m_onEnter.Add(this, &ClanChatScreen::OnPostMessageClicked);
}

void ClanChatScreen::OnTransitionInStarted()
{
    m_list->SetDragged(false);
    ShowClan();
    if (Clan().IsPlayerInClan())
        RefreshClanRoom(eRoom::MEMBERS, true, true);
    else
        RefreshGlobalRoom();
    LogTab(true);
}

// The clan's rooms stay joined.
void ClanChatScreen::OnTransitionOutStarted()
{
    if (m_globalRoom && PlayerData::Instance()) m_globalRoom->Leave();
}

void ClanChatScreen::LogTab(bool isOpening) const
{
    Analytics::Log("chat_tab", Value::NewObject({{"channel_id", engine::EnumText(m_roomType)}, {"new_open", isOpening}}), Analytics::k_eAll,
                   false);
}

// Rooms

void ClanChatScreen::ShowClan()
{
    const auto clan = Clan().GetPlayerClan();
    m_dd->SetVariable("is_in_clan", bool(clan));
    m_dd->SetVariable("clan_name", clan ? clan->m_name : "TEXT_Chat_TabGlobal");
    if (clan) m_dd->SetVariable("clan_symbol", clan->m_symbol);
}

void ClanChatScreen::OnTabSelected(const std::string& tab)
{
    const auto room = engine::ParseEnum<eRoom>(tab);
    if (room == eRoom::GLOBAL)
        OnGlobalTab();
    else if (room && *room != eRoom::NONE)
        OpenClanRoom(*room);
}

void ClanChatScreen::OpenClanRoom(eRoom room)
{
    if (!Clan().IsPlayerInClan()) return OnGlobalTab();
    if (m_roomType == room) return;
    RefreshClanRoom(room, false, true);
    LogTab(false);
}

void ClanChatScreen::OnGlobalTab()
{
    if (m_roomType == eRoom::GLOBAL) return;
    RefreshGlobalRoom();
    LogTab(false);
}

void ClanChatScreen::RefreshClanRoom(eRoom room, bool clearSeen, bool fromNewest)
{
    Chat().JoinClanChatRoom();
    clearSeen ? Chat().ExpireSeenNotifications() : Chat().RebuildMessages();
    Subscribe();
    m_roomType = room;
    ShowClanMessages(room == eRoom::MEMBERS ? Chat().ChatMessages() : Chat().LeaderMessages(), fromNewest);
    m_dd->SetVariable("is_connecting", false);
    ShowRoom();
}

void ClanChatScreen::RefreshGlobalRoom()
{
    Subscribe();
    m_dd->SetVariable("is_connecting", m_globalRoom->GetMessages().empty());
    m_roomType = eRoom::GLOBAL;
    ShowGlobalMessages(true);
    m_globalRoom->Join();
    ShowRoom();
}

void ClanChatScreen::ShowRoom()
{
    m_dd->SetVariable("room", engine::EnumText(m_roomType));
    m_dd->SetVariable("lock_chat", m_roomType == eRoom::NOTIFICATIONS && Clan().GetOwnRole() < ClanMember::eRole::LEADER);
    m_dd->SetVariable("num_member_messages", Chat().GetNumUnseenMessages(true));
    m_dd->SetVariable("num_elder_messages", 0);
}

// What is new is marked by what had been seen before.
void ClanChatScreen::ShowClanMessages(const Messages& messages, bool fromNewest)
{
    *ClanChatMessageItem::g_lastSeenTS = Chat().LastSeenMessageTime();
    m_list->Show(messages, fromNewest);
    m_dd->SetVariable("is_silent", messages.empty());
    if (m_roomType == eRoom::MEMBERS) Chat().RecordAllMessagesSeen();
}

void ClanChatScreen::ShowGlobalMessages(bool fromNewest)
{
    *ClanChatMessageItem::g_lastSeenTS = INT32_MAX;
    m_list->Show(m_globalRoom->GetMessages(), fromNewest);
    m_dd->SetVariable("is_silent", false); // it is only not heard yet
    m_globalRoom->RecordAllMessagesSeen(0);
}

// News

void ClanChatScreen::Subscribe()
{
    ZT::VisitOf(*this).End(); // what was heard of the room before
    ZT::WhileShown(this, Chat().m_joinedChatRoomEvents, &ClanChatScreen::OnClanRoomJoined);
    ZT::WhileShown(this, Chat().m_messageRecievedEvents, &ClanChatScreen::OnClanMessage);
    ZT::WhileShown(this, Chat().m_leaderMessageRecievedEvents, &ClanChatScreen::OnLeaderMessage);
    m_globalRoom = &Chat().CreateGlobalChatRoom();
    ZT::WhileShown(this, m_globalRoom->m_joinedRoomEvents, &ClanChatScreen::OnGlobalRoomJoined);
    ZT::WhileShown(this, m_globalRoom->m_messageRecievedEvents, &ClanChatScreen::OnGlobalMessage);
    ZT::WhileShown(this, Clan().m_clanUpdatedEvents, &ClanChatScreen::OnClanUpdated);
    ZT::WhileShown(this, Clan().m_playerUpdatedEvents, &ClanChatScreen::OnPlayerUpdated);
    ZT::WhileShown(this, PlayerData::GetPermissions()->m_permissionsChangedEvent, &ClanChatScreen::TellWhenLocked);
}

void ClanChatScreen::OnClanRoomJoined()
{
    if (m_roomType != eRoom::GLOBAL) RefreshClanRoom(m_roomType, false, false);
}

void ClanChatScreen::OnClanMessage(const MessagePtr&, const Messages& messages)
{
    if (m_roomType == eRoom::MEMBERS)
        ShowClanMessages(messages, false);
    else
        m_dd->SetVariable("num_member_messages", Chat().GetNumUnseenMessages(false));
}

void ClanChatScreen::OnLeaderMessage(const MessagePtr&, const Messages& messages)
{
    if (m_roomType == eRoom::NOTIFICATIONS) ShowClanMessages(messages, false);
}

void ClanChatScreen::OnGlobalRoomJoined(ChatRoom&)
{
    if (m_roomType != eRoom::GLOBAL) return;
    m_dd->SetVariable("is_connecting", false);
    ShowGlobalMessages(true);
}

void ClanChatScreen::OnGlobalMessage(ChatRoom&, const MessagePtr&)
{
    if (m_roomType != eRoom::GLOBAL) return;
    m_dd->SetVariable("is_connecting", false);
    ShowGlobalMessages(false);
}

void ClanChatScreen::OnClanUpdated(const std::shared_ptr<ClanData>&)
{
    if (m_roomType != eRoom::GLOBAL && Clan().IsPlayerInClan()) RefreshClanRoom(m_roomType, false, false);
}

// He has joined a clan, or was thrown out of it.
void ClanChatScreen::OnPlayerUpdated()
{
    ShowClan();
    if (!Clan().IsPlayerInClan() && (m_roomType != eRoom::GLOBAL || !m_globalRoom)) RefreshGlobalRoom();
}

// Writing

bool ClanChatScreen::IsLocked()
{
    const int seconds = PlayerData::GetPermissions()->GetBanTimeRemainingSecs(PlayerPermissions::eLocks::chat_messages);
    if (seconds <= 0) return false;
    ConfirmationDialog::Instance()->Tell("TEXT_InsufficientPermissions",
                                         Localization::Format("TEXT_TempBan_ChatMessages", ZT::TimeString::FormatSecondsAsTime(seconds)));
    return true;
}

void ClanChatScreen::TellWhenLocked() { IsLocked(); }

void ClanChatScreen::OnPostMessageClicked()
{
    if (IsLocked()) return;
    const std::string typed = m_textEntry->Text(), text(engine::Trimmed(typed));
    if (text.empty()) return;
    switch (m_roomType) {
    case eRoom::MEMBERS: Chat().SendChatMessage(text); break;
    case eRoom::NOTIFICATIONS: Chat().SendLeaderMessage(text); break;
    default: m_globalRoom->SendMessageToRoom(text, "msg"); break;
    }
    m_textEntry->SetText("");
    m_list->GoToNewest(); // who speaks sees what he says
}

void ClanChatScreen::AnswerRequest(const ZT::Variables& request, bool accepted)
{
    const int player = request.GetInt("player_id", -1);
    if (player != -1) std::make_shared<RespondClanInviteLogic>(player, accepted)->Submit();
}

void ClanChatScreen::OnBeginDrag() { m_list->SetDragged(true); }
void ClanChatScreen::OnEndDrag() { m_list->SetDragged(false); }

const bool ClanChatScreen::g_described = engine::Describe<ClanChatScreen>("ClanChatScreen")
                                             .Set<&ClanChatScreen::m_textEntry>("text")
                                             .Set<&ClanChatScreen::m_list>("messages")
                                             .On<&ClanChatScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                             .On<&ClanChatScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                             .On<&ClanChatScreen::OnMembersTab>("OnMembersTab")
                                             .On<&ClanChatScreen::OnEldersTab>("OnEldersTab")
                                             .On<&ClanChatScreen::OnGlobalTab>("OnGlobalTab")
                                             .On<&ClanChatScreen::OnTabSelected>("OnTabSelected")
                                             .On<&ClanChatScreen::OnPostMessageClicked>("OnPostMessageClicked")
                                             .On<&ClanChatScreen::OnInviteAccept>("OnInviteAccept")
                                             .On<&ClanChatScreen::OnInviteReject>("OnInviteReject")
                                             .On<&ClanChatScreen::OnBeginDrag>("OnBeginDrag")
                                             .On<&ClanChatScreen::OnEndDrag>("OnEndDrag")
                                             .Requires<ZT::Variables>();
