#include "foundation/spare/TemplateProxies.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/picture/MeshRenderer.h"
#include "foundation/codecs/FNV1a_32.h"
#include "foundation/Debug.h"

namespace ZT {

using engine::Ref;
using engine::SceneObject;
using engine::World;

void TemplateProxy::SetAssetPathID(std::string_view path)
{
    // Lower case makes paths that differ only in case share an id. Hashes above 0x7FFFFFFF are
    // kept as negative numbers.
    m_assetPathID = int32_t(FNV1a_32::GetHash(engine::LowerCase(std::string(path))));
    if (m_template) m_templateName = m_template->Name();
}

void TemplateProxy::ApplyTemplate()
{
    if (!m_template) return;
    SceneObject& object = Owner();
    // The old object must still stand here, since parent, order, place and name are read from it.
    SceneObject& copy = World::Current().Instantiate(*m_template, object.Parent());
    copy.SetSiblingIndex(object.SiblingIndex());
    copy.GetTransform().SetPosition(object.GetTransform().Position());
    copy.GetTransform().SetRotation(object.GetTransform().Rotation());
    copy.GetTransform().SetLocalScale(object.GetTransform().LocalScale());
    copy.SetStatic(object.IsStatic());
    // A template "Rock" gives "Rock_Proxy". Without the flag the old object's name stays.
    copy.SetName(m_overwriteName ? m_template->Name() + "_Proxy" : object.Name());
    // The copy gets a proxy with the same settings, so the template can be applied to it again
    // later.
    TemplateProxy& proxy = copy.Add<TemplateProxy>();
    proxy.m_template = m_template;
    proxy.m_overwriteName = m_overwriteName;
    proxy.m_assetPathID = m_assetPathID;
    proxy.m_templateName = m_templateName;
    // This comes last: the object owns this component, so no member may be touched afterwards.
    World::Current().DestroyNow(object);
}

void ProxiedEditorSceneObject::Awake()
{
    Debug::LogErrorCat("ProxiedEditorSceneObject found in-game. Make sure you disable the 'View Proxy Objects' setting in the 'Template "
                       "Proxy Editor' ",
                       Name());
    if (m_template)
        World::Current().Instantiate(*m_template, GetTransform().Position(), GetTransform().Rotation()).SetParent(Owner().Parent());
    // Happens without a template, too, so the placeholder goes in either case.
    World::Current().Destroy(Owner());
}

void ReferencedModel::Apply()
{
    const Ref<engine::MeshRenderer> model = m_modelTemplate ? m_modelTemplate->Get<engine::MeshRenderer>() : nullptr;
    // Leaves before anything is removed, so the object keeps its renderer when the template has
    // none to offer.
    if (!model) return;
    // Removed at once, so that the old renderer is gone before the new one is added.
    if (const Ref<engine::MeshRenderer> own = Get<engine::MeshRenderer>()) World::Current().DestroyNow(*own);
    engine::MeshRenderer& renderer = Owner().Add<engine::MeshRenderer>();
    renderer.SetMesh(model->SharedMesh());
    renderer.SetSharedMaterials(model->SharedMaterials());
}

void ReferencedChildren::Apply()
{
    if (!m_parentTemplate) return;
    // With own children A and B and template children B and C, A stays, B is replaced and C is
    // added.
    for (size_t i = 0; i < m_parentTemplate->ChildCount(); ++i) {
        const SceneObject& child = m_parentTemplate->Child(i);
        if (const Ref<SceneObject> own = Owner().Find(child.Name())) World::Current().DestroyNow(*own);
        World::Current().Instantiate(child, &Owner());
    }
}

const bool TemplateProxy::g_described = engine::Describe<TemplateProxy>("ZT.TemplateProxy")
                                            .Set<&TemplateProxy::m_template>("template")
                                            .Set<&TemplateProxy::m_overwriteName>("overwrite_name")
                                            .Set<&TemplateProxy::m_assetPathID>("asset_path_id")
                                            .Set<&TemplateProxy::m_templateName>("template_name");
const bool ProxiedEditorSceneObject::g_described =
    engine::Describe<ProxiedEditorSceneObject>("ZT.ProxiedEditorSceneObject").Set<&ProxiedEditorSceneObject::m_template>("template");
const bool ReferencedModel::g_described =
    engine::Describe<ReferencedModel>("ZT.ReferencedModel").Set<&ReferencedModel::m_modelTemplate>("template");
const bool ReferencedChildren::g_described =
    engine::Describe<ReferencedChildren>("ZT.ReferencedChildren").Set<&ReferencedChildren::m_parentTemplate>("template");

}
