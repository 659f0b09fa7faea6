#pragma once
// Links to other games: a picture or a video.
#include <string_view>

namespace OrvanePlatform::Plugins::OrvanePromo::CrossPromoExtension {

class StringExtensions {
public:
    static bool IsImageURL(std::string_view str); // by its ending, in any letter case
    static bool IsVideoURL(std::string_view str) { return !IsImageURL(str); }
};

}
