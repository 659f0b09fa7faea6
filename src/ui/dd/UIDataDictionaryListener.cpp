#include "ui/dd/UIDataDictionaryListener.h"
#include "engine/core/Describe.h"
#include "foundation/Assert.h"
#include "foundation/scene/GlobalSceneObjectDictionary.h"
#include "ui/dd/Variables.h"

namespace ZT {

void UIDataDictionaryListener::FindDictionary()
{
    if (m_dataDictionaryKey.empty()) {
        m_dataDictionary = GetAbove<Variables>();
    } else if (const auto registry = GlobalSceneObjectDictionary::Instance()) {
        const auto object = registry->Get(m_dataDictionaryKey, false);
        if (object) m_dataDictionary = object->Get<Variables>();
    }
}

void UIDataDictionaryListener::Awake()
{
    if (!m_dataDictionary) FindDictionary();
    if (m_dataDictionary) {
        if (!m_dataDictionary->IsLinked(*this)) m_dataDictionary->LinkListener(*this);
        return;
    }
    Assert::Test(false, fmt::format("No linked DataDictionary in scene {}", engine::World::Current().ActiveScene().Name()), &Owner());
}

void UIDataDictionaryListener::OnDestroy()
{
    if (m_dataDictionary) m_dataDictionary->UnlinkListener(*this);
}

const bool UIDataDictionaryListener::g_described = engine::Describe<UIDataDictionaryListener>("ZT.UIDataDictionaryListener")
                                                       .Set<&UIDataDictionaryListener::m_variableName>("variable")
                                                       .Set<&UIDataDictionaryListener::m_dataDictionary>("dictionary")
                                                       .Set<&UIDataDictionaryListener::m_dataDictionaryKey>("key");

}
