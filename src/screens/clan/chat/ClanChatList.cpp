#include "screens/clan/chat/ClanChatList.h"
#include "engine/core/Describe.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/ui/widgets/ScrollView.h"
#include "ui/lists/UIMultiGridTypePopulator.h"

using engine::RectTransform, engine::Value;

static constexpr size_t MOST_LINES = 80, LINES_AT_END = 40, STEP = 20; // a screen shows some fifteen

static std::string GetMessageType(const Value& message) { return message.AsRecord<ChatRoom::Message>()->m_type; }

static bool IsSame(const ChatRoom::Message& a, const ChatRoom::Message& b) // the server sends back what the player says
{
    return a.m_playerId == b.m_playerId && a.m_ts == b.m_ts && a.m_nonce == b.m_nonce;
}

void ClanChatList::Awake()
{
    m_grid = Get<ZT::UIMultiGridTypePopulator>();
    m_rect = &RectTransform::Of(*this);
    m_scroll = GetAbove<engine::ScrollView>();
}

void ClanChatList::Show(const Messages& messages, bool fromNewest)
{
    m_follows = fromNewest || m_messages.empty() || (!m_isDragged && IsAtNewest());
    if (!m_follows) NoteAnchor();
    const ChatRoom::MessagePtr newest = m_messages.empty() ? nullptr : m_messages.back();
    const size_t above = m_anchor - std::min(m_anchor, m_first);
    const ChatRoom::MessagePtr anchor = m_follows ? nullptr : m_messages[m_anchor];
    m_messages.clear();
    std::ranges::copy_if(messages, std::back_inserter(m_messages), [this](const auto& message) { return m_grid->Find(message->m_type); });

    const size_t count = m_messages.size();
    m_hasNewLine = m_follows && !fromNewest && newest && count > 0 && !IsSame(*newest, *m_messages.back());
    if (m_follows) {
        const bool isTooLong = fromNewest || m_first >= count || count - m_first > MOST_LINES;
        return ShowPart(isTooLong ? count - std::min(count, LINES_AT_END) : m_first, count);
    }
    const auto found = std::ranges::find(m_messages, anchor);
    if (found != m_messages.end()) m_anchor = size_t(found - m_messages.begin());
    m_anchor = std::min(m_anchor, count - std::min<size_t>(count, 1));
    const size_t first = m_anchor - std::min(m_anchor, above);
    ShowPart(first, std::min(count, first + MOST_LINES));
}

void ClanChatList::GoToNewest()
{
    if (IsAtNewest()) return;
    m_follows = true;
    ShowPart(m_messages.size() - std::min(m_messages.size(), LINES_AT_END), m_messages.size());
}

void ClanChatList::ShowPart(size_t first, size_t end)
{
    m_first = first;
    m_end = end;
    m_grid->Populate(Value::NewList(std::span(m_messages).subspan(first, end - first)), &GetMessageType);
}

// Places

float ClanChatList::ViewHeight() const { return m_scroll->Viewport().Size().y; }
float ClanChatList::Y() const { return m_rect->LocalPosition().y; }

void ClanChatList::MoveTo(float y)
{
    engine::Vector3 position = m_rect->LocalPosition();
    position.y = y;
    m_rect->SetLocalPosition(position);
}

float ClanChatList::TopOf(size_t line) const
{
    const RectTransform& row = RectTransform::Of(m_grid->GetItem(int(line - m_first)));
    return Y() + row.LocalPosition().y + row.LocalRect().YMax();
}

bool ClanChatList::IsAtNewest() const
{
    constexpr float NEARLY = 20;
    return m_end == m_messages.size() && Y() > m_rect->Size().y - NEARLY;
}

void ClanChatList::NoteAnchor()
{
    const float view = ViewHeight();
    m_anchor = m_first;
    while (m_anchor + 1 < m_end && TopOf(m_anchor) > view) ++m_anchor;
    m_anchorTop = TopOf(m_anchor);
}

void ClanChatList::OnGridPopulated()
{
    if (!m_follows) {
        if (m_anchor >= m_first && m_anchor < m_end) MoveTo(Y() + m_anchorTop - TopOf(m_anchor));
        return;
    }
    MoveTo(std::max(m_rect->Size().y, ViewHeight())); // a short list begins at the top
    m_scroll->StopMovement();
    if (std::exchange(m_hasNewLine, false)) m_grid->GetItem(m_grid->DataCount() - 1).Get<engine::ClipPlayer>()->Play("row");
}

// Brings more lines before the player comes to the end of those that stand there.
void ClanChatList::LateUpdate()
{
    if (m_isDragged || m_first >= m_end) return;
    const float view = ViewHeight(), above = Y() - view, below = m_rect->Size().y - Y();
    size_t first = m_first;
    if (m_first > 0 && above < view)
        first -= std::min(first, STEP);
    else if (m_end < m_messages.size() && below < view)
        first += STEP;
    else
        return;
    if (above < 0 || below < 0) m_scroll->StopMovement(); // it was on its way back from an end that is none
    m_follows = false;
    NoteAnchor();
    ShowPart(first, std::min(m_messages.size(), first + MOST_LINES));
}

const bool ClanChatList::g_described = engine::Describe<ClanChatList>("ClanChatList")
                                           .On<&ClanChatList::OnGridPopulated>("OnGridPopulated")
                                           .Requires<ZT::UIMultiGridTypePopulator>();
