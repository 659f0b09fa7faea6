#include "screens/shop/MailboxScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "engine/ui/pointer/Handlers.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "requests/AccountRequests.h"
#include "screens/base/resources/NameGoods.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/GenericScreenTemplate.h"
#include <deque>
#include <set>

namespace ZT {

using engine::Describe, engine::Ref;

// Stands before the screen does.
struct MailQueue {
    std::deque<std::shared_ptr<Mailbox::Mail>> m_mail;
    bool m_deleteAfterRead = true;
    std::set<std::string> m_postponed; // by their UID: for want of room
};
static const engine::WorldLocal<MailQueue> g_queue;

void MailboxScreen::InitScreen(Mailbox::Mails mail, bool deleteAfterRead)
{
    g_queue->m_mail.assign(mail.begin(), mail.end());
    g_queue->m_deleteAfterRead = deleteAfterRead;
}

// Until there is room for it, it is only shown to those who ask.
bool MailboxScreen::IsPostponed(const std::shared_ptr<Mailbox::Mail>& mail)
{
    return g_queue->m_postponed.contains(mail->UID()) && FindLost(Mailbox::Mails{mail}).Size() > 0;
}

void MailboxScreen::OnTransitionInStarted()
{
    m_accepted = engine::Value::NewObject();
    m_read.clear();
    m_isFinished = false;
    for (const auto& mail : g_queue->m_mail) mail->GetScreenData().PreLoadImages();
}

void MailboxScreen::OnUpdateCurrent()
{
    if (m_isFinished || FEScreenManager::Instance()->IsTransitioning()) return;
    g_queue->m_mail.empty() ? Finish() : ShowNextMail();
}

void MailboxScreen::ShowNextMail()
{
    using eMissing = GenericScreenData::eMissingTextureBehaviour;
    const std::shared_ptr<Mailbox::Mail> mail = g_queue->m_mail.front();
    const eMissing missing = mail->GetScreenData().m_missingTextureBehaviour;
    const bool isReady = missing == eMissing::IGNORE || mail->GetScreenData().HasRequiredImages();
    if (!isReady && missing == eMissing::WAIT) return ShowLoadingState(true);
    g_queue->m_mail.pop_front();
    if (!isReady) return;
    ShowLoadingState(false);
    if (ShowMail(*mail)) m_read.push_back(mail);
}

bool MailboxScreen::ShowMail(const Mailbox::Mail& mail)
{
    FEScreenManager& screens = *FEScreenManager::Instance();
    m_currentScreenName = mail.GetScreenData().m_screenName;
    const Ref<FEScreen> screen = screens.FindScreen(m_currentScreenName);
    const auto screenTemplate = screen ? screen->Get<GenericScreenTemplate>() : Ref<GenericScreenTemplate>();
    if (!screenTemplate) {
        Debug::LogError("Couldn't find mail screen " + m_currentScreenName, this);
        return false;
    }
    if (!screenTemplate->Init(mail.GetScreenData())) return false;
    screens.PushScreen(m_currentScreenName);
    return true;
}

void MailboxScreen::Finish()
{
    m_isFinished = true;
    if (!m_read.empty()) std::make_shared<UpdateMailLogic>(std::exchange(m_read, {}), g_queue->m_deleteAfterRead)->Submit();
    FEScreenManager::Instance()->RemoveScreen(Name());
    SendFlowEvent("ON_DONE");
}

void MailboxScreen::CollectCurrentMail()
{
    if (m_currentScreenName.empty()) return;
    const engine::Value lost = FindLost(m_read);
    const engine::Value added = engine::Value::NewObject(); // the mail before it has been asked about
    for (const auto [type, amount] : lost.Entries())
        if (const int more = amount.ToInt32() - m_accepted[type].ToInt32(); more > 0) added.Set(std::string(type), more);
    AcceptLoss(added,
               {this,
                [this, lost] {
                    m_accepted = lost;
                    RemoveCurrentMailScreen();
                }},
               {this, &MailboxScreen::Postpone});
}

void MailboxScreen::Postpone()
{
    g_queue->m_postponed.insert(m_read.back()->UID());
    m_read.pop_back();
    engine::Notice::Show(Localization::Get("TEXT_PrizeWaitsForRoom"));
    RemoveCurrentMailScreen();
}

void MailboxScreen::RemoveCurrentMailScreen()
{
    if (!m_currentScreenName.empty()) FEScreenManager::Instance()->RemoveScreen(std::exchange(m_currentScreenName, {}));
}

void MailboxScreen::ShowLoadingState(bool isLoading)
{
    if (m_loadingState) m_loadingState->SetActive(isLoading);
}

const bool MailboxScreen::g_described = Describe<MailboxScreen>("ZT.MailboxScreen")
                                            .Set<&MailboxScreen::m_loadingState>("loading")
                                            .On<&MailboxScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                            .On<&MailboxScreen::OnUpdateCurrent>("OnUpdateCurrent");

// On the screen that a mail opens: a click closes it.
class RemoveCurrentMailOnClick : public engine::Component, public engine::IPointerClickHandler {
    void OnEnable() override
    {
        if (FEScreenManager::Instance()) m_mailScreen = FEScreenManager::Instance()->GetComponentOnActiveScreen<MailboxScreen>();
    }
    void OnDisable() override { m_mailScreen = {}; }
    void OnPointerClick(engine::PointerEventData&) override { OnClick(); }
    void OnClick()
    {
        if (!m_mailScreen) OnEnable();
        if (m_mailScreen) m_mailScreen->CollectCurrentMail();
    }
    Ref<MailboxScreen> m_mailScreen;
    static const bool g_described;
};
const bool RemoveCurrentMailOnClick::g_described =
    Describe<RemoveCurrentMailOnClick>("ZT.RemoveCurrentMailOnClick").On<&RemoveCurrentMailOnClick::OnClick>("OnClick");

}

namespace ZTMailbox {

// Shows the mail that lies at some places, if there is any; else the graph gets "ON_DONE".
class CheckMailbox : public engine::GraphAction {
    void OnEnter() override
    {
        Finish();
        Mailbox::Mails mail;
        for (const std::string& location : m_location) PlayerData::GetMailbox()->GetMail(location, m_ignoreRead, mail);
        std::erase_if(mail, &ZT::MailboxScreen::IsPostponed);
        if (mail.empty()) return GetGraph().SendEvent("ON_DONE");
        ZT::MailboxScreen::InitScreen(std::move(mail), m_deleteAfterRead);
        ZT::FEScreenManager::Instance()->PushScreen("MailboxScreen");
    }
    std::vector<std::string> m_location;
    bool m_deleteAfterRead = true, m_ignoreRead = true;
    static const bool g_described;
};
const bool CheckMailbox::g_described = engine::Describe<CheckMailbox>("ZTMailbox.CheckMailbox")
                                           .Set<&CheckMailbox::m_location>("at")
                                           .Set<&CheckMailbox::m_deleteAfterRead>("deletes")
                                           .Set<&CheckMailbox::m_ignoreRead>("unread_only");

}
