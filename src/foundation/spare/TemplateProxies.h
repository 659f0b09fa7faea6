#pragma once
// Placeholders for templates, used while content is prepared: each is replaced by, or takes parts from, copies of the template it names.
#include "engine/core/SceneObject.h"
#include <string>
#include <string_view>

namespace ZT {

class TemplateProxy : public engine::Component {
public:
    void SetAssetPathID(std::string_view path); // keeps the template's name, too
    int32_t GetAssetPathID() const { return m_assetPathID; }
    const std::string& GetTemplateName() const { return m_templateName; }
    void ApplyTemplate(); // a copy takes the place of the whole object, which ends

private:
    engine::Ref<engine::SceneObject> m_template;
    bool m_overwriteName = true; // the copy is called after the template
    int32_t m_assetPathID = -1;
    std::string m_templateName;
    static const bool g_described;
};

// One that was left in a running scene is reported and gives way to its template.
class ProxiedEditorSceneObject : public engine::Component {
    void Awake() override;
    engine::Ref<engine::SceneObject> m_template;
    static const bool g_described;
};

// Takes the template's mesh and materials.
class ReferencedModel : public engine::Component {
public:
    void Apply();

private:
    engine::Ref<engine::SceneObject> m_modelTemplate;
    static const bool g_described;
};

// Takes copies of the template's children, in the place of its own with the same names.
class ReferencedChildren : public engine::Component {
public:
    void Apply();

private:
    engine::Ref<engine::SceneObject> m_parentTemplate;
    static const bool g_described;
};

}
