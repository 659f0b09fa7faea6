#include "mission/hud/BuffIconWidget.h"
#include "engine/core/Describe.h"
#include "ui/dd/UIDataDictionary.h"

void BuffIconWidget::OnInitItem(const engine::Value& data)
{
    Get<ZT::UIDataDictionary>()->SetVariable("icon", data.IsText() ? data : engine::Value());
}

const bool BuffIconWidget::g_described = engine::Describe<BuffIconWidget>("BuffIconWidget");
