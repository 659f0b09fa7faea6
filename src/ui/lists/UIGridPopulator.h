#pragma once
// A list whose items all look the same.
//
//     <object name="Heroes"> <VerticalLayoutGroup/> <ZT.UIGridPopulator item="HeroRow"/> <use template="UI/Rows/HeroRow" name="HeroRow"/>
//     </object>
#include "ui/lists/UIBasePopulator.h"
#include <vector>

namespace ZT {

class UIGridPopulator : public UIBasePopulator {
public:
    void SetNumItems(int num); // makes more until there are so many
    void Clear();              // hides all

    void Awake() override;
    void Start() override;

protected:
    void PrePopulate() override;
    void DepopulateItem(engine::SceneObject& item) override { m_availablePool.emplace_back(&item); }
    engine::Ref<engine::SceneObject> PopulateItem(int index, const Value& data) override;

private:
    engine::Ref<engine::SceneObject> m_itemTemplate; // none: the children that are there are the items
    int m_maxItems = 20;
    bool m_dynamicSize = true; // more are made when they are needed
    std::vector<engine::Ref<engine::SceneObject>> m_items;
    std::vector<engine::Ref<engine::SceneObject>> m_availablePool;
    static const bool g_described;
};

}
