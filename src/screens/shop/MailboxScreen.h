#pragma once
// Shows mail that brings screens of its own, one after the other: the prizes of a mission, for instance. Whoever has such mail fills the
// queue first:
//
//     ZT::MailboxScreen::InitScreen(PlayerData::GetMailbox()->GetMail(missionId, true), true);
//     ZT::FEScreenManager::Instance()->PushScreen("MailboxScreen");
//
// At the end the server hears once which mail has been seen, and the flow gets "ON_DONE".
#include "engine/core/Component.h"
#include "player/Mailbox.h"
#include <string>

namespace ZT {

class FEScreen;

class MailboxScreen : public engine::Component {
public:
    static void InitScreen(Mailbox::Mails mail, bool deleteAfterRead); // else it is only marked as read
    static bool IsPostponed(const std::shared_ptr<Mailbox::Mail>& mail);
    void CollectCurrentMail(); // the next one follows; what the stores have no room for may be left for later

private:
    void OnTransitionInStarted();
    void OnUpdateCurrent();
    void ShowNextMail();
    bool ShowMail(const Mailbox::Mail& mail);
    void RemoveCurrentMailScreen();
    void Postpone();
    void Finish();
    void ShowLoadingState(bool isLoading);
    engine::Ref<engine::SceneObject> m_loadingState; // shown while pictures are still to come; may be missing
    Mailbox::Mails m_read;                           // the last one is on show
    engine::Value m_accepted;                        // what is lost of it
    std::string m_currentScreenName;
    bool m_isFinished = false;
    static const bool g_described;
};

}
