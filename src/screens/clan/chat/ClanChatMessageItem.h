#pragma once
// A line of the chat, shown through the dictionary on its object.
#include "engine/core/Component.h"
#include "requests/chat/ChatRoom.h"
#include "ui/lists/IGridPopulatorItem.h"

class ClanChatMessageItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    static std::string DescribeAge(const ChatRoom::Message& message); // "now", or how long ago it was written
    void OnInitItem(const engine::Value& message) override;

private:
    static const bool g_described;
};
