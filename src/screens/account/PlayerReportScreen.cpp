#include "screens/account/PlayerReportScreen.h"
#include "engine/core/Describe.h"
#include "requests/AccountRequests.h"
#include "requests/chat/ChatController.h"
#include "screens/account/ChooseMessageScreen.h"
#include "screens/clan/chat/ClanChatMessageItem.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"

void PlayerReportScreen::OnTransitionInStarted()
{
    SetViolation(eViolationType::none);
    m_messageItem->OnInitItem(engine::Value(m_message));
}

void PlayerReportScreen::Toggle(eViolationType type) { SetViolation(type == m_violationType ? eViolationType::none : type); }

void PlayerReportScreen::SetViolation(eViolationType type)
{
    m_violationType = type;
    m_dd->SetVariable("violation_type", engine::EnumText(type));
}

static ChatRoom::Messages LinesBySameSender(const PlayerReportScreen::MessagePtr& message)
{
    const auto chat = ChatController::Instance();
    const auto room = chat ? chat->GetChatRoom(message->GetStringData("room_id")) : engine::Ref<ChatRoom>();
    if (!room) return {message};
    ChatRoom::Messages lines = room->GetMessages();
    std::erase_if(lines, [&](const auto& line) { return line->m_playerId != message->m_playerId || line->m_type != "msg"; });
    return lines;
}

void PlayerReportScreen::OnChooseMessageClicked()
{
    if (!m_message) return;
    ChooseMessageScreen::OpenOn(ZT::FlowStackOf(Owner()), LinesBySameSender(m_message), m_message);
}

void PlayerReportScreen::OnReportClicked()
{
    if (m_message) std::make_shared<ReportPlayerLogic>(*m_message, engine::EnumText(m_violationType))->Submit();
    ZT::SendFlowEvent("ON_BACK", ZT::FlowStackOf(Owner()));
}

const bool PlayerReportScreen::g_described = engine::Describe<PlayerReportScreen>("PlayerReportScreen")
                                                 .Set<&PlayerReportScreen::m_messageItem>("message")
                                                 .On<&PlayerReportScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                 .On<&PlayerReportScreen::OnSpamClicked>("OnSpamClicked")
                                                 .On<&PlayerReportScreen::OnHarassmentClicked>("OnHarassmentClicked")
                                                 .On<&PlayerReportScreen::OnInappropriateClicked>("OnInappropriateClicked")
                                                 .On<&PlayerReportScreen::OnSeriousClicked>("OnSeriousClicked")
                                                 .On<&PlayerReportScreen::OnChooseMessageClicked>("OnChooseMessageClicked")
                                                 .On<&PlayerReportScreen::OnReportClicked>("OnReportClicked")
                                                 .Requires<ZT::Variables>();
