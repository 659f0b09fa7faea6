#include "screens/clan/chat/ClanChatMessageItem.h"
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "server/ServerTime.h"
#include "ui/dd/UIDataDictionary.h"

std::string ClanChatMessageItem::DescribeAge(const ChatRoom::Message& message)
{
    const double minutes = std::floor((ServerTime::GetCurrentTimeInSeconds() - message.m_ts) / 60);
    if (minutes <= 0) return ZT::Localization::Get("TEXT_now");
    return ZT::Localization::Format("TEXT_X_ago", ZT::TimeString::FormatSecondsAsTime(minutes * 60));
}

void ClanChatMessageItem::OnInitItem(const engine::Value& data)
{
    const auto message = data.AsRecord<const ChatRoom::Message>();
    if (!message) return;
    ZT::UIDataDictionary& dd = *Get<ZT::UIDataDictionary>();
    dd.SetVariable("time_label", DescribeAge(*message));
    dd.SetVariable("message", message->GetText());
    for (const char* variable : {"name", "avatar", "level"}) dd.SetVariable(variable, message->Data[variable]);
}

const bool ClanChatMessageItem::g_described = engine::Describe<ClanChatMessageItem>("ClanChatMessageItem").Requires<ZT::UIDataDictionary>();
