/*
 * Shows a tile's cell as a picture and turns a finger on it into clicks for the board. A press
 * sends one click at its start and one at its end, which is either the release or the first
 * movement with a clear direction. Both carry the same message, so the press state and the drag
 * distance are set before sending, for the receiver to read from the view. Init has to name the
 * receiver first, as clicks without one are dropped.
 */
#include "battle/board/MatchItemView.h"
#include "battle/board/MatchItem.h"
#include "engine/core/Describe.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/Tween.h"
#include "engine/ui/graphics/Image.h"
#include "ui/dd/Variables.h"

using engine::Color;
using engine::PointerEventData;
using engine::Vector2;

void MatchItemView::Awake()
{
    m_item = Get<MatchItem>();
    m_clips = GetBelow<engine::ClipPlayer>(true);
    if (m_clips) m_clips->States(); // made now, not when the tile first moves
    m_dd = Get<ZT::Variables>();
}

void MatchItemView::Init(engine::SceneObject& target, Sprites sprites)
{
    m_target = &target;
    m_sprites = std::move(sprites);
}

void MatchItemView::UpdateSprite()
{
    const Cell& cell = m_item->m_cell;
    // The cast makes a negative index huge, so it fails the size check like one past the end, and
    // the old picture stays.
    if (const size_t index = size_t(cell.GetSpriteIndex()); m_icon && index < m_sprites.size()) m_icon->SetSprite(m_sprites[index]);
    Face().SetActive(true);
    if (!m_dd) return;
    m_dd->SetVariable("color", cell.TileColor());
    m_dd->SetVariable("special", cell.m_special);
    m_dd->SetVariable("buff", cell.m_tileBuff);
}

void MatchItemView::HideSprite()
{
    Face().SetActive(false); // with the mark on it
    if (!m_dd) return;
    m_dd->SetVariable("special", "");
    m_dd->SetVariable("buff", "");
}

void MatchItemView::SetChoice(bool isOn, engine::SceneObject* marker)
{
    engine::SceneObject& face = Face();
    if (marker) {
        marker->SetParent(&face, false);
        marker->GetTransform().SetLocalPosition({});
        m_choice = marker;
    }
    // A mark that has since been attached to another tile has another parent. Without this test, a
    // late HideChoice here would switch off the mark over there.
    if (m_choice && m_choice->Parent() == &face) m_choice->SetActive(isOn);
    m_choice = marker;
}

engine::Task MatchItemView::HideChoiceLater(float seconds)
{
    co_await engine::Seconds(double(seconds));
    SetChoice(false, nullptr);
}

void MatchItemView::DrawHint()
{
    constexpr int LOOPS = 6;
    constexpr float SECONDS = 0.2f;
    if (m_icon) engine::Tween::Colour(*m_icon, Color::White().WithAlpha(0.8f), SECONDS, &engine::OutQuad, LOOPS);
    engine::Tween::Scale(GetTransform(), {1.25f, 1.25f, 1.25f}, SECONDS, &engine::OutQuad, LOOPS);
    Play("Hint");
}

void MatchItemView::Play(std::string_view clip, float delay)
{
    if (!m_clips) return;
    m_clips->Stop();
    if (!m_clips->Play(clip)) return;
    // A delay of 0.5 puts the clip's time at -0.5, ahead of its first frame.
    if (delay > 0) m_clips->Find(clip)->SetTime(-delay);
}

void MatchItemView::SendClick()
{
    if (m_target) m_target->Send("OnClickAction", m_item);
}

void MatchItemView::OnPointerDown(PointerEventData&)
{
    m_isUp = false;
    m_delta = {};
    SendClick();
}

void MatchItemView::OnPointerUp(PointerEventData&)
{
    // The exchange also closes the press, so a second release without a new press sends nothing.
    if (std::exchange(m_isUp, true)) return; // a drag was its end already
    SendClick();
}

void MatchItemView::OnBeginDrag(PointerEventData& data)
{
    m_isDragging = true;
    m_dragInitialPos = data.m_pressPosition;
    FollowDrag(data.m_position);
}

void MatchItemView::OnDrag(PointerEventData& data)
{
    if (m_isDragging && data.m_isDragging) FollowDrag(data.m_position);
}

void MatchItemView::OnEndDrag(PointerEventData& data)
{
    // Last try for a drag that has shown no clear direction so far; after a sent one the flag is
    // already off.
    if (m_isDragging) FollowDrag(data.m_position);
    m_isDragging = false;
}

void MatchItemView::FollowDrag(Vector2 position)
{
    const Vector2 way = position - m_dragInitialPos;
    // A way of (30, -12) counts as sideways and goes on, while (20, -20) or no movement at all
    // waits for the next position.
    if (std::abs(way.x) == std::abs(way.y)) return; // which way isn't clear yet
    m_delta = way;
    m_isUp = true;
    m_isDragging = false;
    SendClick();
}

const bool MatchItemView::g_described =
    engine::Describe<MatchItemView>("MatchItemView").Set<&MatchItemView::m_icon>("icon").Set<&MatchItemView::m_face>("face");
