#include "ui/tween/UITweener.h"
#include "engine/core/Describe.h"
#include <numbers>

namespace ZT {

using engine::World;

static const engine::WorldLocal<engine::Ref<UITweener>> g_current;
engine::Ref<UITweener> UITweener::current() { return *g_current; }

float UITweener::amountPerDelta()
{
    if (duration == 0) return 1000;
    if (mDuration != duration) {
        mDuration = duration;
        mAmountPerDelta = std::abs(1 / duration) * (mAmountPerDelta < 0 ? -1.f : 1.f);
    }
    return mAmountPerDelta;
}

void UITweener::Play(bool forward)
{
    mAmountPerDelta = std::abs(amountPerDelta()) * (forward ? 1.f : -1.f);
    SetEnabled(true);
    Update();
}

void UITweener::Play(Direction direction) { direction == Direction::Toggle ? Toggle() : Play(direction == Direction::Forward); }

void UITweener::PlayFromStart(bool forward)
{
    mFactor = forward ? 0 : 1;
    Sample(mFactor, false);
    Play(forward);
}

void UITweener::Toggle()
{
    mAmountPerDelta = mFactor > 0 ? -amountPerDelta() : std::abs(amountPerDelta());
    SetEnabled(true);
}

void UITweener::ResetToBeginning()
{
    mStarted = false;
    mFactor = amountPerDelta() < 0 ? 1 : 0;
    Sample(mFactor, false);
}

void UITweener::SetOnFinished(engine::Action<> action)
{
    m_onFinished.Clear();
    m_onFinished.Add(std::move(action));
}

void UITweener::Prepare(float seconds)
{
    mStarted = false;
    duration = seconds;
    mFactor = 0;
    mAmountPerDelta = std::abs(amountPerDelta());
    style = Style::Once;
    animationCurve = engine::Curve::Linear(0, 0, 1, 1);
    eventReceiver = {};
    callWhenFinished.clear();
    SetEnabled(true);
}

void UITweener::Update()
{
    const engine::Clock& clock = World::Current().GetClock();
    const double now = ignoreTimeScale ? clock.UnscaledTime() : clock.Time();
    float step = ignoreTimeScale ? clock.UnscaledDeltaTime() : clock.DeltaTime();
    if (!mStarted) {
        mStarted = true;
        mStartTime = now + double(delay);
        const bool isSynced = style == Style::LoopSynced || style == Style::PingPongSynced;
        step = isSynced && duration != 0 ? float(std::fmod(mStartTime, double(duration))) : 0;
    }
    if (now < mStartTime) return;
    mFactor += duration == 0 ? 1 : step * amountPerDelta();

    const auto fraction = [](float number) { return number - std::floor(number); };
    if (style == Style::Loop || style == Style::LoopSynced) {
        if (mFactor > 1) mFactor = fraction(mFactor);
    } else if (style != Style::Once) {
        if (mFactor > 1) {
            mFactor = 1 - fraction(mFactor);
            mAmountPerDelta = -mAmountPerDelta;
        } else if (mFactor < 0) {
            mFactor = fraction(-mFactor);
            mAmountPerDelta = -mAmountPerDelta;
        }
    } else if (duration == 0 || mFactor > 1 || mFactor < 0) {
        mFactor = std::clamp(mFactor, 0.f, 1.f);
        Sample(mFactor, true);
        SetEnabled(false);
        return TellFinished();
    }
    Sample(mFactor, false);
}

void UITweener::TellFinished()
{
    if (*g_current == this) return; // started again by one of those that are being told
    const engine::Ref<UITweener> self = this, before = std::exchange(*g_current, self);
    m_onFinished();
    if (self && eventReceiver && !callWhenFinished.empty()) eventReceiver->Send(callWhenFinished, engine::Value(self));
    *g_current = before;
}

static float Bounce(float x)
{
    if (x < 0.363636f) return 7.5685f * x * x;
    const auto later = [x](float middle, float height) { return 7.5625f * (x - middle) * (x - middle) + height; };
    if (x < 0.727272f) return later(0.545454f, 0.75f);
    if (x < 0.90909f) return later(0.818181f, 0.9375f);
    return later(0.9545454f, 0.984375f);
}

static float Eased(UITweener::Method method, float v, bool isSteep)
{
    constexpr float PI = std::numbers::pi_v<float>;
    switch (method) {
    case UITweener::Method::Linear: return v;
    case UITweener::Method::EaseIn: v = 1 - std::sin(PI / 2 * (1 - v)); return isSteep ? v * v : v;
    case UITweener::Method::EaseOut: v = std::sin(PI / 2 * v); return isSteep ? 1 - (1 - v) * (1 - v) : v;
    case UITweener::Method::EaseInOut: {
        v -= std::sin(2 * PI * v) / (2 * PI);
        if (!isSteep) return v;
        const float side = 2 * v - 1, rest = 1 - std::abs(side);
        return (1 - rest * rest) * (side >= 0 ? 0.5f : -0.5f) + 0.5f;
    }
    case UITweener::Method::BounceIn: return Bounce(v);
    case UITweener::Method::BounceOut: return 1 - Bounce(1 - v);
    }
    return v;
}

void UITweener::Sample(float factor, bool isFinished)
{
    const float eased = Eased(method, std::clamp(factor, 0.f, 1.f), steeperCurves);
    OnUpdate(animationCurve.Keys().empty() ? eased : animationCurve.Evaluate(eased), isFinished);
}

const bool UITweener::g_described = engine::Describe<UITweener>("ZT.UITweener")
                                        .Set<&UITweener::method>("method")
                                        .Set<&UITweener::style>("style")
                                        .Set<&UITweener::animationCurve>("curve")
                                        .Set<&UITweener::ignoreTimeScale>("ignore_time_scale")
                                        .Set<&UITweener::delay>("delay")
                                        .Set<&UITweener::duration>("duration")
                                        .Set<&UITweener::steeperCurves>("steeper")
                                        .Set<&UITweener::tweenGroup>("group")
                                        .Set<&UITweener::eventReceiver>("receiver")
                                        .Set<&UITweener::callWhenFinished>("call_when_finished")
                                        .On<&UITweener::PlayForward>("PlayForward")
                                        .On<&UITweener::PlayReverse>("PlayReverse")
                                        .On<&UITweener::Toggle>("Toggle")
                                        .On<&UITweener::ResetToBeginning>("ResetToBeginning");

}
