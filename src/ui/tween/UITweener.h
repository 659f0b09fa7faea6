#pragma once
// Moves one property of its object from a start to an end value: once, in a loop or to and fro, forwards or backwards. Screens, lists,
// graphs and timelines drive all kinds by the same few operations:
//
//     <ZT.TweenScale from="1 1 1" to="1.2 1.2 1.2" duration="0.3" method="EaseOut" enabled="false"/>
//     TweenAlpha::Begin(card, 0.2f, 0);
//
// An enabled tweener runs. A run that ends disables it and tells its listeners.
#include "engine/core/Component.h"
#include "engine/core/Curve.h"
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include <string>

namespace ZT {

class UITweener : public engine::Component {
public:
    enum class Method : int32_t { Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut };
    enum class Style : int32_t { Once, Loop, PingPong, LoopSynced, PingPongSynced }; // synced: in step with all others of that duration
    enum class Direction : int32_t { Reverse = -1, Toggle, Forward };

    static engine::Ref<UITweener> current(); // whose finished notifications run right now

    Method method = Method::Linear;
    Style style = Style::Once;
    engine::Curve animationCurve = engine::Curve::Linear(0, 0, 1, 1); // applied after the method
    bool ignoreTimeScale = true;
    float delay = 0, duration = 1; // seconds
    bool steeperCurves = false;
    int tweenGroup = 0; // Begin only takes those of group 0
    engine::Event<> m_onFinished;
    engine::Ref<engine::SceneObject> eventReceiver; // gets the message when a run ends, with the tweener
    std::string callWhenFinished;

    void Play(bool forward = true);
    void PlayForward() { Play(true); }
    void PlayReverse() { Play(false); }
    void Play(Direction direction);
    void PlayFromStart(bool forward); // shows its first moment at once; the delay of a run under way is not repeated
    void Toggle();                    // the other way; from the start always forwards
    void ResetToBeginning();
    void Sample(float factor, bool isFinished); // shows a moment, without moving on from there
    void SampleAt(float time, bool isNormalised) { Sample(isNormalised || duration == 0 ? time : time / duration, false); }

    float amountPerDelta(); // of the way, a second; negative backwards
    float tweenFactor() const { return mFactor; }
    void SetTweenFactor(float factor) { mFactor = std::clamp(factor, 0.f, 1.f); }
    Direction direction() { return amountPerDelta() < 0 ? Direction::Reverse : Direction::Forward; }
    bool IsPlaying() const { return IsRunning(); }

    void SetOnFinished(engine::Action<> action);
    void AddOnFinished(engine::Action<> action) { m_onFinished.Add(std::move(action)); }
    void RemoveOnFinished(const engine::Action<>& action) { m_onFinished.Remove(action); }

    virtual void SetStartToCurrentValue() {}
    virtual void SetEndToCurrentValue() {}

    // The object's tweener of that kind, or a new one, ready for one run.
    template <class T> static T& Begin(engine::SceneObject& object, float duration)
    {
        engine::Ref<T> found;
        for (const engine::Ref<T>& one : object.GetAll<T>())
            if (!found && one->tweenGroup == 0) found = one;
        T& tweener = found ? *found : object.Add<T>();
        tweener.Prepare(duration);
        return tweener;
    }

    void Start() override
    {
        if (!mStarted) Update(); // else Play has shown its first moment
    }
    void Update() override;
    void OnDisable() override { mStarted = false; }

protected:
    virtual void OnUpdate(float factor, bool isFinished) = 0;
    // From the value that it has to the target.
    template <class T, class V> static T& BeginTo(engine::SceneObject& object, float duration, V target)
    {
        T& tweener = Begin<T>(object, duration);
        tweener.SetStartToCurrentValue();
        tweener.SetEnd(target);
        if (duration <= 0) {
            tweener.Sample(1, true);
            tweener.SetEnabled(false);
        }
        return tweener;
    }

private:
    void Prepare(float duration);
    void TellFinished();
    bool mStarted = false;
    double mStartTime = 0;
    float mDuration = 0, mAmountPerDelta = 1000, mFactor = 0;
    static const bool g_described;
};
ENUM_NAMES(UITweener::Method, Linear, EaseIn, EaseOut, EaseInOut, BounceIn, BounceOut);
ENUM_NAMES(UITweener::Style, Once, Loop, PingPong, LoopSynced, PingPongSynced);
ENUM_NAMES(UITweener::Direction, Reverse, Toggle, Forward);

}
