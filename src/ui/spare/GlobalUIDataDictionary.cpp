#include "ui/spare/GlobalUIDataDictionary.h"
#include "engine/core/Describe.h"
#include "foundation/scene/GlobalSceneObjectDictionary.h"

namespace ZT {

void GlobalUIDataDictionary::Awake()
{
    const auto registry = GlobalSceneObjectDictionary::Instance();
    if (!registry) return Debug::LogErrorCat("No registry for global data dictionary key: ", m_key);
    registry->Register(m_key, Owner());
}

void GlobalUIDataDictionary::OnDestroy()
{
    if (const auto registry = GlobalSceneObjectDictionary::Instance()) registry->Unregister(m_key);
}

const bool GlobalUIDataDictionary::g_described =
    engine::Describe<GlobalUIDataDictionary>("ZT.GlobalUIDataDictionary").Set<&GlobalUIDataDictionary::m_key>("key").Order(-800);

}
