#include "screens/account/ChooseMessageScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/WorldLocal.h"
#include "screens/account/PlayerReportScreen.h"
#include "screens/clan/chat/ClanChatMessageItem.h"
#include "ui/dd/UIDataDictionary.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"

using engine::Value;

struct MessageChoice {
    ChatRoom::Messages m_messages;
    std::shared_ptr<ChatRoom::Message> m_selected;
};
static const engine::WorldLocal<MessageChoice> g_choice;

void ChooseMessageScreen::InitScreen(ChatRoom::Messages messages, std::shared_ptr<ChatRoom::Message> selected)
{
    *g_choice = {std::move(messages), std::move(selected)};
}

void ChooseMessageScreen::OnTransitionInStarted()
{
    m_messageDatas = Value::NewList();
    for (const auto& message : g_choice->m_messages)
        m_messageDatas.Add(Value::NewObject({{"message", message->GetText()},
                                             {"id", message->GetIntData("id", -1)},
                                             {"selected", message == g_choice->m_selected},
                                             {"time_label", ClanChatMessageItem::DescribeAge(*message)}}));
    m_populator->Populate(m_messageDatas);
    m_populator->GetTransform().SetLocalPosition({});
}

void ChooseMessageScreen::OnMessageClicked(engine::Ref<ZT::UIDataDictionary> item)
{
    const int id = item->GetInt("id", -1);
    const auto idOf = [](const auto& message) { return message->GetIntData("id", -1); };
    if (id < 0 || (g_choice->m_selected && idOf(g_choice->m_selected) == id)) return;
    const auto chosen = std::ranges::find(g_choice->m_messages, id, idOf);
    if (chosen == g_choice->m_messages.end()) return;
    g_choice->m_selected = *chosen;
    for (const Value& data : m_messageDatas.Items()) data.Set("selected", data["id"].ToInt32() == id);
    m_populator->Populate(m_messageDatas);
}

void ChooseMessageScreen::OnOkClicked()
{
    PlayerReportScreen::InitScreen(g_choice->m_selected);
    ZT::SendFlowEvent("ON_BACK", ZT::FlowStackOf(Owner()));
}

const bool ChooseMessageScreen::g_described = engine::Describe<ChooseMessageScreen>("ChooseMessageScreen")
                                                  .Set<&ChooseMessageScreen::m_populator>("messages")
                                                  .On<&ChooseMessageScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                  .On<&ChooseMessageScreen::OnMessageClicked>("OnMessageClicked")
                                                  .On<&ChooseMessageScreen::OnOkClicked>("OnOkClicked");
