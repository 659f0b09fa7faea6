#include "screens/clan/chat/ClanChatMessageItem.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "player/WhoPlays.h"
#include "screens/clan/chat/ChatPlayerOptionsWidget.h"
#include "screens/clan/chat/ChatSender.h"
#include "screens/clan/chat/ClanChatScreen.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"

using engine::Value;

const engine::WorldLocal<int> ClanChatMessageItem::g_lastSeenTS;

std::string ClanChatMessageItem::DescribeAge(const ChatRoom::Message& message)
{
    const double minutes = std::floor((ServerTime::GetCurrentTimeInSeconds() - message.m_ts) / 60);
    if (minutes <= 0) return ZT::Localization::Get("TEXT_now");
    return ZT::Localization::Format("TEXT_X_ago", ZT::TimeString::FormatSecondsAsTime(minutes * 60));
}

// A list is a text of the game with its values when it begins with one, else lines.
static Value WordsOf(const ChatRoom::Message& message)
{
    const Value& words = message.Data["message"];
    const bool isOurs = words.Size() > 1 && words.IsList() && ZT::Localization::Find(words[size_t(0)].AsText());
    return isOurs ? words : Value(message.GetText());
}

void ClanChatMessageItem::OnInitItem(const Value& data)
{
    m_message = data.AsRecord<ChatRoom::Message>();
    if (!m_message) return;
    const ChatSender sender = ChatSender::Of(*m_message);
    ZT::Variables& dd = *Get<ZT::Variables>();
    for (const auto [key, value] : m_message->Data.Entries()) dd.SetVariable(key, value);
    dd.SetVariable("message", WordsOf(*m_message));
    dd.SetVariable("name", sender.m_name);
    dd.SetVariable("avatar", sender.m_avatar);
    dd.SetVariable("level", sender.m_level);
    dd.SetVariable("is_own", m_message->m_playerId == PlayerData::GetPlayerId());
    dd.SetVariable("is_new", m_message->m_ts > *g_lastSeenTS);
    FollowAge();
}

void ClanChatMessageItem::OnEnable()
{
    if (m_message) FollowAge();
}

void ClanChatMessageItem::FollowAge()
{
    Stop(m_ageTask);
    if (IsRunning()) StartTask(m_ageTask, RenewAge());
}

engine::Task ClanChatMessageItem::RenewAge()
{
    constexpr float INTERVAL = 60; // seconds
    while (true) {
        Get<ZT::Variables>()->SetVariable("time_label", DescribeAge(*m_message));
        co_await engine::Seconds(INTERVAL);
    }
}

void ClanChatMessageItem::OnShowOptions()
{
    const auto screen = GetAbove<ClanChatScreen>();
    const auto options = screen ? screen->GetBelow<ChatPlayerOptionsWidget>(true) : engine::Ref<ChatPlayerOptionsWidget>();
    if (!options || !m_message || m_message->m_playerId == PlayerData::GetPlayerId()) return;
    if (options->Owner().IsActiveSelf())
        options->Hide();
    else
        options->Show(m_message, engine::RectTransform::Of(*this));
}

const bool ClanChatMessageItem::g_described = engine::Describe<ClanChatMessageItem>("ClanChatMessageItem")
                                                  .On<&ClanChatMessageItem::OnShowOptions>("OnShowOptions")
                                                  .Requires<ZT::Variables>();
