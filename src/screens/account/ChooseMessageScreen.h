#pragma once
// Chooses which of a player's lines is reported.
#include "requests/chat/ChatRoom.h"
#include "ui/lists/UIGridPopulator.h"

namespace ZT {
class UIDataDictionary;
}

class ChooseMessageScreen : public engine::Component {
public:
    static void InitScreen(ChatRoom::Messages messages, std::shared_ptr<ChatRoom::Message> selected); // before it is shown

    void OnMessageClicked(engine::Ref<ZT::UIDataDictionary> item);
    void OnOkClicked();

private:
    void OnTransitionInStarted();
    engine::Ref<ZT::UIGridPopulator> m_populator;
    engine::Value m_messageDatas; // as the rows show them
    static const bool g_described;
};
