// Tweeners on a timeline: <ZT.UITweenerTrack bind="Card"> <ZT.PlayTweener start="0.2" use_clip_length="true" length="0.5"/>. The track is bound
// to the object of the tweener.
#include "engine/core/Describe.h"
#include "engine/motion/TimelineTrack.h"
#include "ui/tween/UITweener.h"

namespace ZT {

struct PlayTweenerPlayable : engine::ClipBehaviour {
    PlayTweenerPlayable(bool playForwards, bool useClipLength) : m_playForwards(playForwards), m_useClipLength(useClipLength) {}
    void OnFrame(const engine::ClipFrame& frame) override
    {
        // Looked up in each frame; with nothing bound, or no tweener on the object, the clip does
        // nothing.
        const engine::Ref<UITweener> tweener = frame.m_bound ? frame.m_bound->Get<UITweener>() : nullptr;
        if (!tweener) return;
        const double length = m_useClipLength ? frame.m_length : double(tweener->duration);
        // The share of the way that is done. At 0.25 seconds, a clip of 0.5 that uses its own
        // length is at 0.5, while a tweener of 1 second is at 0.25. A length of zero goes straight
        // to the end.
        const float way = length > 0 ? float(frame.m_time / length) : 1;
        // Playing backwards samples the same way from 1 down to 0; the last argument still turns
        // true when the time is up, not when the sample reaches 1.
        tweener->Sample(m_playForwards ? way : 1 - way, way >= 1);
    }
    const bool m_playForwards, m_useClipLength;
};

class PlayTweener : public engine::TimelineClip {
    std::unique_ptr<engine::ClipBehaviour> CreatePlayable(const engine::ClipContext&) override
    {
        return std::make_unique<PlayTweenerPlayable>(m_playForwards, m_useClipLength);
    }
    double NaturalLength(const engine::ClipContext& context) const override
    {
        // The tweener is stretched to the clip here, so its duration sets no limit.
        if (m_useClipLength) return ENDLESS;
        const engine::Ref<UITweener> tweener = context.m_bound ? context.m_bound->Get<UITweener>() : nullptr;
        // Without a tweener to ask, the length is 1.
        return tweener ? double(tweener->duration) : 1;
    }
    bool m_playForwards = true, m_useClipLength = false;
    static const bool g_described;
};
const bool PlayTweener::g_described = engine::Describe<PlayTweener>("ZT.PlayTweener")
                                          .Set<&PlayTweener::m_playForwards>("forwards")
                                          .Set<&PlayTweener::m_useClipLength>("use_clip_length");

// Adds no behaviour of its own: the clips find the tweener through the bound object.
class UITweenerTrack : public engine::TimelineTrack {
    static const bool g_described;
};
const bool UITweenerTrack::g_described = engine::Describe<UITweenerTrack>("ZT.UITweenerTrack");

}
