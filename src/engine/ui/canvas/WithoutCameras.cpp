// Stands in while the program has no cameras yet.
#include "engine/picture/Camera.h"
#include "engine/picture/Visible.h"

namespace engine {

[[gnu::weak]] Ray Camera::ScreenToRay(Vector2) const { return {}; }
[[gnu::weak]] Vector3 Camera::WorldToScreen(Vector3) const { return {}; }
[[gnu::weak]] Ref<Camera> Camera::Main() { return {}; }
[[gnu::weak]] void Visible::Hide() {}
[[gnu::weak]] void Visible::Show() {}

}
