/*
 * Steps components that move by themselves. StartMoving lists one under its kind, and the list,
 * called in the Motion phase, steps it until its Step returns false.
 */
#include "engine/motion/Moving.h"
#include "engine/core/World.h"

namespace engine {

class MovingList {
public:
    MovingList()
    {
        World::Current().AddToFrame(ePhase::Motion, [this] { Step(World::Current().DeltaTime()); });
    }
    void Add(Moving& moving, const Component& owner, eMoving kind) { m_kinds[size_t(kind)].push_back(Ref<Moving>(&moving, &owner)); }

private:
    void Step(float seconds)
    {
        for (auto& kind : m_kinds) {
            for (size_t i = 0; i < kind.size(); ++i) { // by number: others may start meanwhile, and move in the same frame
                // Taken as a plain pointer, because a Step that adds to this list may move the
                // vector's storage.
                Moving* moving = kind[i];
                if (!moving || IsAtWork(*moving, seconds)) continue;
                moving->m_isListed = false;
                // Only emptied here; erasing waits until the loop is done, so that the indices
                // stay right.
                kind[i] = {};
            }
            std::erase_if(kind, [](const Ref<Moving>& moving) { return !moving; });
        }
    }
    static bool IsAtWork(Moving& moving, float seconds)
    {
        try {
            return moving.Step(seconds);
        } catch (...) {
            World::Current().Report("motion", std::current_exception());
            // A Step that throws counts as still at work and is tried again in the next frame.
            return true;
        }
    }
    std::array<std::vector<Ref<Moving>>, size_t(eMoving::NUM)> m_kinds;
};
static const WorldLocal<MovingList> g_moving;

void Moving::StartMoving(const Component& self, eMoving kind)
{
    if (!std::exchange(m_isListed, true)) g_moving->Add(*this, self, kind);
}

}
