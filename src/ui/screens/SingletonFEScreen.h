#pragma once
// The base of a screen's own class. The screen is loaded when its instance is first asked for; its object is named like the class.
//
//     class HeroCardScreen : public ZT::SingletonFEScreen<HeroCardScreen> {
//     public:
//         static constexpr const char* OPENED_BY = "ON_HERO_CARD"; // the flow event that leads to it
//         void Init(HeroPtr hero);                                 // whom it is about
//     };
//     HeroCardScreen::Open(hero);
//
// What the screen shows goes to m_dd, the dictionary on its object. A class with an Awake of its own calls the base's first. Without such a
// screen there is no instance, and using it throws.
#include "engine/core/Type.h"
#include "engine/core/WorldLocal.h"
#include <string_view>

namespace ZT {

class Variables;
engine::Ref<Variables> DictionaryBeside(const engine::Component& screen);
void LoadScreenOf(const engine::Type& type);
void ReportMissingScreen(const engine::Type& type);
void LeadToScreen(std::string_view event, std::string_view stack);

template <class T> class SingletonFEScreen : public engine::Component {
public:
    static engine::Ref<T> Instance()
    {
        if (!*g_instance) LoadScreenOf(engine::Type::Of<T>());
        return *g_instance;
    }
    static engine::Ref<T> Loaded() { return *g_instance; } // none while the screen isn't loaded

    // Each hands the screen the arguments of its Init, or InitScreen, and sends the event that leads to it.
    template <class... Args> static void Open(Args&&... args) { OpenOn("", std::forward<Args>(args)...); }
    template <class... Args> static void OpenOn(std::string_view stack, Args&&... args)
    {
        HandOver(std::forward<Args>(args)...);
        LeadToScreen(T::OPENED_BY, stack);
    }
    template <class... Args> static void OpenBy(std::string_view event, Args&&... args) // where another event leads there
    {
        HandOver(std::forward<Args>(args)...);
        LeadToScreen(event, "");
    }

    void Awake() override
    {
        *g_instance = static_cast<T*>(this);
        m_dd = DictionaryBeside(*this);
    }

protected:
    engine::Ref<Variables> m_dd;

private:
    template <class... Args> static void HandOver(Args&&... args)
    {
        if constexpr (requires(T& screen) { screen.InitScreen(std::forward<Args>(args)...); })
            Instance()->InitScreen(std::forward<Args>(args)...);
        else
            Instance()->Init(std::forward<Args>(args)...);
    }
    static inline const engine::WorldLocal<engine::Ref<T>> g_instance;
};

// The same, and a missing screen is an error of its own.
template <class T> class ScreenSceneSingleton : public SingletonFEScreen<T> {
public:
    static engine::Ref<T> Instance()
    {
        const engine::Ref<T> instance = SingletonFEScreen<T>::Instance();
        if (!instance) ReportMissingScreen(engine::Type::Of<T>());
        return instance;
    }
};

}
