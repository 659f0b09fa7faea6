#pragma once
// Carries the chat's rooms: over the lasting connection, and while that is away by requests that send a message or ask for new ones.
#include "foundation/scene/SceneSingleton.h"
#include "requests/chat/ChatRoom.h"
#include "server/socket/ISocketHandler.h"
#include <map>

class ClientSocketController;
class TransactionLogic;

class ChatController : public ZT::SceneSingleton<ChatController>, public ISocketHandler {
public:
    void Register(ChatRoom& room) { m_chatRooms[room.Id] = &room; } // in place of an older one
    engine::Ref<ChatRoom> GetChatRoom(const std::string& id) const;
    void Destory(ChatRoom& room); // after it was left
    void RemoveRoom(const ChatRoom& room) { m_chatRooms.erase(room.Id); }
    void DestroyAllRooms();

    void PollForChatHistory();
    bool IsUsingPolling() const; // the connection has been away for a while
    bool IsConnected() const;    // in one way or the other
    double GetTimeToNextPoll() const;

    // For ChatRoom
    void _DoJoin(ChatRoom& room);
    void _DoSendMessageToRoom(ChatRoom& room, const engine::Value& data);
    void _DoLeaveRoom(ChatRoom& room);

    void OnConnected() override;
    void OnDisconnected() override;
    void Start() override;
    void Update() override;

private:
    bool IsSocketConnected() const;
    engine::Task JoinRoom(engine::Ref<ChatRoom> room);
    void JoinDisconnected();
    std::vector<engine::Ref<ChatRoom>> GetRooms() const;
    void OnJoinedRoom(const engine::Value& data);
    void OnMessage(const engine::Value& data);
    void OnPolled(TransactionLogic& logic);

    std::map<std::string, engine::Ref<ChatRoom>> m_chatRooms;
    engine::Ref<ClientSocketController> m_socketClient;
    double m_nextPollTime = 0; // real time
    float m_pollInterval = 30; // seconds
    static const bool g_described;
};
