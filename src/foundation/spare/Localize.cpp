/*
 * Puts the text of a key on the label beside it, first in Start and then at each later enabling.
 */
#include "foundation/spare/Localize.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/text/Localization.h"

namespace ZT {

void Localize::value(const std::string& text)
{
    if (const auto label = Get<engine::Label>(); label && !text.empty()) label->SetText(text);
}

void Localize::OnLocalize()
{
    // The label's key is taken once and kept, so a later change of it there has no effect here.
    if (const auto label = Get<engine::Label>(); label && key.empty()) key = label->Key();
    if (!key.empty()) value(Localization::Get(key));
}

void Localize::OnEnable()
{
    if (mStarted) OnLocalize();
}

void Localize::Start()
{
    mStarted = true;
    OnLocalize();
}

const bool Localize::g_described =
    engine::Describe<Localize>("ZT.Localize").Set<&Localize::key>("key").On<&Localize::OnLocalize>("OnLocalize");

}
