#pragma once
// Reports a line of the chat to those who watch over it. The line stands before the screen is shown:
//
//     PlayerReportScreen::Open(message);
#include "engine/core/Enum.h"
#include "requests/chat/ChatRoom.h"
#include "ui/screens/SingletonFEScreen.h"

class ClanChatMessageItem;
namespace ZT {
class Variables;
}

class PlayerReportScreen : public ZT::SingletonFEScreen<PlayerReportScreen> {
public:
    static constexpr const char* OPENED_BY = "ON_REPORT";
    using MessagePtr = std::shared_ptr<ChatRoom::Message>;
    enum class eViolationType { spam, harassment, inappropriate, serious, none };
    static void InitScreen(MessagePtr message) { Instance()->m_message = std::move(message); }

    void OnSpamClicked() { Toggle(eViolationType::spam); }
    void OnHarassmentClicked() { Toggle(eViolationType::harassment); }
    void OnInappropriateClicked() { Toggle(eViolationType::inappropriate); }
    void OnSeriousClicked() { Toggle(eViolationType::serious); }
    void OnChooseMessageClicked(); // another one of the same player
    void OnReportClicked();

private:
    void OnTransitionInStarted();
    void Toggle(eViolationType type);
    void SetViolation(eViolationType type);
    engine::Ref<ClanChatMessageItem> m_messageItem;
    MessagePtr m_message;
    eViolationType m_violationType = eViolationType::none;
    static const bool g_described;
};
ENUM_NAMES(PlayerReportScreen::eViolationType, spam, harassment, inappropriate, serious, none)
