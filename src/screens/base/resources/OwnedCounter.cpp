#include "screens/base/resources/OwnedCounter.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/Image.h"
#include "player/PlayerResources.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"
#include <numbers>

using engine::Vector3, engine::World;

static constexpr int MOST_ICONS = 8;
static constexpr float BURST = 0.14f, FLIGHT = 0.36f, BETWEEN = 0.03f; // seconds

static void Sound(const char* id)
{
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound(id);
}

void OwnedCounter::Refresh()
{
    if (m_isOnTheWay) return;
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("type", engine::EnumText(m_resource));
    dd.SetVariable("owned", PlayerData::GetResources()->GetResource(m_resource));
}

void OwnedCounter::Collect(const engine::Transform& from, eResourceType resource, int amount)
{
    if (std::exchange(m_resource, resource) != resource) {
        Get<ZT::Variables>()->SetVariable("owned", {}); // nobody counts from cash to keys
        m_isOnTheWay = false;
        Refresh();
    }
    if (IsRunning()) StartTask(Fly(from.Position(), std::clamp(amount, 1, MOST_ICONS)));
}

void OwnedCounter::OnDisable()
{
    ResourceView::OnDisable();
    m_isOnTheWay = false;
    for (const auto& icon : std::exchange(m_icons, {}))
        if (icon) World::Current().Destroy(*icon);
}

// They burst apart, and then fly on bows, slowly at first.
engine::Task OwnedCounter::Fly(Vector3 from, int count)
{
    m_isOnTheWay = true;
    const eResourceType resource = m_resource;
    const auto arrive = [&] {
        if (resource == m_resource && std::exchange(m_isOnTheWay, false)) Refresh();
    };
    Sound("collect_item");
    engine::SceneObject& layer = GetAbove<engine::Canvas>()->Owner();
    const auto picture = engine::Assets::Load<engine::Sprite>("Textures/ResourceIcons/" + engine::EnumText(resource));
    const float size = layer.GetTransform().LossyScale().x;
    std::vector<engine::Ref<engine::SceneObject>> icons;
    for (int i = 0; i < count; ++i) {
        icons.push_back(&World::Current().Instantiate("UI/Items/FlyingIcon", &layer));
        icons.back()->Find("Ball/Icon")->Get<engine::Image>()->SetSprite(picture);
        icons.back()->GetTransform().SetPosition(from);
        m_icons.push_back(icons.back());
    }
    const Vector3 target = GetTransform().Position();
    for (float time = 0; time < BURST + FLIGHT + BETWEEN * float(count - 1); time += World::Current().DeltaTime()) {
        for (int i = 0; i < count; ++i) {
            if (!icons[size_t(i)]) continue;
            const float own = time - BETWEEN * float(i), angle = 2.4f * float(i);
            const Vector3 apart = from + Vector3(std::cos(angle), std::sin(angle), 0) * 90 * size;
            const float way = std::clamp((own - BURST) / FLIGHT, 0.0f, 1.0f), burst = std::clamp(own / BURST, 0.0f, 1.0f);
            const Vector3 bow = Vector3(target.y - apart.y, apart.x - target.x, 0) * (0.12f * std::sin(way * std::numbers::pi_v<float>));
            icons[size_t(i)]->GetTransform().SetPosition(way > 0 ? engine::Lerp(apart, target, way * way) + bow
                                                                 : engine::Lerp(from, apart, burst * (2 - burst)));
            if (way < 1) continue;
            World::Current().Destroy(*icons[size_t(i)]);
            icons[size_t(i)] = {};
            Sound("coin");
            arrive();
        }
        co_await engine::NextFrame();
    }
    for (const auto& icon : icons)
        if (icon) World::Current().Destroy(*icon);
    arrive();
}

const bool OwnedCounter::g_described = engine::Describe<OwnedCounter>("OwnedCounter").Requires<ZT::Variables>();
