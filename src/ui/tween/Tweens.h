/*
 * Turns the factor that UITweener hands to OnUpdate into a value between from and to, and writes
 * it through the SetValue of the kind. Alpha, colour, fill and rotation hold the factor within 0
 * to 1; position, anchored position and scale let it go beyond, so a curve that overshoots shows
 * in them. The Begin functions pass the object, the duration and the end value to BeginTo and
 * return the tweener, so that a caller can go on setting it up.
 */
#pragma once
// The properties that tweeners can move: alpha, colour, fill, position, rotation and scale. Each can be told to go to a value from the one
// that it has: TweenScale::Begin(card, 0.2f, {1, 1, 1}).
#include "engine/core/Vectors.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/Graphic.h"
#include "engine/ui/graphics/Image.h"
#include "ui/tween/UITweener.h"

namespace ZT {

// What all kinds share: a start, an end, and a property that is read and written.
template <class T> class TweenOf : public UITweener {
public:
    // Plain numbers start at 0 here; kinds for which that would mean invisible or empty set both
    // ends in their constructors.
    T from{}, to{};
    virtual T Value() const = 0;
    virtual void SetValue(T value) = 0;
    // Reads the property once, at the call; from doesn't follow it afterwards.
    void SetStartToCurrentValue() override { from = Value(); }
    void SetEndToCurrentValue() override { to = Value(); }
    // Writes the property at once, without playing.
    void SetCurrentValueToStart() { SetValue(from); }
    void SetCurrentValueToEnd() { SetValue(to); }
    void SetEnd(T value) { to = value; }

protected:
    // Gives exactly from at 0 and to at 1, and doesn't limit the factor: from 1 to 1.2 at 1.1
    // gives 1 * -0.1 + 1.2 * 1.1 = 1.22.
    void OnUpdate(float factor, bool) override { SetValue(from * (1 - factor) + to * factor); }
};

class TweenAlpha : public TweenOf<float> {
public:
    enum class eTarget : int32_t { CanvasRenderer, CanvasGroup, Graphic };
    eTarget m_target = eTarget::CanvasRenderer;
    // Both ends opaque, so a tweener whose values nobody set doesn't hide its object.
    TweenAlpha() { from = to = 1; }
    float Value() const override;
    void SetValue(float value) override;
    static TweenAlpha& Begin(engine::SceneObject& object, float duration, float alpha)
    {
        return BeginTo<TweenAlpha>(object, duration, alpha);
    }

private:
    // Limited, unlike in the base: a factor of 1.1 between 0 and 1 writes 1, not 1.1.
    void OnUpdate(float factor, bool) override { SetValue(engine::Lerp(from, to, std::clamp(factor, 0.f, 1.f))); }
    void Find() const;
    // Set once the lookup was made, whether or not it found anything. This and the references are
    // mutable because Value, which is const, fills them.
    mutable bool mCached = false;
    mutable engine::Ref<engine::Graphic> m_graphic; // also the canvas renderer
    mutable engine::Ref<engine::CanvasGroup> m_canvasGroup;
    static const bool g_described;
};
ENUM_NAMES(TweenAlpha::eTarget, CanvasRenderer, CanvasGroup, Graphic);

class TweenColour : public TweenOf<engine::Color> {
public:
    enum class eTarget : int32_t { CanvasRenderer, Graphic };
    enum class eType : int32_t { ColourAndAlpha, ColourOnly }; // only: the alpha stays as it is
    eTarget m_target = eTarget::CanvasRenderer;
    eType m_type = eType::ColourAndAlpha;
    // White is also what Value gives when there is no graphic.
    TweenColour() { from = to = engine::Color::White(); }
    engine::Color Value() const override;
    void SetValue(engine::Color value) override;
    static TweenColour& Begin(engine::SceneObject& object, float duration, engine::Color colour)
    {
        return BeginTo<TweenColour>(object, duration, colour);
    }

private:
    // Blends the alpha along with the colour; for ColourOnly, SetValue then replaces it.
    void OnUpdate(float factor, bool) override { SetValue(engine::Lerp(from, to, std::clamp(factor, 0.f, 1.f))); }
    engine::Graphic* Find() const;
    mutable bool mCached = false;
    mutable engine::Ref<engine::Graphic> m_graphic;
    static const bool g_described;
};
ENUM_NAMES(TweenColour::eTarget, CanvasRenderer, Graphic);
ENUM_NAMES(TweenColour::eType, ColourAndAlpha, ColourOnly);

class TweenFill : public TweenOf<float> {
public:
    TweenFill() { from = to = 1; }
    float Value() const override;
    void SetValue(float value) override;
    static TweenFill& Begin(engine::SceneObject& object, float duration, float fill) { return BeginTo<TweenFill>(object, duration, fill); }

private:
    void OnUpdate(float factor, bool) override { SetValue(engine::Lerp(from, to, std::clamp(factor, 0.f, 1.f))); }
    engine::Image* Find() const;
    // Serves as its own flag: while it is empty, Find searches again.
    mutable engine::Ref<engine::Image> m_image;
    static const bool g_described;
};

class TweenPosition : public TweenOf<engine::Vector3> {
public:
    // Relative to the parent, so moving the parent carries the object along during the tween.
    engine::Vector3 Value() const override { return GetTransform().LocalPosition(); }
    void SetValue(engine::Vector3 value) override { GetTransform().SetLocalPosition(value); }
    static TweenPosition& Begin(engine::SceneObject& object, float duration, engine::Vector3 position)
    {
        return BeginTo<TweenPosition>(object, duration, position);
    }

private:
    static const bool g_described;
};

class TweenAnchoredPosition : public TweenOf<engine::Vector2> {
public:
    engine::Vector2 Value() const override;
    void SetValue(engine::Vector2 value) override;
    // Takes a Vector3 like TweenPosition, but an anchored position has no use for the third
    // coordinate.
    static TweenAnchoredPosition& Begin(engine::SceneObject& object, float duration, engine::Vector3 position)
    {
        return BeginTo<TweenAnchoredPosition>(object, duration, engine::Vector2(position));
    }

private:
    static const bool g_described;
};

class TweenRotation : public TweenOf<engine::Vector3> { // Euler angles
public:
    bool quaternionLerp = false; // the short way, else each angle by itself
    // One rotation can be written as several sets of Euler angles, so this may return others than
    // SetValue was given. That matters for SetStartToCurrentValue when the angles are blended one
    // by one.
    engine::Vector3 Value() const override { return GetTransform().LocalRotation().EulerAngles(); }
    void SetValue(engine::Vector3 value) override { GetTransform().SetLocalRotation(engine::Quaternion::Euler(value)); }
    static TweenRotation& Begin(engine::SceneObject& object, float duration, engine::Quaternion rotation)
    {
        // The target is kept as angles in to, even if quaternionLerp later turns them back into a
        // quaternion.
        return BeginTo<TweenRotation>(object, duration, rotation.EulerAngles());
    }

private:
    // Replaces the blend of the base to choose between the two ways of turning, and limits the
    // factor for both.
    void OnUpdate(float factor, bool isFinished) override;
    static const bool g_described;
};

// Uses the unlimited blend of the base: growing from 0 to 1, a factor of 1.1 shows the object a
// tenth larger for a moment.
class TweenScale : public TweenOf<engine::Vector3> {
public:
    engine::Vector3 Value() const override { return GetTransform().LocalScale(); }
    void SetValue(engine::Vector3 value) override { GetTransform().SetLocalScale(value); }
    static TweenScale& Begin(engine::SceneObject& object, float duration, engine::Vector3 scale)
    {
        return BeginTo<TweenScale>(object, duration, scale);
    }

private:
    static const bool g_described;
};

}
