#pragma once
// A row of tabs. The bound variable holds the name of the selected one: a click changes it, and whoever sets it selects a tab. A strip may
// slide under the selected tab, and tabs may carry badges.
//
//     <ZT.DD_DynamicTabList variable="tab" first="Tabs/Tab" strip="Tabs/Strip">
//       <tab name="heroes" text="TEXT_Heroes"/> <tab name="cars" text="TEXT_Cars"/> <selected target="." call="OnTab"/>
//     </ZT.DD_DynamicTabList>
//
// The first tab stands there with a dictionary of its own; the others are copies of it. Its dictionary gets "name", "selected",
// "pip_enabled", "pip_sprite" and "pip_num". Its button calls "OnTabClicked" with the tab.
#include "engine/core/BoundCall.h"
#include "engine/core/Event.h"
#include "engine/core/Transform.h"
#include "engine/picture/Sprite.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include <vector>

namespace ZT {

class DD_DynamicTabList : public UIDataDictionaryListener {
public:
    struct PipRule {
        std::string m_state;
        std::shared_ptr<engine::Sprite> m_sprite;
        static const bool g_described;
    };
    struct TabData {
        std::string m_name, m_textId;
        engine::Ref<engine::Transform> m_pipWidget;  // kept at the tab's upper left corner
        std::shared_ptr<engine::Sprite> m_pipSprite; // none: no badge
        int m_pipCount = 0;
        std::string m_pipVariable; // which variable drives the badge: as a count, or by the first rule for its state
        bool m_isCountVariable = false;
        std::vector<PipRule> m_pipRules;
        static const bool g_described;
    };
    engine::Event<const std::string&> m_onTabSelected; // by a click

    void SetTab(const std::string& name);
    void OnTabClicked(engine::Ref<engine::Transform> tabRoot);
    void SetTabPip(const std::string& tab, const std::shared_ptr<engine::Sprite>& sprite, int count);
    int CurrentTab() const { return m_currentTabIndex; } // -1: none of them

    void OnVariableUpdated(const engine::Value& value) override;
    void OnVariableUpdated(const std::string& variableName, const engine::Value& value); // of a badge
    void OnEnable() override;
    void Start() override;
    void Update() override;

private:
    engine::SceneObject& TabRoot(int index) const { return m_tabTemplate->Parent()->Child(size_t(index)); }
    void MakeTabs();
    void ShowPip(int index);
    void PlacePips();
    void SnapHighlight();
    void MoveHighlight();
    void SetHighlight(float x);

    engine::Ref<engine::SceneObject> m_tabTemplate;
    engine::Ref<engine::Transform> m_highlightStrip;
    std::vector<TabData> m_tabs;
    std::vector<engine::BoundCall> m_selectedCalls;
    int m_currentTabIndex = 0;
    bool m_settingVariable = false, m_isPopulated = false, m_firstUpdateSinceEnable = false;
    static constexpr double AT_REST = -1;
    float m_startHighlightPos = 0, m_targetHighlightPos = 0;
    double m_startHighlightTime = AT_REST;
    static const bool g_described;
};

}
