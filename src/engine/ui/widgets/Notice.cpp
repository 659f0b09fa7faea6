#include "engine/ui/widgets/Notice.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/graphics/Label.h"

namespace engine {

static constexpr float LONGEST = 6, FOR_A_LETTER = 0.06f, FADE = 0.2f; // seconds, whatever the game's own time does
static constexpr double UNTIL_SEEN = 0.8;                              // who pressed earlier was busy with something else
static const WorldLocal<Ref<SceneObject>> g_shown;

void Notice::Show(std::string text, const std::string& look)
{
    World& world = World::Current();
    if (SceneObject* before = *g_shown) world.DestroyNow(*before);
    SceneObject& object = world.Instantiate(look);
    *g_shown = &object;
    world.KeepThroughLoads(object);
    const Ref<Notice> notice = object.Get<Notice>();
    notice->m_length = std::clamp(FOR_A_LETTER * float(text.size()), notice->m_length, LONGEST);
    notice->m_label->SetText(std::move(text));
    notice->m_start = world.GetClock().UnscaledTime();
    notice->Update();
}

bool Notice::IsShown() { return bool(*g_shown); }

void Notice::Update()
{
    const double now = World::Current().GetClock().UnscaledTime();
    if (Input::Instance().WentDown(eMouse::Left) && now > m_start + UNTIL_SEEN) {
        m_isAnswered = true;
        m_start = std::min(m_start, now - double(m_length - FADE));
    }
    const auto age = float(now - m_start);
    Get<CanvasGroup>()->SetAlpha(std::clamp((m_length - age) / FADE, 0.0f, 1.0f));
    if (age >= m_length + (m_isAnswered ? 0 : m_late)) World::Current().Destroy(Owner());
}

const bool Notice::g_described =
    Describe<Notice>("Notice").Set<&Notice::m_label>("label").Set<&Notice::m_length>("length").Set<&Notice::m_late>("late");

}
