#pragma once
// A text or a packed table of the content, as it stands in its file: "Localisation/en", "Params/hero".
#include "engine/core/Asset.h"

namespace engine {

class TextFile : public Asset {
public:
    explicit TextFile(std::string text) : m_text(std::move(text)) {}
    const std::string& Text() const { return m_text; }
    size_t Bytes() const override { return m_text.size(); }

private:
    std::string m_text;
    static const bool g_kind;
};

}
