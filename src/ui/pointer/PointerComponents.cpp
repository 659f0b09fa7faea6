// Components that answer single pointer events: by bound calls, by filling up, or by a light in their shape.
#include "engine/core/BoundCall.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/Mask.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "ui/dd/Variables.h"

using engine::BoundCall, engine::Describe, engine::PointerEventData, engine::RectTransform, engine::Ref, engine::SceneObject;

// Makes its press calls as soon as it is pressed, and is a button otherwise.
class PressButton : public engine::Button {
    void OnPointerDown(PointerEventData& data) override
    {
        // The base goes first, so the button has handled the press before a bound call can change
        // things around it.
        Button::OnPointerDown(data);
        CallAll(m_onPress);
    }
    std::vector<BoundCall> m_onPress;
    static const bool g_described;
};
const bool PressButton::g_described = Describe<PressButton>("PressButton").Set<&PressButton::m_onPress>("press");

// Says in a sentence what a word or sign on the screen means, when it is touched.
class ExplainOnClick : public engine::Component {
    // Used without a check, which relies on the description below requiring a Button on the same
    // object.
    void Awake() override { Get<engine::Button>()->m_onClick.Add(this, &ExplainOnClick::OnClick); }
    void OnClick() { engine::Notice::Show(ZT::Localization::Get(m_text)); }
    std::string m_text; // its key
    static const bool g_described;
};
const bool ExplainOnClick::g_described =
    Describe<ExplainOnClick>("ExplainOnClick").Set<&ExplainOnClick::m_text>("text").Requires<engine::Button>();

namespace ZT {

// Holds the list of calls for the event components below, so that "call" is described once here
// and each of them adds just its handler.
class EventCalls : public engine::Component {
protected:
    std::vector<BoundCall> m_target;

private:
    static const bool g_described;
};
const bool EventCalls::g_described = Describe<EventCalls>("ZT.EventCalls").Set<&EventCalls::m_target>("call");

// These two pass the pointer's data on, as a std::shared_ptr<PointerEventData>.
class UIBeginDragEvent : public EventCalls, public engine::IBeginDragHandler {
    // shared_from_this needs the data to be owned by a shared_ptr already, or it throws
    // std::bad_weak_ptr. In return, a bound call can keep the data beyond this event.
    void OnBeginDrag(PointerEventData& data) override { CallAll(m_target, data.shared_from_this()); }
    static const bool g_described;
};
const bool UIBeginDragEvent::g_described = Describe<UIBeginDragEvent>("ZT.UIBeginDragEvent");

class UIEndDragEvent : public EventCalls, public engine::IEndDragHandler {
    void OnEndDrag(PointerEventData& data) override { CallAll(m_target, data.shared_from_this()); }
    static const bool g_described;
};
const bool UIEndDragEvent::g_described = Describe<UIEndDragEvent>("ZT.UIEndDragEvent");

class UIPointerDownEvent : public EventCalls, public engine::IPointerDownHandler {
    void OnPointerDown(PointerEventData&) override { CallAll(m_target); }
    static const bool g_described;
};
const bool UIPointerDownEvent::g_described = Describe<UIPointerDownEvent>("ZT.UIPointerDownEvent");

class UIPointerUpEvent : public EventCalls, public engine::IPointerUpHandler {
    void OnPointerUp(PointerEventData&) override { CallAll(m_target); }
    static const bool g_described;
};
const bool UIPointerUpEvent::g_described = Describe<UIPointerUpEvent>("ZT.UIPointerUpEvent");

// Fills while it is held, and acts once it is full; let go before, it drains. Its dictionary gets "is_holding" and "fill".
class HoldButton : public engine::Component, public engine::IPointerDownHandler, public engine::IPointerUpHandler {
    void OnEnable() override
    {
        // Starts afresh each time it is enabled: a hold cut off by disabling doesn't go on, and a
        // full button can be filled again. Both setters also publish the starting values to the
        // dictionary.
        SetHold(false);
        SetFill(0);
    }
    void OnPointerDown(PointerEventData&) override { SetHold(true); }
    void OnPointerUp(PointerEventData&) override { SetHold(false); }
    void Update() override
    {
        // Full stays full, even after release, until OnEnable resets it, so the trigger runs once
        // per filling; empty and not held has nothing to do. The exact comparisons work because
        // the clamp below returns exactly 0 or 1 at the ends.
        if (m_fill == 1 || (m_fill == 0 && !m_hold)) return;
        // Negative when let go, so the same division gives a step down. With the default times and
        // a frame of 0.02 s, holding adds 0.01 and letting go takes 0.04, so a half-full button
        // drains in about 0.25 s.
        const float time = m_hold ? m_holdTime : -m_emptyTime;
        // A time of zero can't be divided by; it counts as a whole step instead, so the button
        // fills or drains in one frame.
        const float step = time != 0 ? engine::World::Current().DeltaTime() / time : m_hold ? 1.0f : -1.0f;
        SetFill(std::clamp(m_fill + step, 0.0f, 1.0f));
        if (m_fill == 1) CallAll(m_onTrigger);
    }
    void SetHold(bool hold)
    {
        m_hold = hold;
        Get<Variables>()->SetVariable("is_holding", hold);
    }
    void SetFill(float fill)
    {
        m_fill = fill;
        Get<Variables>()->SetVariable("fill", fill);
    }
    float m_holdTime = 2, m_emptyTime = 0.5f; // seconds
    std::vector<BoundCall> m_onTrigger;
    bool m_hold = false;
    float m_fill = 0;
    static const bool g_described;
};
const bool HoldButton::g_described = Describe<HoldButton>("ZT.HoldButton")
                                         .Set<&HoldButton::m_holdTime>("hold_time")
                                         .Set<&HoldButton::m_emptyTime>("empty_time")
                                         .Set<&HoldButton::m_onTrigger>("trigger")
                                         .Requires<Variables>();

// Lays a picture over an image while it is pressed, cut out in the image's own shape.
class CreateMaskHighlightOnPress : public engine::Component, public engine::IPointerDownHandler, public engine::IPointerUpHandler {
    void OnPointerDown(PointerEventData&) override
    {
        // Made at the first press and reused after that, so an image that is not pressed gets no
        // extra objects.
        if (!m_mask) Make();
        m_mask->SetActive(true);
        m_renderer->SetTint(m_pressColour);
    }
    void OnPointerUp(PointerEventData&) override
    {
        if (m_mask) m_mask->SetActive(false);
    }
    void Make()
    {
        // The nesting gives the cut-out: the mask takes the image's sprite and sits under the
        // image, and the highlight sits under the mask, which clips it to that shape. Content must
        // have set m_image by then.
        engine::Image& shape = AddImage("Mask", m_image->Owner(), m_image->GetSprite());
        shape.Owner().Add<engine::Mask>().SetShowsGraphic(false);
        m_mask = &shape.Owner();
        m_renderer = &AddImage("Highlight", *m_mask, m_highlightSprite);
    }
    static engine::Image& AddImage(const char* name, SceneObject& parent, const std::shared_ptr<engine::Sprite>& sprite)
    {
        SceneObject& object = engine::World::Current().Create(name, engine::Type::Of<RectTransform>(), &parent);
        RectTransform& rect = RectTransform::Of(object);
        rect.SetPivot(RectTransform::Of(parent).Pivot());
        // Anchors at the parent's corners with zero offsets stretch it over the whole parent, so a
        // 200 by 80 image gets a 200 by 80 overlay that follows its size.
        rect.SetAnchors({0, 0}, {1, 1});
        rect.SetOffsets({}, {});
        engine::Image& image = object.Add<engine::Image>();
        image.SetSprite(sprite);
        // The overlay covers the image while pressed and must not take the pointers meant for it.
        image.SetCatchesPointers(false);
        return image;
    }
    Ref<engine::Image> m_image;
    std::shared_ptr<engine::Sprite> m_highlightSprite;
    engine::Color m_pressColour = engine::Color::White();
    Ref<SceneObject> m_mask;
    Ref<engine::Graphic> m_renderer;
    static const bool g_described;
};
const bool CreateMaskHighlightOnPress::g_described = Describe<CreateMaskHighlightOnPress>("ZT.CreateMaskHighlightOnPress")
                                                         .Set<&CreateMaskHighlightOnPress::m_image>("image")
                                                         .Set<&CreateMaskHighlightOnPress::m_highlightSprite>("highlight")
                                                         .Set<&CreateMaskHighlightOnPress::m_pressColour>("color");

}
