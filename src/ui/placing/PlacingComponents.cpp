// Components that place, show and hide things.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "engine/input/Input.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/widgets/Toggle.h"
#include "foundation/Debug.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "ui/placing/UiNode.h"

using engine::Describe, engine::RectTransform, engine::Ref, engine::SceneObject, engine::Vector2, engine::Vector3, engine::World;

// Puts something under a UiNode, and still shows, hides and ends it with its own object.
class ReparentUnderUiNode : public engine::Component {
    void Start() override
    {
        if (m_targetToReparent) UiNode::Reparent(m_uiNodeId, *m_targetToReparent, m_sortOrderTransform->Owner().SiblingIndex());
    }
    void OnEnable() override { SetTargetActive(true); }
    void OnDisable() override { SetTargetActive(false); }
    void OnDestroy() override
    {
        if (m_targetToReparent) World::Current().Destroy(m_targetToReparent->Owner());
    }
    void SetTargetActive(bool isActive)
    {
        if (m_targetToReparent) m_targetToReparent->Owner().SetActive(isActive);
    }
    std::string m_uiNodeId;
    Ref<engine::Transform> m_targetToReparent, m_sortOrderTransform; // whose place among its siblings counts
    static const bool g_described;
};
const bool ReparentUnderUiNode::g_described = Describe<ReparentUnderUiNode>("ReparentUnderUiNode")
                                                  .Set<&ReparentUnderUiNode::m_uiNodeId>("node")
                                                  .Set<&ReparentUnderUiNode::m_targetToReparent>("target")
                                                  .Set<&ReparentUnderUiNode::m_sortOrderTransform>("order_of");

// Moves a little against the way in which the device is turned.
class OffsetWithDeviceTilt : public engine::Component {
    void Awake() override { m_baseOffset = GetTransform().LocalPosition(); }
    void Update() override
    {
        const Vector2 rate = engine::Input::Instance().TurnRate();
        const Vector3 now = GetTransform().LocalPosition();
        const auto moved = [](float place, float turn, float base, float most, float tilt) {
            return std::clamp(tilt != 0 ? place + turn * most / tilt : place, base - std::abs(most), base + std::abs(most));
        };
        const Vector3 wanted{moved(now.x, -rate.y, m_baseOffset.x, m_maxOffset.x, m_maxTilt.x),
                             moved(now.y, rate.x, m_baseOffset.y, m_maxOffset.y, m_maxTilt.y), now.z};
        if (wanted != now) GetTransform().SetLocalPosition((wanted + now) / 2);
    }
    Vector2 m_maxOffset, m_maxTilt;
    Vector3 m_baseOffset;
    static const bool g_described;
};
const bool OffsetWithDeviceTilt::g_described = Describe<OffsetWithDeviceTilt>("OffsetWithDeviceTilt")
                                                   .Set<&OffsetWithDeviceTilt::m_maxOffset>("offset")
                                                   .Set<&OffsetWithDeviceTilt::m_maxTilt>("tilt");

class RetiredOffset : public engine::Component {
    void Awake() override { Debug::LogError(GetType().Name() + " is replaced by UISafeArea", this); }
    static const bool g_described;
};
const bool RetiredOffset::g_described = Describe<RetiredOffset>("RetiredOffset");
class UIOffsetForNotch : public RetiredOffset {
    static const bool g_described;
};
const bool UIOffsetForNotch::g_described = Describe<UIOffsetForNotch>("UIOffsetForNotch");
class UIOffsetForSoftwareHomeBar : public RetiredOffset {
    static const bool g_described;
};
const bool UIOffsetForSoftwareHomeBar::g_described = Describe<UIOffsetForSoftwareHomeBar>("UIOffsetForSoftwareHomeBar");

namespace ZT {

// Rides along the edge of a filled image.
class FilledSpriteThumb : public engine::Component {
    void Awake() override
    {
        if (!m_filledImage && Owner().Parent()) m_filledImage = Owner().Parent()->GetAbove<engine::Image>();
        if (m_filledImage && m_filledImage->GetImageType() != engine::eImageType::Filled)
            Debug::LogError("The image of a FilledSpriteThumb is not of the filled type", this);
        Update();
    }
    void Update() override
    {
        if (!m_filledImage) return;
        const float amount = m_filledImage->FillAmount();
        const float fill = std::clamp(m_reverseFill ? 1 - amount : amount, m_minFill, std::max(m_minFill, m_maxFill));
        if (std::exchange(m_fill, fill) == fill) return;
        RectTransform& rect = RectTransform::Of(*this);
        const Vector2 anchor{fill, rect.AnchorMax().y};
        rect.SetAnchors(anchor, anchor);
    }
    Ref<engine::Image> m_filledImage; // the nearest one above unless set
    bool m_reverseFill = false;
    float m_minFill = 0, m_maxFill = 1, m_fill = -1;
    static const bool g_described;
};
const bool FilledSpriteThumb::g_described = Describe<FilledSpriteThumb>("ZT.FilledSpriteThumb")
                                                .Set<&FilledSpriteThumb::m_filledImage>("image")
                                                .Set<&FilledSpriteThumb::m_reverseFill>("reverse")
                                                .Set<&FilledSpriteThumb::m_minFill>("min")
                                                .Set<&FilledSpriteThumb::m_maxFill>("max");

class SetAbsolutePositionOnEnable : public engine::Component {
    void OnEnable() override { m_local ? GetTransform().SetLocalPosition(m_position) : GetTransform().SetPosition(m_position); }
    Vector3 m_position;
    bool m_local = true;
    static const bool g_described;
};
const bool SetAbsolutePositionOnEnable::g_described = Describe<SetAbsolutePositionOnEnable>("ZT.SetAbsolutePositionOnEnable")
                                                          .Set<&SetAbsolutePositionOnEnable::m_position>("position")
                                                          .Set<&SetAbsolutePositionOnEnable::m_local>("local");

class ZeroScaleOnEnable : public engine::Component {
    void OnEnable() override { GetTransform().SetLocalScale({0, 0, 0}); }
    static const bool g_described;
};
const bool ZeroScaleOnEnable::g_described = Describe<ZeroScaleOnEnable>("ZT.ZeroScaleOnEnable");

// Shows something for a while, some time after each enabling.
class ActivateSceneObjectForTime : public engine::Component {
    void Awake() override { m_target->SetActive(false); }
    void OnEnable() override { StartTask(Show()); }
    engine::Task Show()
    {
        m_target->SetActive(false);
        co_await engine::Seconds(double(m_delay));
        m_target->SetActive(true);
        co_await engine::Seconds(double(m_activeTime));
        m_target->SetActive(false);
    }
    Ref<SceneObject> m_target;
    float m_delay = 0, m_activeTime = 0; // seconds
    static const bool g_described;
};
const bool ActivateSceneObjectForTime::g_described = Describe<ActivateSceneObjectForTime>("ZT.ActivateSceneObjectForTime")
                                                         .Set<&ActivateSceneObjectForTime::m_target>("target")
                                                         .Set<&ActivateSceneObjectForTime::m_delay>("delay")
                                                         .Set<&ActivateSceneObjectForTime::m_activeTime>("time");

class ActivateChildSceneObjects : public engine::GraphAction {
    void OnEnter() override
    {
        if (m_owner) SceneObjectUtils::ActivateChildren(*m_owner, m_activate);
        Finish();
    }
    Ref<SceneObject> m_owner = Owner();
    bool m_activate = true;
    static const bool g_described;
};
const bool ActivateChildSceneObjects::g_described = Describe<ActivateChildSceneObjects>("ZT.ActivateChildSceneObjects")
                                                        .Set<&ActivateChildSceneObjects::m_owner>("object")
                                                        .Set<&ActivateChildSceneObjects::m_activate>("active");

// The group begins with none on.
class SwitchOffToggleGroupOnEnable : public engine::Component {
    void OnEnable() override
    {
        for (const Ref<engine::Toggle>& toggle : Get<engine::ToggleGroup>()->Members())
            if (toggle) toggle->SetOn(false);
    }
    static const bool g_described;
};
const bool SwitchOffToggleGroupOnEnable::g_described = Describe<SwitchOffToggleGroupOnEnable>("ZT.SwitchOffToggleGroupOnEnable");

}
