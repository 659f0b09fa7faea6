/*
 * Tells picture links by their ending; IsVideoURL takes the rest for videos.
 */
#include "platform/spare/CrossPromo.h"
#include "engine/core/Utf8.h"

namespace OrvanePlatform::Plugins::OrvanePromo::CrossPromoExtension {

bool StringExtensions::IsImageURL(std::string_view str)
{
    // Lowered first because the endings are in small letters: "Logo.PNG" matches as "logo.png".
    const std::string link = engine::LowerCase(std::string(str));
    return std::ranges::any_of(std::array{".jpg", ".gif", ".png", ".tga", ".bmp"},
                               [&](const char* ending) { return link.ends_with(ending); });
}

}
