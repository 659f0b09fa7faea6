#pragma once
// A list with several kinds of items. The data tells which one shows it: by its "item_type", or by a function that the caller gives.
//
//     <ZT.UIMultiGridTypePopulator default="0"> <items type="hero" item="Hero"/> <items type="resource" item="Resource"/> </...>
#include "ui/lists/ItemTypes.h"
#include "ui/lists/UIBasePopulator.h"

namespace ZT {

class UIMultiGridTypePopulator : public UIBasePopulator, public ItemTypes {
public:
    void Init(); // makes the items to begin with, once
    void Clear() { PrePopulate(); }

    void Awake() override;

protected:
    GetTemplateIdDelegate DefaultDelegate() override { return ByVariable(); }
    void PrePopulate() override;
    void DepopulateItem(engine::SceneObject& item) override;
    engine::Ref<engine::SceneObject> PopulateItem(int index, const Value& data) override;

private:
    bool m_init = false;
    static const bool g_described;
};

}
