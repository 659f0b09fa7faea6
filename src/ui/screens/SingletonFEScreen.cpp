#include "ui/screens/SingletonFEScreen.h"
#include "foundation/Debug.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

namespace ZT {

engine::Ref<Variables> DictionaryBeside(const engine::Component& screen) { return screen.Get<Variables>(); }

void LoadScreenOf(const engine::Type& type)
{
    if (FEScreenManager::Instance()) FEScreenManager::Instance()->ForceLoadScreenProxy(type.Name());
}

void ReportMissingScreen(const engine::Type& type) { Debug::LogErrorFormat("No {} instance", type.Name()); }

void LeadToScreen(std::string_view event, std::string_view stack) { SendFlowEvent(event, stack); }

}
