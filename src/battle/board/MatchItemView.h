#pragma once
// How a tile looks and feels a finger: its picture, the mark of the chosen one, its clips, taps and drags.
#include "engine/core/SceneObject.h"
#include "engine/core/Vectors.h"
#include "engine/ui/pointer/Handlers.h"
#include <memory>
#include <string_view>
#include <vector>

namespace engine {
class ClipPlayer;
class Image;
class Sprite;
}
namespace ZT {
class Variables;
}
class MatchItem;

class MatchItemView : public engine::Component,
                      public engine::IPointerDownHandler,
                      public engine::IPointerUpHandler,
                      public engine::IBeginDragHandler,
                      public engine::IDragHandler,
                      public engine::IEndDragHandler {
public:
    using Sprites = std::vector<std::shared_ptr<engine::Sprite>>;

    void Init(engine::SceneObject& target, Sprites sprites); // the board, which gets "OnClickAction" with the tile

    bool IsUp() const { return m_isUp; }              // the last event was the end of a press
    engine::Vector2 Delta() const { return m_delta; } // of the last drag, zero after a press
    void UpdateSprite();                              // from the cell
    void HideSprite();
    // Attaches the mark, when one is given, and shows or hides it while it is here: it may have gone on to another tile.
    void SetChoice(bool isOn, engine::SceneObject* marker);
    void HideChoice(float seconds) { StartTask(HideChoiceLater(seconds)); } // after them
    void DrawHint();
    void Play(std::string_view clip, float delay = 0);

    void OnPointerDown(engine::PointerEventData& data) override;
    void OnPointerUp(engine::PointerEventData& data) override;
    void OnBeginDrag(engine::PointerEventData& data) override;
    void OnDrag(engine::PointerEventData& data) override;
    void OnEndDrag(engine::PointerEventData& data) override;
    void Awake() override;

private:
    engine::SceneObject& Face() const { return m_face ? *m_face : Owner(); }
    void SendClick();
    void FollowDrag(engine::Vector2 position);
    engine::Task HideChoiceLater(float seconds);

    engine::Ref<engine::Image> m_icon;
    engine::Ref<engine::SceneObject> m_face; // what its clips move; the mark moves with it
    engine::Ref<engine::SceneObject> m_target, m_choice;
    engine::Ref<MatchItem> m_item;
    engine::Ref<engine::ClipPlayer> m_clips;
    engine::Ref<ZT::Variables> m_dd;
    Sprites m_sprites;
    engine::Vector2 m_delta, m_dragInitialPos;
    bool m_isUp = true, m_isDragging = false;
    static const bool g_described;
};
