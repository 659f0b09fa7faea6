/*
 * Describes the type so that content can set its name and an image to use before the object's own.
 */
#include "ui/pointer/TutorialMaskTarget.h"
#include "engine/core/Describe.h"

const bool TutorialMaskTarget::g_described = engine::Describe<TutorialMaskTarget>("TutorialMaskTarget")
                                                 .Set<&TutorialMaskTarget::m_name>("name")
                                                 .Set<&TutorialMaskTarget::m_overrideImage>("image");
