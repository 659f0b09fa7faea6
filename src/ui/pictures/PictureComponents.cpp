// Components that decide what a graphic shows, or how it is drawn.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/MeshEffect.h"
#include "engine/ui/effects/ShadowEffect.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/graphics/RawImage.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/maths/MathUtils.h"

using engine::Assets, engine::Describe, engine::Graphic, engine::RectTransform, engine::Ref, engine::Vector2, engine::Vector3,
    engine::World;

// Shows what a camera sees, in the image's own size: a unit of the image is a unit of the world.
class RawImageCameraRenderTexture : public engine::Component {
    void Awake() override { Make(); }
    void Update() override
    {
        if (PixelSize() != m_texture->Size())
            Make();
        else if (m_camera && m_camera->GetTransform().LossyScale().y != m_scale)
            SizeCamera();
    }
    void OnDestroy() override
    {
        if (m_camera) m_camera->SetTarget(nullptr);
        if (m_texture) m_texture->Release();
    }
    Vector2 PixelSize() const
    {
        const Vector2 size = RectTransform::Of(*this).Size();
        return {std::max(1.0f, std::trunc(size.x)), std::max(1.0f, std::trunc(size.y))};
    }
    void Make()
    {
        const std::shared_ptr<engine::Texture> last = m_texture;
        m_texture = engine::Texture::CreateTarget(int(PixelSize().x), int(PixelSize().y));
        if (const auto image = Get<engine::RawImage>()) image->SetTexture(m_texture);
        if (m_camera) {
            m_camera->SetTarget(m_texture);
            SizeCamera();
        }
        if (last) last->Release();
    }
    void SizeCamera()
    {
        m_scale = m_camera->GetTransform().LossyScale().y;
        m_camera->SetOrthographicSize(RectTransform::Of(*this).Size().y * 0.5f * m_scale);
    }
    Ref<engine::Camera> m_camera;
    std::shared_ptr<engine::Texture> m_texture;
    float m_scale = 1;
    static const bool g_described;
};
const bool RawImageCameraRenderTexture::g_described =
    Describe<RawImageCameraRenderTexture>("RawImageCameraRenderTexture").Set<&RawImageCameraRenderTexture::m_camera>("camera");

// Holds its picture only while it is enabled.
class LoadTextureWhenScreenActive : public engine::Component {
    void OnEnable() override
    {
        if (const auto image = Get<engine::Image>()) {
            if (!image->GetSprite()) image->SetSprite(Assets::Load<engine::Sprite>(m_imagePath));
        } else if (const auto rawImage = Get<engine::RawImage>()) {
            if (!rawImage->GetTexture()) rawImage->SetTexture(Assets::Load<engine::Texture>(m_imagePath));
        } else if (std::exchange(m_showError, false)) {
            Debug::LogError(Name() + " has neither an image nor a raw image", this);
        }
    }
    void OnDisable() override
    {
        if (const auto image = Get<engine::Image>())
            image->SetSprite(nullptr);
        else if (const auto rawImage = Get<engine::RawImage>())
            rawImage->SetTexture(nullptr);
        if (!std::exchange(*g_willRelease, true)) // once for all that go with a screen
            World::Current().Post([] {
                *g_willRelease = false;
                Assets::ReleaseUnused();
            });
    }
    void TestLoad() { OnEnable(); }
    void TestClear()
    {
        if (const auto image = Get<engine::Image>()) image->SetSprite(nullptr);
        if (const auto rawImage = Get<engine::RawImage>()) rawImage->SetTexture(nullptr);
    }
    std::string m_imagePath;
    bool m_showError = true;
    static const engine::WorldLocal<bool> g_willRelease;
    static const bool g_described;
};
const engine::WorldLocal<bool> LoadTextureWhenScreenActive::g_willRelease;
const bool LoadTextureWhenScreenActive::g_described = Describe<LoadTextureWhenScreenActive>("LoadTextureWhenScreenActive")
                                                          .Set<&LoadTextureWhenScreenActive::m_imagePath>("path")
                                                          .On<&LoadTextureWhenScreenActive::TestLoad>("TestLoad")
                                                          .On<&LoadTextureWhenScreenActive::TestClear>("TestClear");

// Gives all graphics on its object and below one material.
class ChangeUIMaterial : public engine::Component {
    void Awake() override
    {
        for (const Ref<Graphic>& graphic : Owner().GetAllBelow<Graphic>(true)) graphic->SetMaterial(m_material);
    }
    std::shared_ptr<engine::Material> m_material;
    static const bool g_described;
};
const bool ChangeUIMaterial::g_described = Describe<ChangeUIMaterial>("ChangeUIMaterial").Set<&ChangeUIMaterial::m_material>("material");

// The shadow falls to the same side of the screen however its object is turned.
class UnrotatedShadow : public engine::Component {
    void Awake() override
    {
        m_shadow = Get<engine::ShadowEffect>();
        m_sourceOffset = m_shadow->Distance();
    }
    void Update() override
    {
        const engine::Quaternion rotation = GetTransform().Rotation();
        if (std::exchange(m_lastRotation, rotation) != rotation)
            m_shadow->SetDistance(Vector2(rotation.Inverse() * Vector3(m_sourceOffset)));
    }
    Ref<engine::ShadowEffect> m_shadow;
    Vector2 m_sourceOffset;
    engine::Quaternion m_lastRotation;
    static const bool g_described;
};
const bool UnrotatedShadow::g_described = Describe<UnrotatedShadow>("UnrotatedShadow");

namespace ZT {

// Narrows what it draws towards the bottom of the screen, as if the sides of the screen leaned inwards.
class ScreenSkewEffect : public engine::MeshEffect {
    bool DependsOnPlace() const override { return true; }
    void Modify(engine::UiMesh& mesh) override
    {
        const Vector2 screen = engine::Picture::Instance().Size();
        const float margin = std::tan(m_angle * std::numbers::pi_v<float> / 180) * screen.y;
        const engine::Matrix4 &toScreen = GetTransform().ToWorld(), fromScreen = toScreen.Inverse();
        for (engine::UiVertex& vertex : mesh.m_vertices) {
            Vector3 place = toScreen.Point(vertex.m_position);
            const float inset = engine::Lerp(margin, 0, MathUtils::InverseLerp(0, screen.y, place.y));
            place.x = engine::Lerp(inset, screen.x - inset, MathUtils::InverseLerp(0, screen.x, place.x));
            vertex.m_position = fromScreen.Point(place);
        }
    }
    float m_angle = 0; // degrees
    static const bool g_described;
};
const bool ScreenSkewEffect::g_described = Describe<ScreenSkewEffect>("ZT.ScreenSkewEffect").Set<&ScreenSkewEffect::m_angle>("angle");

class SetAlphaOnEnable : public engine::Component {
    void OnEnable() override
    {
        if (const auto group = Get<engine::CanvasGroup>())
            group->SetAlpha(m_alpha);
        else if (const auto graphic = Get<Graphic>())
            graphic->SetTintAlpha(m_alpha);
        else
            Assert::LogError("Nothing to set the alpha of on " + Name(), this);
    }
    float m_alpha = 0;
    static const bool g_described;
};
const bool SetAlphaOnEnable::g_described = Describe<SetAlphaOnEnable>("ZT.SetAlphaOnEnable").Set<&SetAlphaOnEnable::m_alpha>("alpha");

}
