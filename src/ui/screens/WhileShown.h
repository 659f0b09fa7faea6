#pragma once
// What a screen's class, or something on a layer, hears while it shows. It ends by itself when the way out begins:
//
//     ZT::WhileShown(this, PlayerData::GetResources()->m_resourcesUpdatedEvent, &TopBar::Populate);
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include <optional>

namespace ZT {

// From one way in to the next way out. What is tied to its life ends with it.
class Visit {
public:
    const engine::Object* Life()
    {
        if (!m_life) m_life.emplace();
        return &*m_life;
    }
    void End() { m_life.reset(); }

private:
    std::optional<engine::Object> m_life;
};

Visit& VisitOf(const engine::Component& component); // of the nearest screen or layer

template <class T, class M, class... Args> void WhileShown(T* component, engine::Event<Args...>& event, void (M::*method)(Args...))
{
    event.Add(VisitOf(*component).Life(), [component = engine::Ref<T>(component), method](Args... args) {
        if (component) (component.Get()->*method)(static_cast<Args>(args)...);
    });
}

}
