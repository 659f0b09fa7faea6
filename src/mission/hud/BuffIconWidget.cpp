#include "mission/hud/BuffIconWidget.h"
#include "engine/core/Describe.h"
#include "ui/dd/Variables.h"

void BuffIconWidget::OnInitItem(const engine::Value& data)
{
    Get<ZT::Variables>()->SetVariable("icon", data.IsText() ? data : engine::Value());
}

const bool BuffIconWidget::g_described = engine::Describe<BuffIconWidget>("BuffIconWidget");
