#pragma once
// Stands for a screen that isn't loaded: an object with the screen's name below the manager. Whoever first looks the screen up gets the
// real one, made from its template.
//
//     <object name="HeroCardScreen" rect="stretch"> <ZT.FEScreenProxy/> </object>
#include "engine/core/Component.h"
#include <string>
#include <vector>

namespace ZT {

class FEScreen;

class FEScreenProxy : public engine::Component {
public:
    engine::Ref<FEScreen> LoadScreen();      // none when the template is missing: then the proxy stays as it was
    engine::Ref<FEScreen> ForceScreenLoad(); // and ends the proxy
    void ReadTemplate() const;               // so that the screen is loaded sooner
    bool HasLoaded() const { return m_loaded; }
    const std::string& ResourcePath() const { return m_resourcePath; }
    void SetResourcePath(std::string path) { m_resourcePath = std::move(path); }
    static void LoadAll(const std::vector<engine::Ref<FEScreenProxy>>& proxies); // those that are not loaded yet

private:
    std::string TemplatePath() const;
    void OnTransitionToScreenStarted() { LoadScreen(); }
    void OnTransitionAwayFromScreenFinished();
    std::string m_resourcePath = "Frontend/Screens"; // the folder of its template
    std::vector<engine::Ref<FEScreenProxy>> m_dependencies;
    bool m_loaded = false; // or being loaded
    engine::Ref<FEScreen> m_screen;
    static const bool g_described;
};

// On a screen or a proxy: other screens that are loaded whenever this one is looked up.
class FEScreenProxyDependency : public engine::Component {
public:
    void LoadDependencies() { FEScreenProxy::LoadAll(m_dependencies); }

private:
    std::vector<engine::Ref<FEScreenProxy>> m_dependencies;
    static const bool g_described;
};

// On a screen's template: the screen gives way to a proxy when it is left, and frees its memory.
class FEScreenReturnToProxy : public engine::Component {
public:
    void Awake() override;

private:
    void OnTransitionAwayFromScreenFinished();
    std::string m_resourcePath; // learnt from the proxy
    static const bool g_described;
};

}
