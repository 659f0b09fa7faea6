#include "screens/shop/VIPWidget.h"
#include "engine/core/Describe.h"

const bool VIPWidget::g_described = engine::Describe<VIPWidget>("VIPWidget");
