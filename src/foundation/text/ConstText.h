#pragma once
// A text that a class takes as a parameter: class LoginLogic : public Request<"login">
#include <algorithm>
#include <cstddef>

template <size_t SIZE> struct ConstText {
    char m_text[SIZE];
    consteval ConstText(const char (&text)[SIZE]) { std::copy_n(text, SIZE, m_text); }
};
