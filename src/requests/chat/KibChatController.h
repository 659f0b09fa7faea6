#pragma once
// The player's chat: the two rooms of his clan, shown as one list, and the room that everybody can join. Notices go from the list once they
// were seen or have no use any more.
#include "foundation/scene/SceneSingleton.h"
#include "player/clan/ClanChat.h"
#include "requests/chat/ClanChatRoom.h"
#include <set>

class KibChatController : public ZT::SceneSingleton<KibChatController>, public ClanChat {
public:
    using MessagePtr = ChatRoom::MessagePtr;
    using Messages = ChatRoom::Messages;

    engine::Event<> m_joinedChatRoomEvents;
    engine::Event<const MessagePtr&, const Messages&> m_messageRecievedEvents, m_leaderMessageRecievedEvents; // with the whole list

    void JoinClanChatRoom() override; // both
    void LeaveClanChat() override;
    ChatRoom& CreateGlobalChatRoom(); // or the one that is there
    void DestroyAllRooms();
    void SendChatMessage(const std::string& text);
    void SendLeaderMessage(const std::string& text);

    const Messages& ChatMessages() const { return m_chatMessages; }
    const Messages& LeaderMessages() const { return m_leaderMessages; }
    int LastSeenMessageTime() const;
    int GetNumUnseenMessages(bool includeLeaderMessages) const; // of others
    void RecordAllMessagesSeen();
    void RebuildMessages();
    void ExpireSeenNotifications(); // those that were kept because they had been shown

    void Awake() override;
    void Start() override;

private:
    using Room = std::unique_ptr<ClanChatRoom>;
    engine::Task MakeGlobalRoom();
    void JoinClanChat(Room& room, bool isNotificationRoom);
    void OnJoined(ChatRoom& room);
    void OnMessage(ChatRoom& room, const MessagePtr& message);
    void OnNotification(ChatRoom& room, const MessagePtr& message);
    void RebuildLeaderMessages();
    void RebuildChatMessages();
    bool ShowMessage(const MessagePtr& message);
    bool IsOfUse(const MessagePtr& message) const;

    std::set<MessagePtr> m_visibleNotifications;
    Messages m_chatMessages, m_leaderMessages;
    Room m_clanChatRoom, m_notificationClanChatRoom;
    std::unique_ptr<ChatRoom> m_globalChatRoom;
    static const bool g_described;
};
