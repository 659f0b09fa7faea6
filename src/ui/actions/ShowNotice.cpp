/*
 * Shows a localised notice from a graph: on entry it looks up the text by its id, hands it over
 * and finishes in the same call, without waiting for the notice to close.
 */
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"

namespace FsmActions {

// <FsmActions.ShowNotice text="TEXT_StoreInactive"/>
class ShowNotice : public engine::GraphAction {
    std::string m_textId;
    void OnEnter() override
    {
        engine::Notice::Show(ZT::Localization::Get(m_textId));
        Finish();
    }
    static const bool g_described;
};
const bool ShowNotice::g_described = engine::Describe<ShowNotice>("FsmActions.ShowNotice").Set<&ShowNotice::m_textId>("text");

}
