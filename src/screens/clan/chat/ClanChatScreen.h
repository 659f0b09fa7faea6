#pragma once
// The chat: what the members of the player's clan say, what its leaders tell them all, and the room where everybody talks. Who has no clan
// sees that one only.
#include "engine/core/Enum.h"
#include "requests/chat/ChatRoom.h"
#include "ui/screens/SingletonFEScreen.h"
#include <string>

class ClanChatList;
class ClanData;
class KibChatController;
namespace engine {
class InputField;
}

class ClanChatScreen : public ZT::SingletonFEScreen<ClanChatScreen> {
public:
    enum class eRoom { NONE, MEMBERS, NOTIFICATIONS, GLOBAL };

    void OnMembersTab() { OpenClanRoom(eRoom::MEMBERS); }
    void OnEldersTab() { OpenClanRoom(eRoom::NOTIFICATIONS); }
    void OnGlobalTab();
    void OnTabSelected(const std::string& tab); // by the room's name
    void OnPostMessageClicked();
    void OnInviteAccept(engine::Ref<ZT::Variables> request) { AnswerRequest(*request, true); }
    void OnInviteReject(engine::Ref<ZT::Variables> request) { AnswerRequest(*request, false); }
    void OnBeginDrag();
    void OnEndDrag();

    void Awake() override;

private:
    using MessagePtr = ChatRoom::MessagePtr;
    using Messages = ChatRoom::Messages;
    void OnTransitionInStarted();
    void OnTransitionOutStarted();

    void ShowClan();
    void OpenClanRoom(eRoom room);
    void RefreshClanRoom(eRoom room, bool clearSeen, bool fromNewest);
    void RefreshGlobalRoom();
    void ShowRoom();
    void ShowClanMessages(const Messages& messages, bool fromNewest);
    void ShowGlobalMessages(bool fromNewest);
    void LogTab(bool isOpening) const;

    void Subscribe();
    void OnClanRoomJoined();
    void OnClanMessage(const MessagePtr& message, const Messages& messages);
    void OnLeaderMessage(const MessagePtr& message, const Messages& messages);
    void OnGlobalRoomJoined(ChatRoom& room);
    void OnGlobalMessage(ChatRoom& room, const MessagePtr& message);
    void OnClanUpdated(const std::shared_ptr<ClanData>& clan);
    void OnPlayerUpdated();
    void TellWhenLocked();

    static bool IsLocked(); // the player may not write for a while, and is told so
    static void AnswerRequest(const ZT::Variables& request, bool accepted);

    engine::Ref<engine::InputField> m_textEntry;
    engine::Ref<ClanChatList> m_list;
    engine::Ref<ChatRoom> m_globalRoom; // to which this listens
    eRoom m_roomType = eRoom::NONE;
    static const bool g_described;
};
ENUM_NAMES(ClanChatScreen::eRoom, NONE, MEMBERS, NOTIFICATIONS, GLOBAL)
