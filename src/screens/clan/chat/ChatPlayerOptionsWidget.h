#pragma once
// What can be done about somebody who speaks in the chat: look at his card, or report what he has said.
#include "engine/core/Component.h"
#include "requests/chat/ChatRoom.h"

namespace engine {
class RectTransform;
}

class ChatPlayerOptionsWidget : public engine::Component {
public:
    using MessagePtr = ChatRoom::MessagePtr;
    void Show(MessagePtr message, const engine::RectTransform& source); // beside what was tapped
    void Hide();
    void OnViewProfile();
    void OnReport();

private:
    void PlaceAt(const engine::RectTransform& source);
    MessagePtr m_message;
    static const bool g_described;
};
