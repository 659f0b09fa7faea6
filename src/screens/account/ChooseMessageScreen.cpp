#include "screens/account/ChooseMessageScreen.h"
#include "engine/core/Describe.h"
#include "screens/account/PlayerReportScreen.h"
#include "screens/clan/chat/ClanChatMessageItem.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"

using engine::Value;

void ChooseMessageScreen::InitScreen(ChatRoom::Messages messages, std::shared_ptr<ChatRoom::Message> selected)
{
    ChooseMessageScreen& screen = *Instance();
    screen.m_messages = std::move(messages);
    screen.m_selected = std::move(selected);
}

void ChooseMessageScreen::OnTransitionInStarted()
{
    m_messageDatas = Value::NewList();
    for (const auto& message : m_messages)
        m_messageDatas.Add(Value::NewObject({{"message", message->GetText()},
                                             {"id", message->GetIntData("id", -1)},
                                             {"selected", message == m_selected},
                                             {"time_label", ClanChatMessageItem::DescribeAge(*message)}}));
    m_populator->Populate(m_messageDatas);
    m_populator->GetTransform().SetLocalPosition({});
}

void ChooseMessageScreen::OnMessageClicked(engine::Ref<ZT::Variables> item)
{
    const int id = item->GetInt("id", -1);
    const auto idOf = [](const auto& message) { return message->GetIntData("id", -1); };
    if (id < 0 || (m_selected && idOf(m_selected) == id)) return;
    const auto chosen = std::ranges::find(m_messages, id, idOf);
    if (chosen == m_messages.end()) return;
    m_selected = *chosen;
    for (const Value& data : m_messageDatas.Items()) data.Set("selected", data["id"].ToInt32() == id);
    m_populator->Populate(m_messageDatas);
}

void ChooseMessageScreen::OnOkClicked()
{
    PlayerReportScreen::InitScreen(m_selected);
    ZT::SendFlowEvent("ON_BACK", ZT::FlowStackOf(Owner()));
}

const bool ChooseMessageScreen::g_described = engine::Describe<ChooseMessageScreen>("ChooseMessageScreen")
                                                  .Set<&ChooseMessageScreen::m_populator>("messages")
                                                  .On<&ChooseMessageScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                  .On<&ChooseMessageScreen::OnMessageClicked>("OnMessageClicked")
                                                  .On<&ChooseMessageScreen::OnOkClicked>("OnOkClicked");
