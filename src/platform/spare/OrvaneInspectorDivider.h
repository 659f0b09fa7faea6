#pragma once
// Marks where an editor of settings would draw a line with a heading. It has no effect while the game runs.
#include <string_view>

struct OrvaneInspectorDivider {
    constexpr OrvaneInspectorDivider(std::string_view = {}, std::string_view = {}) {} // heading and subtitle
};
