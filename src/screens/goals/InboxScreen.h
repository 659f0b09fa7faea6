#pragma once
// The player's post: what the server has laid into the inbox, as a list, and one mail of it in full.
#include "engine/core/Component.h"
#include "player/Mailbox.h"

class InboxItem;
namespace ZT {
class Variables;
}

class InboxScreen : public engine::Component {
public:
    void OnMessageClicked(engine::Ref<InboxItem> row);
    void OnClaimRewards(); // closes it too
    void OnDeleteMessage();
    void OnCloseMessage();
    void OnSendSurvey();
    void OnOpenURL();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void OnTransitionOutStarted();
    void OnBackButton();
    void ShowList();
    void CountNew();
    void Claim();
    void ShowClaimed(const engine::Value& rewards);
    engine::Ref<InboxItem> m_fullMessage;
    engine::Ref<ZT::Variables> m_dd;
    Mailbox::Mails m_mail;
    Mailbox::Mails m_readMail; // what the server doesn't know yet
    static const bool g_described;
};
