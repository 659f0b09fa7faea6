#pragma once
// A line of the chat, shown through the dictionary on its object. Tapped in the chat, it tells what can be done about who has written it.
#include "engine/core/Component.h"
#include "engine/core/WorldLocal.h"
#include "requests/chat/ChatRoom.h"
#include "ui/lists/IGridPopulatorItem.h"

class ClanChatMessageItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    static const engine::WorldLocal<int> g_lastSeenTS; // what came later is marked as new

    static std::string DescribeAge(const ChatRoom::Message& message); // "now", or how long ago it was written
    void OnInitItem(const engine::Value& message) override;
    void OnShowOptions();

    void OnEnable() override;

private:
    void FollowAge();
    engine::Task RenewAge();
    ChatRoom::MessagePtr m_message;
    engine::TaskHandle m_ageTask;
    static const bool g_described;
};
