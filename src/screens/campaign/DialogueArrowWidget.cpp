#include "screens/campaign/DialogueArrowWidget.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "ui/dd/Variables.h"
#include "ui/UiUtils.h"

using engine::RectTransform, engine::Vector2;

void DialogueArrowWidget::Show(engine::Ref<RectTransform> target, const std::string& character, const std::string& text, bool showBelow)
{
    if (!target) return Debug::LogError("Null target for DialogueArrowWidget", this);
    m_target = target;
    m_showBelow = showBelow;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("character", character);
    dd.SetVariable("text", text);
    Refresh();
    Owner().SetActive(true);
}

void DialogueArrowWidget::Refresh()
{
    m_lastWorldPos = m_target->Position();
    m_lastWorldScale = m_target->LossyScale();
    RectTransform& rect = RectTransform::Of(*this);
    const RectTransform& parent = *rect.ParentRect();
    const engine::Rect place = ZT::UiUtils::ShareOf(parent, *m_target);
    const Vector2 size = parent.Size(), edge{0.5f, m_showBelow ? 1.0f : 0.0f};
    rect.SetPivot(edge);
    rect.SetAnchoredPosition({0, ((m_showBelow ? place.y : place.YMax()) - 0.5f) * size.y});
    m_arrow->SetAnchors(edge, edge);
    m_arrow->SetAnchoredPosition({(place.Centre().x - 0.5f) * size.x, 0});
    m_arrow->SetLocalScale({1, m_showBelow ? 1.0f : -1.0f, 1});
}

void DialogueArrowWidget::Hide() { Owner().SetActive(false); }
bool DialogueArrowWidget::IsShowing() const { return Owner().IsActiveSelf(); }

void DialogueArrowWidget::LateUpdate()
{
    if (m_target && (m_target->Position() != m_lastWorldPos || m_target->LossyScale() != m_lastWorldScale)) Refresh();
}

const bool DialogueArrowWidget::g_described = engine::Describe<DialogueArrowWidget>("DialogueArrowWidget")
                                                  .Set<&DialogueArrowWidget::m_arrow>("arrow")
                                                  .On<&DialogueArrowWidget::Hide>("Hide")
                                                  .Requires<ZT::Variables>();
