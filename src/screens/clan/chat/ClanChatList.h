#pragma once
// The chat's list. However long a conversation is, only a part of it stands there: its end, or what lies around the lines that the player has
// gone back to. Those stay where they are when others come or go; while he reads the newest ones, the list follows.
#include "engine/core/Component.h"
#include "requests/chat/ChatRoom.h"

namespace engine {
class RectTransform;
class ScrollView;
}
namespace ZT {
class UIMultiGridTypePopulator;
}

class ClanChatList : public engine::Component {
public:
    using Messages = ChatRoom::Messages;
    void Show(const Messages& messages, bool fromNewest = false); // those of a kind that has rows here
    void GoToNewest();
    void SetDragged(bool isDragged) { m_isDragged = isDragged; } // then it moves for nobody else

    void Awake() override;
    void LateUpdate() override;

private:
    void ShowPart(size_t first, size_t end);
    void NoteAnchor();
    void OnGridPopulated();
    bool IsAtNewest() const;
    float TopOf(size_t line) const; // above the lower edge of what is seen
    float Y() const;                // of the whole list's top, likewise
    float ViewHeight() const;
    void MoveTo(float y);

    engine::Ref<ZT::UIMultiGridTypePopulator> m_grid;
    engine::Ref<engine::RectTransform> m_rect;
    engine::Ref<engine::ScrollView> m_scroll;
    Messages m_messages;
    size_t m_first = 0, m_end = 0; // the part that stands there
    bool m_follows = true, m_isDragged = false;
    bool m_hasNewLine = false; // which comes in before the player's eyes
    size_t m_anchor = 0;       // the highest line that is wholly seen, which stays where it is unless the list follows
    float m_anchorTop = 0;
    static const bool g_described;
};
