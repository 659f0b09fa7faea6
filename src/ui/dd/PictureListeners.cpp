// Listeners that show pictures, fills and colours.
#include "engine/core/BriefText.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/effects/GradientEffect.h"
#include "engine/ui/effects/OutlineEffect.h"
#include "engine/ui/graphics/Box.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/graphics/RawImage.h"
#include "engine/ui/layout/AspectRatioFitter.h"
#include "foundation/Debug.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/serialiser/ConversionUtils.h"
#include "gamedata/settings/GameSettings.h"
#include "ui/dd/Listeners.h"
#include "ui/dd/Variables.h"
#include "ui/textures/TextureManager.h"

using engine::Color, engine::Describe, engine::Graphic, engine::Image, engine::Ref, engine::Sprite, engine::Texture, engine::Value;

namespace ZT {

// Tests the kind before the record is taken out, so callers may pass a value of whatever kind and
// get null for one that holds no record.
template <class T> static std::shared_ptr<T> RecordIn(const Value& value)
{
    return value.Kind() == engine::eKind::Record ? value.AsRecord<T>() : nullptr;
}

// A sprite or texture, or the path of one.
class DD_SetUIImage : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // Forgets an earlier load, so its late answer fails the name test in SetTexture. The
        // direct calls to SetTexture below pass an empty name and get through only because this is
        // empty too.
        m_awaited.clear();
        // Nothing to show counts as not found. The old picture stays set and the default is not
        // used; only the visibility changes.
        if (value.IsNull() || (value.IsText() && value.AsText().empty())) return ShowWhetherFound(false, Get<Graphic>());
        // The component on the object decides the way: an Image takes sprites and gets them at
        // once, otherwise the value is treated as a texture for a RawImage, which may arrive
        // later.
        if (const auto image = Get<Image>()) {
            std::shared_ptr<Sprite> sprite = RecordIn<Sprite>(value);
            // A record of another type is not turned into a path; it falls through to the default.
            // Other kinds are read as text behind the prefix.
            if (!sprite && value.Kind() != engine::eKind::Record)
                sprite = engine::Assets::Load<Sprite>(engine::BriefText(m_pathPrefix) + engine::BriefTextOf(value));
            if (!sprite) sprite = m_defaultImage;
            image->SetSprite(sprite);
            Finish(sprite ? sprite->GetTexture() : nullptr, image);
        } else if (value.Kind() == engine::eKind::Record) {
            SetTexture({}, RecordIn<Texture>(value));
        } else {
            Load(m_pathPrefix + value.ToText());
        }
    }
    void Load(std::string path)
    {
        // Without a manager the path is loaded directly and unchanged, and the result is shown
        // before this returns.
        if (!TextureManager::Instance()) return SetTexture({}, engine::Assets::Load<Texture>(path));
        // Backslashes go first, so that the folder test sees one spelling: "Textures\Icons\Star"
        // ends as "Icons/Star".
        std::ranges::replace(path, '\\', '/');
        constexpr std::string_view FOLDER = "Textures/";
        if (path.starts_with(FOLDER)) path.erase(0, FOLDER.size());
        // Must hold the path in its final form, since SetTexture compares it with the name it is
        // given, and must be set before Load, so that even an answer during that call matches.
        m_awaited = path;
        TextureManager::Instance()->Load(path, {this, &DD_SetUIImage::SetTexture}); // the old one shows until then
    }
    void SetTexture(const std::string& name, const std::shared_ptr<Texture>& loaded)
    {
        if (name != m_awaited) return; // another one is wanted by now
        const auto image = Get<engine::RawImage>();
        // A failed load falls back to the texture of the default sprite, and without a default
        // stays null, which Finish reports as not found.
        const std::shared_ptr<Texture> texture = loaded || !m_defaultImage ? loaded : m_defaultImage->GetTexture();
        if (image) image->SetTexture(texture);
        Finish(texture, image);
    }
    void Finish(const std::shared_ptr<Texture>& texture, Graphic* image)
    {
        const auto fitter = Get<engine::AspectRatioFitter>();
        // The test of the height avoids a division by zero. A texture of 200 by 100 gives a ratio
        // of 2; with no texture the fitter keeps its last ratio.
        if (fitter && texture && texture->Height() > 0) fitter->SetAspectRatio(texture->Size().x / texture->Size().y);
        ShowWhetherFound(bool(texture), image);
    }
    // The two switches are independent: one turns a whole object on or off, the other only the
    // graphic. A default picture counts as found, because callers replace the missing one before
    // they get here.
    void ShowWhetherFound(bool isFound, Graphic* image)
    {
        if (m_disableIfNotFound) m_disableIfNotFound->SetActive(isFound);
        if (m_hideImageIfNotFound && image) image->SetEnabled(isFound);
    }
    std::string m_pathPrefix, m_awaited;
    Ref<engine::SceneObject> m_disableIfNotFound;
    bool m_hideImageIfNotFound = false;
    std::shared_ptr<Sprite> m_defaultImage;
    static const bool g_described;
};
const bool DD_SetUIImage::g_described = Describe<DD_SetUIImage>("ZT.DD_SetUIImage")
                                            .Set<&DD_SetUIImage::m_pathPrefix>("prefix")
                                            .Set<&DD_SetUIImage::m_disableIfNotFound>("shows")
                                            .Set<&DD_SetUIImage::m_hideImageIfNotFound>("hides")
                                            .Set<&DD_SetUIImage::m_defaultImage>("default");

// Takes a sprite itself and never a path, unlike DD_SetUIImage.
class DD_SetSprite : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        const std::shared_ptr<Sprite> sprite = RecordIn<Sprite>(value);
        // Null is allowed and means no picture; another value without a sprite is logged and
        // leaves the image as it was.
        if (!sprite && !value.IsNull()) return Debug::LogError("DD_SetSprite requires literal sprite references", this);
        if (sprite) Get<Image>()->SetSprite(sprite);
        // For null the image is only disabled and keeps its old sprite; the next sprite enables it
        // again.
        Get<Image>()->SetEnabled(bool(sprite));
    }
    static const bool g_described;
};
const bool DD_SetSprite::g_described = Describe<DD_SetSprite>("ZT.DD_SetSprite");

// An unknown state without a default yields a null sprite, which is passed on and so replaces the
// earlier picture. An Image is preferred; a RawImage gets the texture behind the sprite.
class DD_SetImageByState : public ByStateListener<std::shared_ptr<Sprite>> {
    void Show(const std::shared_ptr<Sprite>& sprite) override
    {
        if (const auto image = Get<Image>())
            image->SetSprite(sprite);
        else if (const auto rawImage = Get<engine::RawImage>())
            rawImage->SetTexture(sprite ? sprite->GetTexture() : nullptr);
    }
    static const bool g_described;
};
const bool DD_SetImageByState::g_described = Describe<DD_SetImageByState>("ZT.DD_SetImageByState");

// Needs an Image on the listener's object. Another image type is only logged, and the image is
// still returned, so callers set the fill in either case.
static Image& FilledImageOf(const engine::Component& listener)
{
    Image& image = *listener.Get<Image>();
    if (image.GetImageType() != engine::eImageType::Filled)
        Debug::LogError("TweenFill currently supports Images set to type Filled", &listener);
    return image;
}

class DD_SetImageFillAmount : public RangeListener {
    void OnVariableUpdated(const Value& value) override
    {
        // Null keeps the present fill instead of being mapped as a number.
        if (!value.IsNull()) FilledImageOf(*this).SetFillAmount(Map(value));
    }
    static const bool g_described;
};
const bool DD_SetImageFillAmount::g_described = Describe<DD_SetImageFillAmount>("ZT.DD_SetImageFillAmount");

// Moves the fill to each new value with a task that runs once a frame. The target and the current
// number live in MovingNumber, the image shows the current one, and at most one run is meant to
// write to it.
class DD_InterpImageFillAmount : public RangeListener, public MovingNumber {
    void OnVariableUpdated(const Value& value) override
    {
        if (value.IsNull()) return;
        Image& image = FilledImageOf(*this);
        m_target = double(Map(value));
        // Starts from what the image shows and not from the old target, so a move from 0.2 to 0.8
        // that is interrupted at 0.5 goes on from 0.5 without a jump.
        m_current = double(image.FillAmount());
        // The old run has to end before a new one starts, or both would step the same m_current
        // and the fill would move too fast.
        Stop(m_run);
        // The first value since enabling fails this test and is set directly below, as is one that
        // comes while the listener is not running.
        if (m_hasStarted && IsRunning()) return StartTask(m_run, Run());
        m_hasStarted = true;
        image.SetFillAmount(float(m_target));
    }
    engine::Task Run()
    {
        // Fixed for the whole run, so the move is even and takes the set time. A speed of 0 makes
        // the first Step arrive at once.
        const double speed = Speed();
        while (Step(speed)) {
            Get<Image>()->SetFillAmount(float(m_current));
            co_await engine::NextFrame();
        }
        // Step returns false on arrival without entering the loop body, so the final fill has to
        // be written here.
        Get<Image>()->SetFillAmount(float(m_target));
    }
    void OnEnable() override { m_hasStarted = false; }
    void OnDisable() override
    {
        // Without this test, disabling a listener that never got a value would set the fill to 0,
        // the initial m_target.
        if (!m_run) return;
        Stop(m_run);
        // A run that is cut short still ends on its target, so the image is not left half way.
        Get<Image>()->SetFillAmount(float(m_target));
    }
    engine::TaskHandle m_run;
    static const bool g_described;
};
const bool DD_InterpImageFillAmount::g_described = Describe<DD_InterpImageFillAmount>("ZT.DD_InterpImageFillAmount")
                                                       .Set<&DD_InterpImageFillAmount::m_increaseTime>("increase_time")
                                                       .Set<&DD_InterpImageFillAmount::m_decreaseTime>("decrease_time");

// Fills up until a moment of the server's time, and is refreshed once a second.
class DD_SetFillToTimeProgress : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        m_image = &FilledImageOf(*this);
        // At least 1, so the range in Refresh always has a length, even when the variable is 0 or
        // missing.
        m_maxTime = std::max(1.0f, m_dataDictionary->GetFloat(m_maxTimeVariable, 1));
        m_finishTime = value.ToDouble();
        // Shows a new moment at once, without waiting for the countdown.
        Refresh();
    }
    void Update() override
    {
        // Until the first value arrives there is no image to fill. With m_update off, the fill
        // changes only when the variable does.
        if (!m_update || !m_image) return;
        m_nextCheckTime -= engine::World::Current().DeltaTime();
        if (m_nextCheckTime <= 0) Refresh();
    }
    void Refresh()
    {
        // Restarts the countdown on each call, so a refresh caused by a new value also puts off
        // the next timed one.
        m_nextCheckTime = 1;
        // The range runs backwards, from the full time down to 0: with a maximum of 60, 60 seconds
        // left give 0, 15 give 0.75 and 0 gives 1. The subtraction is done in double and only the
        // small difference becomes a float, as a large clock reading would lose its fine steps.
        m_image->SetFillAmount(MathUtils::InverseLerp(m_maxTime, 0, float(m_finishTime - ServerNow())));
    }
    std::string m_maxTimeVariable = "max_time";
    bool m_update = true;
    Ref<Image> m_image;
    float m_maxTime = 1, m_nextCheckTime = 0;
    double m_finishTime = -1;
    static const bool g_described;
};
const bool DD_SetFillToTimeProgress::g_described = Describe<DD_SetFillToTimeProgress>("ZT.DD_SetFillToTimeProgress")
                                                       .Set<&DD_SetFillToTimeProgress::m_maxTimeVariable>("max_time")
                                                       .Set<&DD_SetFillToTimeProgress::m_update>("updates");

// Here the value is the colour itself, converted from whatever form it has. Null leaves the
// present colour.
class DD_SetWidgetColor : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        if (!value.IsNull()) Get<Graphic>()->SetColor(ConversionUtils::ConvertToColor(value));
    }
    static const bool g_described;
};
const bool DD_SetWidgetColor::g_described = Describe<DD_SetWidgetColor>("ZT.DD_SetWidgetColor");

class DD_SetWidgetAlpha : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // Changes only the alpha, so it can share a graphic with a listener that sets colours,
        // though one that sets a whole colour later also replaces this alpha.
        if (!value.IsNull()) Get<Graphic>()->SetAlpha(value.ToFloat());
    }
    static const bool g_described;
};
const bool DD_SetWidgetAlpha::g_described = Describe<DD_SetWidgetAlpha>("ZT.DD_SetWidgetAlpha");

class DD_SetCanvasGroupAlpha : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // The number is passed on as it stands, with no mapping or clamping on this side. Needs a
        // CanvasGroup on the same object.
        if (!value.IsNull()) Get<engine::CanvasGroup>()->SetAlpha(value.ToFloat());
    }
    static const bool g_described;
};
const bool DD_SetCanvasGroupAlpha::g_described = Describe<DD_SetCanvasGroupAlpha>("ZT.DD_SetCanvasGroupAlpha");

// Unlike DD_SetWidgetColor it does not skip null: null and unknown states show the default, which
// is white unless set.
class DD_SetWidgetColorByState : public ByStateListener<Color> {
    void Show(const Color& color) override { Get<Graphic>()->SetColor(color); }
    static const bool g_described;
};
const bool DD_SetWidgetColorByState::g_described = Describe<DD_SetWidgetColorByState>("ZT.DD_SetWidgetColorByState");

// Reaches only the bottom colour of a Box, so it can work beside listeners that set the main or
// the rim colour.
class DD_SetBoxBottomColorByState : public ByStateListener<Color> {
    void Show(const Color& color) override { Get<engine::Box>()->SetBottomColor(color); }
    static const bool g_described;
};
const bool DD_SetBoxBottomColorByState::g_described = Describe<DD_SetBoxBottomColorByState>("ZT.DD_SetBoxBottomColorByState");

class DD_SetBoxRimColorByState : public ByStateListener<Color> {
    void Show(const Color& color) override { Get<engine::Box>()->SetRimColor(color); }
    static const bool g_described;
};
const bool DD_SetBoxRimColorByState::g_described = Describe<DD_SetBoxRimColorByState>("ZT.DD_SetBoxRimColorByState");

// Colours the OutlineEffect on the object and leaves the graphic's own colour alone.
class DD_SetOutlineColorByState : public ByStateListener<Color> {
    void Show(const Color& color) override { Get<engine::OutlineEffect>()->SetColor(color); }
    static const bool g_described;
};
const bool DD_SetOutlineColorByState::g_described = Describe<DD_SetOutlineColorByState>("ZT.DD_SetOutlineColorByState");

class DD_SetGradientByState : public ByStateListener<engine::Gradient> {
    void Show(const engine::Gradient& gradient) override { Get<engine::GradientEffect>()->SetGradient(gradient); }
    static const bool g_described;
};
const bool DD_SetGradientByState::g_described = Describe<DD_SetGradientByState>("ZT.DD_SetGradientByState");

// A row carries two colours here, which ByStateListener has no place for, so the lookup is done
// with FindRow directly.
class DD_SetParticlesColorByState : public UIDataDictionaryListener {
    struct StateAndColor {
        std::string m_state;
        Color m_startColorMin = Color::White(), m_startColorMax = Color::White(); // each particle takes one between them
        static const bool g_described;
    };
    void OnVariableUpdated(const Value& value) override
    {
        const StateAndColor* row = FindRow(m_states, value);
        // Without a matching row both ends get the same default, so the range shrinks to one
        // colour.
        Get<engine::ParticleEffect>()->SetStartColor(row ? row->m_startColorMin : m_defaultColor,
                                                     row ? row->m_startColorMax : m_defaultColor);
    }
    std::vector<StateAndColor> m_states;
    Color m_defaultColor = Color::White();
    static const bool g_described;
};
const bool DD_SetParticlesColorByState::StateAndColor::g_described = Describe<StateAndColor>("ZT.DD_SetParticlesColorByState.StateAndColor")
                                                                         .Set<&StateAndColor::m_state>("is")
                                                                         .Set<&StateAndColor::m_startColorMin>("min")
                                                                         .Set<&StateAndColor::m_startColorMax>("max");
const bool DD_SetParticlesColorByState::g_described = Describe<DD_SetParticlesColorByState>("ZT.DD_SetParticlesColorByState")
                                                          .Set<&DD_SetParticlesColorByState::m_states>("state")
                                                          .Set<&DD_SetParticlesColorByState::m_defaultColor>("default");

// "shaded" also gives a box the darker colour below. A battle by itself may have no colours.
class DD_SetWidgetElementColor : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        if (value.IsNull()) return;
        std::optional<eElement> element;
        // Only text and enum values are parsed. A plain number is not taken as an element, so it
        // ends with the default colour.
        if (value.IsText() || value.Kind() == engine::eKind::Enum) element = engine::ParseEnum<eElement>(value.ToText());
        // Elements before Red, and NUM with whatever follows it, have no colour and get the
        // default. The settings are tested here because both lines below ask them for colours.
        const bool isColour = element && *element >= eElement::Red && *element < eElement::NUM && GameSettings::Instance();
        // m_alpha applies only to an element's colour; the default keeps the alpha it was given.
        Get<Graphic>()->SetColor(isColour ? GameSettings::Instance()->GetColor(*element).WithAlpha(m_alpha) : m_default);
        // A Box is needed only when shading is on. Without an element colour its bottom gets the
        // same default as the rest, so no old shade remains.
        if (m_isShaded) Get<engine::Box>()->SetBottomColor(isColour ? GameSettings::Instance()->GetShade(*element) : m_default);
    }
    Color m_default = Color::White();
    float m_alpha = 1;
    bool m_isShaded = false;
    static const bool g_described;
};
const bool DD_SetWidgetElementColor::g_described = Describe<DD_SetWidgetElementColor>("ZT.DD_SetWidgetElementColor")
                                                       .Set<&DD_SetWidgetElementColor::m_default>("default")
                                                       .Set<&DD_SetWidgetElementColor::m_alpha>("alpha")
                                                       .Set<&DD_SetWidgetElementColor::m_isShaded>("shaded");

}
