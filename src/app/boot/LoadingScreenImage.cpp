#include "app/boot/LoadingScreenImage.h"
#include "engine/core/Describe.h"
#include "engine/picture/Sprite.h"
#include "engine/storage/Preferences.h"
#include "engine/ui/graphics/Image.h"
#include "player/shop/PlayerOffers.h"
#include "player/WhoPlays.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"

using engine::Assets, engine::Preferences, engine::Sprite;

static constexpr const char *PICTURE = "loadingscreen:image", *UNTIL = "loadingscreen:reset", *USUAL = "LoadingScreen_01";

LoadingScreenImage::Choice LoadingScreenImage::Choose()
{
    constexpr int LEVEL_OF_EVENTS = 2; // above it
    const auto server = ServerController::Instance();
    if (server && server->HasAuth() && PlayerData::Instance() && PlayerData::GetLevel() > LEVEL_OF_EVENTS) {
        const auto* event = PlayerData::GetOffers()->GetSummonEvent();
        if (event && event->m_finishTime > ServerTime::GetCurrentTimeInSeconds())
            return {"LoadingScreen_" + event->m_defId, event->m_finishTime};
        return {USUAL, -1};
    }
    Preferences& kept = Preferences::Current();
    const double until = engine::Value(kept.GetText(UNTIL, "-1")).ToDouble();
    if (until < ServerTime::GetSystemClockCurrentUtcTime()) return {USUAL, -1};
    return {kept.GetText(PICTURE, USUAL), until};
}

void LoadingScreenImage::OnEnable()
{
    const Choice choice = Choose();
    Preferences::Current().SetText(PICTURE, choice.m_picture);
    Preferences::Current().SetText(UNTIL, engine::Value(choice.m_until).ToText());
    static constexpr std::string_view FOLDER = "Textures/LoadingScreens/";
    auto picture = Assets::Load<Sprite>(std::string(FOLDER) + choice.m_picture);
    if (!picture) picture = Assets::Load<Sprite>(std::string(FOLDER) + USUAL);
    Get<engine::Image>()->SetSprite(std::move(picture));
}

const bool LoadingScreenImage::g_described = engine::Describe<LoadingScreenImage>("LoadingScreenImage");
