#include "screens/shop/MailboxList.h"
#include "engine/core/Describe.h"
#include "requests/AccountRequests.h"
#include "screens/shop/MailboxScreen.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

namespace ZT {

void MailboxList::OnTransitionInStarted()
{
    Mailbox::Mails mail;
    for (const std::string& prefix : m_tagPrefix) PlayerData::GetMailbox()->AddMailWithTagPrefix(mail, prefix, m_ignoreRead);
    std::ranges::stable_sort(mail, std::greater(), [](const auto& one) { return one->GetCreatedTime(); });
    Variables& dictionary = *Get<Variables>();
    dictionary.SetVariable("state", mail.empty() ? "NO_MAIL" : "HAS_MAIL", false);
    dictionary.SetVariable("num", int(mail.size()), false);
    dictionary.SetVariable("mail", engine::Value::NewList(mail), false);
    dictionary.UpdateVariables();
}

void MailboxListItem::OnInitItem(const engine::Value& mail)
{
    m_mail = mail.AsRecord<Mailbox::Mail>();
    Get<Variables>()->SetVariables(m_mail->GetScreenData().m_variables);
}

void MailboxListItem::OnViewMailClicked()
{
    MailboxScreen::InitScreen({m_mail}, false);
    SendFlowEvent("ON_SHOW_MAIL");
}

void MailboxListItem::SetRead()
{
    if (!m_mail->IsRead()) std::make_shared<UpdateMailLogic>(Mailbox::Mails{m_mail}, false)->Submit();
}

void MailboxListItem::OnDeleteClicked() { std::make_shared<UpdateMailLogic>(Mailbox::Mails{m_mail}, true)->Submit(); }

const bool MailboxList::g_described = engine::Describe<MailboxList>("ZT.MailboxList")
                                          .Set<&MailboxList::m_tagPrefix>("tags")
                                          .Set<&MailboxList::m_ignoreRead>("unread_only")
                                          .On<&MailboxList::OnTransitionInStarted>("OnTransitionInStarted")
                                          .Requires<Variables>();

const bool MailboxListItem::g_described = engine::Describe<MailboxListItem>("ZT.MailboxListItem")
                                              .On<&MailboxListItem::OnViewMailClicked>("OnViewMailClicked")
                                              .On<&MailboxListItem::SetRead>("SetRead")
                                              .On<&MailboxListItem::OnDeleteClicked>("OnDeleteClicked")
                                              .Requires<Variables>();
}
