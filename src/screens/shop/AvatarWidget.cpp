#include "screens/shop/AvatarWidget.h"
#include "engine/core/Describe.h"
#include "engine/ui/graphics/Image.h"

void AvatarWidget::SetId(int id)
{
    const auto image = Get<engine::Image>();
    if (!image || (m_initialised && id == m_avatarId)) return;
    if (!std::exchange(m_initialised, true)) m_default = image->GetSprite();
    m_avatarId = id;
    std::shared_ptr<engine::Sprite> sprite;
    if (id < NO_AVATAR) sprite = engine::Assets::Load<engine::Sprite>(fmt::format("Textures/Avatars/avatar_{:02}", -int64_t(id)));
    image->SetSprite(sprite ? sprite : m_default);
}

const bool AvatarWidget::g_described = engine::Describe<AvatarWidget>("AvatarWidget");
