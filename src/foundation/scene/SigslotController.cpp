/*
 * Keeps a list of components for each signal name and calls the operation of that name on them.
 * Registering appends to a list, and sending goes through it with a Walk, whose position the list
 * knows, so that a removal during a delivery can correct it. The lists are kept apart from the
 * controller, but the static calls need one that has woken.
 */
#include "foundation/scene/SigslotController.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"

namespace ZT {

using engine::Component;

namespace {

struct Slots {
    std::vector<engine::Ref<Component>> m_slots;
    std::vector<size_t*> m_walks; // how far each running delivery is

    // Erasing pulls later slots down by one, so each walk already past the place steps back. With
    // next at 3, removing place 1 makes it 2, which is the same slot as before; removing place 3
    // changes nothing.
    void Remove(size_t place)
    {
        m_slots.erase(m_slots.begin() + ptrdiff_t(place));
        for (size_t* next : m_walks)
            if (place < *next) --*next;
    }
};

// One delivery: misses no slot when some are removed meanwhile.
class Walk {
public:
    // The list holds a pointer into this object, so it can't be copied. A signal sent from within
    // its own delivery nests its walk, and the inner one ends first, which is why the destructor
    // can simply take off the last entry.
    explicit Walk(Slots& signal) : m_signal(signal) { signal.m_walks.push_back(&m_next); }
    ~Walk() { m_signal.m_walks.pop_back(); }
    Walk(const Walk&) = delete;
    Component* Next() // none at the end
    {
        // The size is read each time, so a slot added during the delivery is reached as well.
        while (m_next < m_signal.m_slots.size()) {
            // Moves on before the slot is called. If slot 2 removes itself, next goes from 3 back
            // to 2, where its successor now is.
            if (Component* slot = m_signal.m_slots[m_next++]) return slot;
            // Drops a component that is gone. Remove also corrects this walk's own position, so
            // the loop continues with the slot that moved up.
            m_signal.Remove(m_next - 1);
        }
        return nullptr;
    }

private:
    Slots& m_signal;
    size_t m_next = 0;
};

struct Signals {
    std::unordered_map<std::string, Slots> m_signalsToSlots; // stay for good: a reference to one lasts
    engine::Ref<SigslotController> m_instance;
};
const engine::WorldLocal<Signals> g_signals;

Slots* FindSignal(const std::string& name)
{
    const auto found = g_signals->m_signalsToSlots.find(name);
    return found != g_signals->m_signalsToSlots.end() ? &found->second : nullptr;
}

}

engine::Ref<SigslotController> SigslotController::Instance() { return g_signals->m_instance; }
void SigslotController::Awake() { g_signals->m_instance = this; }

void SigslotController::RegisterSignal(const std::string& functionName, int maxSlots)
{
    // A known signal keeps its slots, and the new maxSlots has no effect.
    if (FindSignal(functionName)) return;
    auto& signals = g_signals->m_signalsToSlots;
    Assert::Test(signals.size() != MAX_NUM_SIGNALS, "Dictionary being resized by " + functionName);
    // The index creates the entry. The number only reserves room and sets no limit.
    signals[functionName].m_slots.reserve(size_t(maxSlots));
}

void SigslotController::RegisterSlot(Component& toObject, const std::string& functionName)
{
    if (!Instance()) {
        Debug::LogError("No Sigslot instance");
        return;
    }
    // Makes sure that the search on the next line finds an entry, as its result is used without a
    // test.
    Instance()->RegisterSignal(functionName, USUAL_SLOTS);
    auto& slots = FindSignal(functionName)->m_slots;
    Assert::TestFormat(std::ranges::count(slots, &toObject, &engine::Ref<Component>::Get) == 0, "Object already added to signal {} {}",
                       toObject.GetType().Name(), functionName);
    slots.push_back(&toObject);
}

void SigslotController::UnRegisterSlot(Component& toObject, const std::string& functionName)
{
    // Without a controller or such a signal there is nothing to remove, and that isn't reported.
    Slots* signal = Instance() ? FindSignal(functionName) : nullptr;
    if (!signal) return;
    const auto found = std::ranges::find(signal->m_slots, &toObject, &engine::Ref<Component>::Get);
    const bool isThere = found != signal->m_slots.end();
    Assert::TestFormat(isThere, "Object not added to signal {} {} {}", toObject.GetType().Name(), functionName, signal->m_slots.size());
    // Takes out one registration, the earliest. It must go through Remove, or running deliveries
    // would skip a slot.
    if (isThere) signal->Remove(size_t(found - signal->m_slots.begin()));
}

bool SigslotController::CheckSlotExists(const Component& toObject, const std::string& functionName) const
{
    const Slots* signal = FindSignal(functionName);
    return signal && std::ranges::count(signal->m_slots, &toObject, &engine::Ref<Component>::Get) > 0;
}

void SigslotController::SendSignal(const std::string& functionName, const engine::Value& argument)
{
    Slots* signal = FindSignal(functionName);
    if (!signal) return;
    Walk walk(*signal);
    // The delivery itself is the argument of the check, so removing the check would also remove
    // the call.
    while (Component* slot = walk.Next())
        Assert::TestFormat(slot->Call(functionName, argument), "Cant find method {} on {}", functionName, slot->GetType().Name());
}

const bool SigslotController::g_described = engine::Describe<SigslotController>("ZT.SigslotController");

}
