#include "screens/account/AvatarWidget.h"
#include "engine/core/Describe.h"
#include "engine/ui/graphics/Image.h"
#include "screens/account/AvatarManager.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/textures/TextureManager.h"

using engine::Sprite;

void AvatarWidget::KeepDefault()
{
    if (!std::exchange(m_initialised, true)) m_defaultSprite = Get<engine::Image>()->GetSprite();
}

void AvatarWidget::Init(int avatarId, const std::string& avatarType)
{
    KeepDefault();
    m_avatarId = avatarId;
    m_avatarType = avatarType.empty() ? m_defaultType : avatarType;
    m_texName = avatarId == NO_AVATAR ? "" : AvatarManager::GetTexName(m_avatarType, avatarId);
    if (m_texName.empty()) return ShowTexture(nullptr);
    if (avatarId < 0) return ShowTexture(engine::Assets::Load<engine::Texture>("Textures/" + m_texName)); // it came with the game
    if (m_loadingState) m_loadingState->SetActive(true);
    if (const auto avatars = AvatarManager::Instance()) avatars->LoadAvatar(m_avatarType, avatarId, {this, &AvatarWidget::OnTextureLoaded});
}

void AvatarWidget::OnTextureLoaded(const std::string& texName, const std::shared_ptr<engine::Texture>& texture)
{
    if (texName == m_texName) ShowTexture(texture);
}

void AvatarWidget::ShowTexture(const std::shared_ptr<engine::Texture>& texture)
{
    if (m_loadingState) m_loadingState->SetActive(false);
    Get<engine::Image>()->SetSprite(texture ? std::make_shared<Sprite>(texture) : m_defaultSprite);
}

void AvatarWidget::OnEnable()
{
    TextureManager::TextureUnloaded->Add({this, &AvatarWidget::OnTextureUnloaded});
    Init(m_avatarId, m_avatarType);
}

void AvatarWidget::OnDisable()
{
    TextureManager::TextureUnloaded->Remove({this, &AvatarWidget::OnTextureUnloaded});
    Init(NO_AVATAR, m_defaultType); // whoever shows the object again says who it is
}

void AvatarWidget::OnTextureUnloaded(const std::string& texName)
{
    if (texName == m_texName) Init(m_avatarId, m_avatarType);
}

const bool AvatarWidget::g_described =
    engine::Describe<AvatarWidget>("AvatarWidget").Set<&AvatarWidget::m_defaultType>("type").Set<&AvatarWidget::m_loadingState>("loading");

class DD_SetAvatar : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const engine::Value& value) override
    {
        m_avatarId = value.IsNull() ? AvatarWidget::NO_AVATAR : value.ToInt32();
        Owner().GetOrAdd<AvatarWidget>().SetId(AvatarWidget::NO_AVATAR); // so that the same one is loaded anew
        Show();
    }
    void OnEnable() override { Show(); }
    void Show()
    {
        if (m_avatarId != AvatarWidget::NO_AVATAR) Owner().GetOrAdd<AvatarWidget>().SetId(m_avatarId);
    }
    int m_avatarId = AvatarWidget::NO_AVATAR;
    static const bool g_described;
};
const bool DD_SetAvatar::g_described = engine::Describe<DD_SetAvatar>("DD_SetAvatar");
