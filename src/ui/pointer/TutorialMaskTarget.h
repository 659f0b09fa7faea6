#pragma once
// Marks something that the tutorial can point at, by a name.
#include "engine/core/Component.h"
#include "engine/ui/graphics/Image.h"
#include <string>

class TutorialMaskTarget : public engine::Component {
public:
    std::string m_name;
    engine::Ref<engine::Image> Image() const { return m_overrideImage ? m_overrideImage : Get<engine::Image>(); } // whose shape lights up

private:
    engine::Ref<engine::Image> m_overrideImage;
    static const bool g_described;
};
