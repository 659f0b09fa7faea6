#pragma once
// Chooses which of a player's lines is reported.
#include "requests/chat/ChatRoom.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/screens/SingletonFEScreen.h"

namespace ZT {
class Variables;
}

class ChooseMessageScreen : public ZT::SingletonFEScreen<ChooseMessageScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_CHOOSE";
    static void InitScreen(ChatRoom::Messages messages, std::shared_ptr<ChatRoom::Message> selected);

    void OnMessageClicked(engine::Ref<ZT::Variables> item);
    void OnOkClicked();

private:
    void OnTransitionInStarted();
    engine::Ref<ZT::UIGridPopulator> m_populator;
    ChatRoom::Messages m_messages;
    std::shared_ptr<ChatRoom::Message> m_selected;
    engine::Value m_messageDatas; // as the rows show them
    static const bool g_described;
};
