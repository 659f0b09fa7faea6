#include "screens/goals/InboxScreen.h"
#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "player/PlayerData.h"
#include "requests/AccountRequests.h"
#include "screens/base/resources/NameGoods.h"
#include "screens/base/resources/OwnedCounter.h"
#include "screens/goals/InboxItem.h"
#include "server/http/HttpUtils.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

using engine::Ref, engine::Value;

void InboxScreen::Awake() { m_dd = Get<ZT::Variables>(); }

void InboxScreen::OnTransitionInStarted()
{
    PlayerData::Instance()->GetInboxMail(m_mail);
    ShowList();
    OnCloseMessage();
}

void InboxScreen::OnTransitionOutStarted()
{
    if (!m_readMail.empty()) std::make_shared<UpdateMailLogic>(std::exchange(m_readMail, {}), false)->Submit();
}

void InboxScreen::ShowList()
{
    m_dd->SetVariable("mail", Value::NewList(m_mail));
    m_dd->SetVariable("has_messages", !m_mail.empty());
    CountNew();
}

void InboxScreen::CountNew()
{
    m_dd->SetVariable("num_new", int(std::ranges::count_if(m_mail, [](const auto& mail) { return !mail->IsRead(); })));
}

// A gift stays new until it is claimed.
void InboxScreen::OnMessageClicked(Ref<InboxItem> row)
{
    const auto mail = row->Mail;
    if (!mail) return;
    m_fullMessage->Owner().SetActive(true);
    m_fullMessage->OnInitItem(Value(mail));
    if (mail->IsRead() || mail->HasRewards()) return;
    m_readMail.push_back(mail);
    PlayerData::GetMailbox()->SetMailRead(*mail);
    row->OnInitItem(Value(mail));
    CountNew();
}

void InboxScreen::OnClaimRewards()
{
    if (m_fullMessage->Mail) AcceptLoss(FindLost(Mailbox::Mails{m_fullMessage->Mail}), {this, &InboxScreen::Claim});
}

void InboxScreen::Claim()
{
    const auto mail = m_fullMessage->Mail;
    if (mail && mail->HasRewards() && !mail->IsRead()) {
        std::make_shared<UpdateMailLogic>(Mailbox::Mails{mail}, false)->Submit();
        ShowClaimed(mail->GetScreenData().m_variables["rewards"]);
    }
    ShowList();
    OnCloseMessage();
}

void InboxScreen::ShowClaimed(const Value& rewards)
{
    const auto counter = GetBelow<OwnedCounter>();
    for (const auto [name, amount] : rewards.Entries())
        if (const auto resource = engine::ParseEnum<eResourceType>(name); resource && counter)
            return counter->Collect(m_fullMessage->GetTransform(), *resource, amount.ToInt32());
}

void InboxScreen::OnDeleteMessage()
{
    const auto mail = m_fullMessage->Mail;
    if (std::erase(m_mail, mail)) {
        std::erase(m_readMail, mail);
        std::make_shared<UpdateMailLogic>(Mailbox::Mails{mail}, true)->Submit();
    }
    ShowList();
    OnCloseMessage();
}

void InboxScreen::OnCloseMessage() { m_fullMessage->Owner().SetActive(false); }

void InboxScreen::OnSendSurvey()
{
    if (!std::ranges::count(m_mail, m_fullMessage->Mail)) return; // it was sent already
    m_fullMessage->SendSurveyResults();
    OnDeleteMessage();
    engine::Notice::Show(ZT::Localization::Get("TEXT_Inbox_Thanks"));
}

void InboxScreen::OnOpenURL()
{
    const auto mail = m_fullMessage->Mail;
    const Value address = mail ? mail->GetScreenData().m_variables["url"] : Value();
    if (address.IsText()) HttpUtils::OpenWebPage(address.ToText());
}

void InboxScreen::OnBackButton()
{
    if (m_fullMessage->Owner().IsActive()) return OnCloseMessage();
    ZT::SendFlowEvent("ON_BACK");
}

const bool InboxScreen::g_described = engine::Describe<InboxScreen>("InboxScreen")
                                          .Set<&InboxScreen::m_fullMessage>("message")
                                          .On<&InboxScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                          .On<&InboxScreen::OnTransitionOutStarted>("OnTransitionOutStarted")
                                          .On<&InboxScreen::OnMessageClicked>("OnMessageClicked")
                                          .On<&InboxScreen::OnClaimRewards>("OnClaimRewards")
                                          .On<&InboxScreen::OnDeleteMessage>("OnDeleteMessage")
                                          .On<&InboxScreen::OnCloseMessage>("OnCloseMessage")
                                          .On<&InboxScreen::OnSendSurvey>("OnSendSurvey")
                                          .On<&InboxScreen::OnOpenURL>("OnOpenURL")
                                          .On<&InboxScreen::OnBackButton>("OnBackButton")
                                          .Requires<ZT::Variables>();
