/*
 * Reads a file as JSON and accepts it only when it is one object with nothing but blanks behind
 * it. Otherwise it throws a message built around the place where the parser stopped: the text is
 * cut back to the last character before it that isn't blank, and the line number and the guess at
 * the fault come from there.
 */
#include "engine/storage/JsonFile.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include <algorithm>
#include <fmt/format.h>

namespace engine {

static constexpr std::string_view BLANKS = " \t\r\n";
static bool IsWordOr(char c, std::string_view marks) { return std::isalnum(uint8_t(c)) || marks.find(c) != marks.npos; }

static const char* WhatIsWrong(char before, char stopped, char next)
{
    if (!next) return "the file ends too early";
    if (BLANKS.find(stopped) != BLANKS.npos) return "a quotation mark is missing"; // a text ends with its line
    // In {"a": 1 "b": 2}, stopped at the second key, before is 1 and next is a quotation mark: one
    // value has ended and another begins.
    if (IsWordOr(before, "\"]}") && IsWordOr(next, "\"[{-")) return "a comma or a colon is missing";
    return before == ',' && (next == ']' || next == '}') ? "there is a comma too many" : "this is no JSON";
}

Value ReadJsonFile(const std::string& path)
{
    const std::string text = ReadFile(path);
    size_t stoppedAt = 0;
    Value tree = ReadJson(text, &stoppedAt);
    // At the end of the text this is its size, where text[next] yields the zero that WhatIsWrong
    // takes for an early end.
    const size_t next = std::min(text.find_first_not_of(BLANKS, stoppedAt), text.size());
    if (tree.IsObject() && next == text.size()) return tree;

    // It is told where the last thing ends that was still right.
    const std::string_view right = std::string_view(text).substr(0, text.find_last_not_of(BLANKS, next ? next - 1 : 0) + 1);
    const std::string_view line = right.substr(std::min(right.find_first_not_of(BLANKS, right.find_last_of('\n') + 1), right.size()));
    const char* const fault = tree.IsNull()     ? WhatIsWrong(right.empty() ? ' ' : right.back(), text[stoppedAt], text[next])
                              : tree.IsObject() ? "something stands"
                                                : "this is no object";
    throw std::runtime_error(fmt::format("{}:{}: {} behind {}", path, 1 + std::ranges::count(right, '\n'), fault, line));
}

}
