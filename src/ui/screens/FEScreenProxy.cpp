#include "ui/screens/FEScreenProxy.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "ui/screens/FEScreenManager.h"

namespace ZT {

using engine::Ref;
using engine::SceneObject;
using engine::World;

static const std::string SUFFIX = "Proxy"; // of a proxy whose screen is loaded

void FEScreenProxy::LoadAll(const std::vector<Ref<FEScreenProxy>>& proxies)
{
    for (const Ref<FEScreenProxy>& proxy : proxies)
        if (proxy && !proxy->HasLoaded()) proxy->ForceScreenLoad();
}

std::string FEScreenProxy::TemplatePath() const { return m_resourcePath.empty() ? Name() : m_resourcePath + "/" + Name(); }
void FEScreenProxy::ReadTemplate() const { World::Current().FindTemplate(TemplatePath()); }

Ref<FEScreen> FEScreenProxy::LoadScreen()
{
    if (std::exchange(m_loaded, true)) return m_screen; // none while it is being loaded
    LoadAll(m_dependencies);
    const std::string name = Name();
    World& world = World::Current();
    const SceneObject* original = world.FindTemplate(TemplatePath());
    if (!original) {
        Debug::LogErrorFormat("Couldn't load screen {}/{}", m_resourcePath, name);
        m_loaded = false;
        return {};
    }
    Owner().SetName(name + SUFFIX); // the name now belongs to the screen
    const Ref<SceneObject> parent = Owner().Parent();
    SceneObject& object = world.Instantiate(*original, parent);
    object.SetName(name);
    if (!parent) world.MoveToScene(object, *Owner().GetScene());
    m_screen = object.Get<FEScreen>();
    m_screen->GetTransform().SetLocalScale({1, 1, 1});
    for (const Ref<FELayer>& layer : object.GetAllBelow<FELayer>(true)) layer->Init();
    FEScreenManager& manager = *FEScreenManager::Instance();
    manager.RegisterScreen(*m_screen);
    constexpr int FRAMES_TO_SETTLE = 2;
    manager.SetMinFrameForTransitionIn(world.Frame() + FRAMES_TO_SETTLE);
    return m_screen;
}

Ref<FEScreen> FEScreenProxy::ForceScreenLoad()
{
    const Ref<FEScreen> screen = LoadScreen();
    if (screen) World::Current().Destroy(Owner());
    return screen;
}

void FEScreenProxy::OnTransitionAwayFromScreenFinished() { World::Current().Destroy(Owner()); }

void FEScreenReturnToProxy::Awake()
{
    const Ref<FEScreenManager> manager = FEScreenManager::Instance();
    if (!manager) return;
    const Ref<FEScreenProxy> proxy = SceneObjectUtils::GetChildComponent<FEScreenProxy>(manager->Owner(), Name() + SUFFIX);
    if (proxy) m_resourcePath = proxy->ResourcePath();
}

void FEScreenReturnToProxy::OnTransitionAwayFromScreenFinished()
{
    World& world = World::Current();
    SceneObject& object = world.Create(Name(), Owner().Parent());
    object.SetLayer(Owner().Layer());
    FEScreenProxy& proxy = object.Add<FEScreenProxy>();
    if (!m_resourcePath.empty()) proxy.SetResourcePath(m_resourcePath);
    world.Destroy(Owner());
}

const bool FEScreenProxy::g_described = engine::Describe<FEScreenProxy>("ZT.FEScreenProxy")
                                            .Set<&FEScreenProxy::m_resourcePath>("folder")
                                            .Set<&FEScreenProxy::m_dependencies>("needs")
                                            .On<&FEScreenProxy::OnTransitionToScreenStarted>("OnTransitionToScreenStarted")
                                            .On<&FEScreenProxy::OnTransitionAwayFromScreenFinished>("OnTransitionAwayFromScreenFinished")
                                            .Requires<FEScreen>();

const bool FEScreenProxyDependency::g_described =
    engine::Describe<FEScreenProxyDependency>("ZT.FEScreenProxyDependency").Set<&FEScreenProxyDependency::m_dependencies>("needs");

const bool FEScreenReturnToProxy::g_described =
    engine::Describe<FEScreenReturnToProxy>("ZT.FEScreenReturnToProxy")
        .On<&FEScreenReturnToProxy::OnTransitionAwayFromScreenFinished>("OnTransitionAwayFromScreenFinished");

}
