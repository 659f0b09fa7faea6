// Listeners that place, size, turn and scroll things.
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/Debug.h"
#include "foundation/maths/CurveUtils.h"
#include "foundation/maths/MathUtils.h"
#include "ui/dd/Listeners.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/UiUtils.h"

namespace ZT {

using engine::Describe, engine::eKind, engine::RectTransform, engine::ScrollView, engine::Value, engine::Vector2, engine::Vector3;

// A vector, or "x, y, z" as text; a number stands for both x and y.
class DD_SetLocalPosition : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        switch (value.Kind()) {
        case eKind::Vector2: return Set(value.As<Vector2>());
        case eKind::Vector3: return Set(value.As<Vector3>());
        case eKind::Float: return Set({value.ToFloat(), value.ToFloat()});
        case eKind::Text: return SetFromText(value.AsText());
        default: Debug::LogError("Unknown type passed to DD_SetLocalPosition " + value.ToText(), this);
        }
    }
    void Set(Vector3 position) { GetTransform().SetLocalPosition(position); }
    // "3,4" gives (3, 4, 0), as parts that are not given stay 0, and anything after a third number
    // is ignored.
    void SetFromText(std::string_view text)
    {
        float numbers[3] = {};
        for (float& number : numbers) {
            // Without a comma, find returns npos, which the minimum turns into the end of the
            // text.
            const size_t end = std::min(text.find(','), text.size());
            const std::optional<float> part = engine::ParseFloat(text.substr(0, end));
            // One unreadable part drops the whole text, before the position has been touched.
            if (!part) return;
            number = *part;
            if (end == text.size()) break;
            text.remove_prefix(end + 1);
        }
        Set({numbers[0], numbers[1], numbers[2]});
    }
    static const bool g_described;
};
const bool DD_SetLocalPosition::g_described = Describe<DD_SetLocalPosition>("ZT.DD_SetLocalPosition");

// Puts its pivot at a point of the parent, from 0 to 1 across and up.
class DD_SetAnchoredPosition : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        Vector2 point;
        switch (value.Kind()) {
        case eKind::Vector2: point = value.As<Vector2>(); break;
        case eKind::Vector3: point = Vector2(value.As<Vector3>()); break;
        case eKind::Float: point = {value.ToFloat(), value.ToFloat()}; break;
        default: return Debug::LogError("Unknown type passed to DD_SetAnchoredPosition " + value.ToText(), this);
        }
        // With the default bounds, (1.2, 0.5) becomes (1, 0.5).
        if (m_capToBounds) point = MathUtils::Clamp(point, m_capMin, m_capMax);
        RectTransform& rect = RectTransform::Of(*this);
        rect.SetAnchors(point, point);
        // An offset left from before would push the pivot off the point.
        rect.SetAnchoredPosition({});
    }
    bool m_capToBounds = false;
    Vector2 m_capMin, m_capMax{1, 1};
    static const bool g_described;
};
const bool DD_SetAnchoredPosition::g_described = Describe<DD_SetAnchoredPosition>("ZT.DD_SetAnchoredPosition")
                                                     .Set<&DD_SetAnchoredPosition::m_capToBounds>("capped")
                                                     .Set<&DD_SetAnchoredPosition::m_capMin>("min")
                                                     .Set<&DD_SetAnchoredPosition::m_capMax>("max");

// Jumps to the local position given for a state, without the glide of DD_MoveRectByState.
class DD_SetPositionByState : public ByStateListener<Vector3> {
    void Show(const Vector3& position) override { GetTransform().SetLocalPosition(position); }
    static const bool g_described;
};
const bool DD_SetPositionByState::g_described = Describe<DD_SetPositionByState>("ZT.DD_SetPositionByState");

// Glides to the place of each state; the first one is taken at once.
class DD_MoveRectByState : public ByStateListener<engine::RectPlace> {
    void Show(const engine::RectPlace& place) override
    {
        RectTransform& rect = RectTransform::Of(*this);
        // A repeat of the current target must not start the glide afresh.
        if (std::exchange(m_target, place) == place) return;
        Stop(m_move);
        // The exchange comes first so that the flag is set even while the object is not running;
        // OnDisable and the next state depend on it.
        if (std::exchange(m_hasPlace, true) && IsRunning())
            StartTask(m_move, Move(rect.Place()));
        else
            rect.SetPlace(place);
    }
    engine::Task Move(engine::RectPlace from)
    {
        RectTransform& rect = RectTransform::Of(*this);
        // With m_seconds at 0 the loop is skipped, so nothing is divided by it and the target is
        // taken at once.
        for (float time = 0; time < m_seconds; time += engine::World::Current().DeltaTime()) {
            // Fast at first and slow towards the end: halfway through the time left is 0.5 and way
            // is already 0.875.
            const float left = 1 - time / m_seconds, way = 1 - left * left * left;
            rect.SetPlace({engine::Lerp(from.m_anchorMin, m_target.m_anchorMin, way),
                           engine::Lerp(from.m_anchorMax, m_target.m_anchorMax, way), engine::Lerp(from.m_pivot, m_target.m_pivot, way),
                           engine::Lerp(from.m_position, m_target.m_position, way),
                           engine::Lerp(from.m_sizeDelta, m_target.m_sizeDelta, way)});
            co_await engine::NextFrame();
        }
        // The loop ends without drawing the last step, so the exact target is set here.
        rect.SetPlace(m_target);
    }
    // A glide cut short by disabling is finished at once, or the rect would stay halfway, since a
    // repeat of the same state starts nothing. Before the first state m_target holds no real place
    // and must not be applied.
    void OnDisable() override
    {
        Stop(m_move);
        if (m_hasPlace) RectTransform::Of(*this).SetPlace(m_target);
    }
    float m_seconds = 0.25f;
    engine::RectPlace m_target;
    bool m_hasPlace = false;
    engine::TaskHandle m_move;
    static const bool g_described;
};
const bool DD_MoveRectByState::g_described =
    Describe<DD_MoveRectByState>("ZT.DD_MoveRectByState").Set<&DD_MoveRectByState::m_seconds>("seconds");

// Sizes the rect by a straight line for each axis: offset (10, 20), scale (2, 0) and a value of 50
// give (110, 20). A scale of 0 keeps that axis at its offset.
class DD_SetAbsoluteRectSize : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override { RectTransform::Of(*this).SetSizeDelta(m_offset + m_scale * value.ToFloat()); }
    Vector2 m_offset, m_scale;
    static const bool g_described;
};
const bool DD_SetAbsoluteRectSize::g_described = Describe<DD_SetAbsoluteRectSize>("ZT.DD_SetAbsoluteRectSize")
                                                     .Set<&DD_SetAbsoluteRectSize::m_offset>("offset")
                                                     .Set<&DD_SetAbsoluteRectSize::m_scale>("scale");

// A square, as a share of another one's height on the screen.
class DD_SetRelativeRectSize : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        RectTransform& rect = RectTransform::Of(*this);
        // The ratio of the two scales makes up for different scaling. At a ratio of 0.5, a share
        // of 0.1 of a height of 400 gives a side of 80, which looks as large as 40 does in the
        // other one.
        const float scale = rect.LossyScale().x / m_relativeTo->LossyScale().x;
        // Zero over zero is NaN and anything else over zero is infinite; isnormal turns down both,
        // as well as a ratio of zero, by which the next line would divide.
        if (!std::isnormal(scale)) return; // one of them is shrunk to nothing
        const float side = value.ToFloat() * m_relativeTo->Size().y / scale;
        rect.SetSizeDelta({side, side});
    }
    engine::Ref<RectTransform> m_relativeTo;
    static const bool g_described;
};
const bool DD_SetRelativeRectSize::g_described =
    Describe<DD_SetRelativeRectSize>("ZT.DD_SetRelativeRectSize").Set<&DD_SetRelativeRectSize::m_relativeTo>("to");

// Sets the size delta given for a state. An axis that is switched off keeps the value it has at
// that moment, so something else can control it.
class DD_SetRectSizeByState : public ByStateListener<Vector2> {
    void Show(const Vector2& size) override
    {
        RectTransform& rect = RectTransform::Of(*this);
        const Vector2 now = rect.SizeDelta();
        rect.SetSizeDelta({m_controlX ? size.x : now.x, m_controlY ? size.y : now.y});
    }
    bool m_controlX = true, m_controlY = true;
    static const bool g_described;
};
const bool DD_SetRectSizeByState::g_described = Describe<DD_SetRectSizeByState>("ZT.DD_SetRectSizeByState")
                                                    .Set<&DD_SetRectSizeByState::m_controlX>("width")
                                                    .Set<&DD_SetRectSizeByState::m_controlY>("height");

// Turns the object about z by the angle that Map makes of the value, and sets the x and y angles
// to 0. Null leaves the rotation as it is.
class DD_SetZRotation : public RangeListener {
    void OnVariableUpdated(const Value& value) override
    {
        if (!value.IsNull()) GetTransform().SetLocalEulerAngles({0, 0, Map(value)});
    }
    static const bool g_described;
};
const bool DD_SetZRotation::g_described = Describe<DD_SetZRotation>("ZT.DD_SetZRotation");

class DD_LerpScale : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // The clamp comes after the curve, so neither a value outside its range nor a curve that
        // overshoots can take the scale beyond its two ends.
        const float share = std::clamp(m_curve.Evaluate(value.ToFloat()), 0.0f, 1.0f);
        GetTransform().SetLocalScale(engine::Lerp(m_fromScale, m_toScale, share));
    }
    Vector3 m_fromScale{1, 1, 1}, m_toScale{1, 1, 1};
    engine::Curve m_curve = engine::Curve::Linear(0, 0, 1, 1);
    static const bool g_described;
};
const bool DD_LerpScale::g_described = Describe<DD_LerpScale>("ZT.DD_LerpScale")
                                           .Set<&DD_LerpScale::m_fromScale>("from")
                                           .Set<&DD_LerpScale::m_toScale>("to")
                                           .Set<&DD_LerpScale::m_curve>("curve");

// Sets the sorting order of the canvas, which has to be there on the object. With offset 10 a
// value of 3 gives 13, or 7 when inverse is set, so that higher values then sort lower.
class DD_SetCanvasOrder : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        const int order = value.ToInt32();
        Get<engine::Canvas>()->SetSortingOrder(m_offset + (m_inverse ? -order : order));
    }
    int m_offset = 0;
    bool m_inverse = false;
    static const bool g_described;
};
const bool DD_SetCanvasOrder::g_described = Describe<DD_SetCanvasOrder>("ZT.DD_SetCanvasOrder")
                                                .Set<&DD_SetCanvasOrder::m_offset>("offset")
                                                .Set<&DD_SetCanvasOrder::m_inverse>("inverse");

// Lays the rect out anew at once on an update, whatever the value; it suits variables whose change
// alters the size of what is inside.
class DD_RebuildLayoutOnUpdate : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value&) override { UiUtils::ForceRebuildLayoutImmediate(RectTransform::Of(*this)); }
    static const bool g_described;
};
const bool DD_RebuildLayoutOnUpdate::g_described = Describe<DD_RebuildLayoutOnUpdate>("ZT.DD_RebuildLayoutOnUpdate");

// Runs once over the whole list, from one end to the other.
class DD_ScrollContents : public UIDataDictionaryListener, public engine::IPointerDownHandler {
    void OnVariableUpdated(const Value&) override
    {
        // The value is not read: an update is only the signal to start, and it is dropped while
        // the object is not running.
        if (IsRunning()) StartTask(Scroll());
    }
    void OnPointerDown(engine::PointerEventData&) override
    {
        // This also ends a run that is still waiting for a transition or its delay, and the list
        // stays where it is.
        if (m_cancelOnPress) StopTasks();
    }
    void OnDisable() override { StopTasks(); }
    engine::Task Scroll()
    {
        // Sizes are read only at the end of the frame, once the changes made during it are in.
        co_await engine::EndOfFrame();
        m_scroll = Get<ScrollView>();
        RectTransform& content = *m_scroll->Content();
        // Normalised positions run from 0 at the bottom to 1 at the top, so the usual run goes
        // from 1 down to 0.
        const float from = m_startAtBottom ? 0.0f : 1.0f, to = 1 - from;
        float duration = m_duration;
        // The duration is then one per hidden unit: 0.01 with content of 1200 in a viewport of 700
        // takes 5 seconds. The minimum of 1 keeps it from becoming zero or negative when
        // everything fits.
        if (m_scaleDurationBySizeDelta) duration *= std::max(1.0f, content.Size().y - m_scroll->Viewport().Size().y);
        content.SetLocalPosition({0, content.LocalPosition().y, content.LocalPosition().z});
        // The start is taken up before the waits, so the list already stands there during a
        // transition and the delay.
        MoveTo(from);
        if (m_waitForTransitions)
            co_await engine::Until([] { return !FEScreenManager::Instance() || !FEScreenManager::Instance()->IsTransitioning(); });
        if (m_delay > 0) co_await engine::Seconds(double(m_delay));
        // A duration of 0 skips the loop before anything is divided by it, and the list goes
        // straight to its end.
        for (float t = 0; t < 1 && duration > 0; t += engine::World::Current().DeltaTime() / duration) {
            MoveTo(engine::Lerp(from, to, CurveUtils::SineInOut(t)));
            co_await engine::NextFrame();
        }
        // The last step takes t to 1 or past it and leaves the loop, so the end itself is set
        // here.
        MoveTo(to);
    }
    void MoveTo(float position) { m_scroll->SetNormalisedPosition({m_scroll->NormalisedPosition().x, position}); }
    bool m_startAtBottom = false, m_scaleDurationBySizeDelta = false, m_cancelOnPress = true, m_waitForTransitions = true;
    float m_duration = 1, m_delay = 0;
    engine::Ref<ScrollView> m_scroll;
    static const bool g_described;
};
const bool DD_ScrollContents::g_described = Describe<DD_ScrollContents>("ZT.DD_ScrollContents")
                                                .Set<&DD_ScrollContents::m_startAtBottom>("upwards")
                                                .Set<&DD_ScrollContents::m_duration>("duration")
                                                .Set<&DD_ScrollContents::m_scaleDurationBySizeDelta>("per_unit")
                                                .Set<&DD_ScrollContents::m_cancelOnPress>("stops_on_press")
                                                .Set<&DD_ScrollContents::m_delay>("delay")
                                                .Set<&DD_ScrollContents::m_waitForTransitions>("waits");

// Brings its own object to the middle of the view, as far as the list reaches.
class DD_ScrollToElementIfTrue : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // False calls off a scroll that still waits for the end of the frame.
        if (!value.ToBool())
            StopTasks();
        else if (IsRunning())
            StartTask(Scroll());
    }
    void OnDisable() override { StopTasks(); }
    engine::Task Scroll()
    {
        co_await engine::EndOfFrame();
        ScrollView& scroll = *GetAbove<ScrollView>();
        // Movement left over from a drag would carry the content away from the place set below.
        scroll.StopMovement();
        RectTransform& content = *scroll.Content();
        const Vector2 pivot = content.Pivot(), now = content.AnchoredPosition();
        const Vector2 element(content.InverseTransformPoint(RectTransform::Of(*this).WorldCentre()));
        // The anchored position that brings the element to the middle, provided the content is
        // anchored at the same share of the view as its pivot. With pivot y = 1, a view 400 high
        // and the element at -700, this is -200 + 700 = 500.
        const Vector2 wanted = RectTransform::Of(scroll).Size() * (Vector2{0.5f, 0.5f} - pivot) - element;
        const Vector2 hidden = content.Size() - scroll.Viewport().Size();
        const auto limit = [](float place, float spare, float pivotShare) {
            // The pivot decides how the hidden length is split: with 600 hidden, a pivot of 1
            // allows 0 to 600 and a pivot of 0 allows -600 to 0. So 500 stands in the first case,
            // while -100 becomes 0. Content that fits goes to 0.
            return spare > 0 ? std::clamp(place, -spare * (1 - pivotShare), spare * pivotShare) : 0.0f;
        };
        // An axis the view does not scroll keeps its place.
        content.SetAnchoredPosition({scroll.IsHorizontal() ? limit(wanted.x, hidden.x, pivot.x) : now.x,
                                     scroll.IsVertical() ? limit(wanted.y, hidden.y, pivot.y) : now.y});
    }
    static const bool g_described;
};
const bool DD_ScrollToElementIfTrue::g_described = Describe<DD_ScrollToElementIfTrue>("ZT.DD_ScrollToElementIfTrue");

// Moves the list so that what belongs to the state lies on a mark.
class DD_AlignScrollByState : public UIDataDictionaryListener {
    struct State {
        std::string m_state;
        engine::Ref<engine::Transform> m_target;
        static const bool g_described;
    };
    void OnVariableUpdated(const Value& value) override
    {
        const State* row = FindRow(m_states, value);
        // A value without a row leaves the list where it is.
        if (row && IsRunning()) StartTask(Align(row->m_target));
    }
    void OnDisable() override { StopTasks(); }
    // The target is taken by value because the task goes on after its caller has returned.
    engine::Task Align(engine::Ref<engine::Transform> target)
    {
        co_await engine::EndOfFrame();
        const engine::Transform& mark = m_alignTo ? *m_alignTo : GetTransform();
        RectTransform& content = *Get<ScrollView>()->Content();
        // The content moves by the gap between mark and target: with the mark at y = 300 and the
        // target at 250, it goes up by 50. Unlike DD_ScrollToElementIfTrue, this sets no limit at
        // the ends of the list.
        content.SetPosition(content.Position() + mark.Position() - target->Position());
    }
    std::vector<State> m_states;
    engine::Ref<engine::Transform> m_alignTo; // its own object unless set
    static const bool g_described;
};
const bool DD_AlignScrollByState::State::g_described =
    Describe<State>("ZT.DD_AlignScrollByState.State").Set<&State::m_state>("is").Set<&State::m_target>("target");
const bool DD_AlignScrollByState::g_described = Describe<DD_AlignScrollByState>("ZT.DD_AlignScrollByState")
                                                    .Set<&DD_AlignScrollByState::m_states>("state")
                                                    .Set<&DD_AlignScrollByState::m_alignTo>("to");

}
