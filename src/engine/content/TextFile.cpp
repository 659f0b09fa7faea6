#include "engine/content/TextFile.h"
#include <cstdio>

namespace engine {

static std::shared_ptr<TextFile> Read(const std::string& file)
{
    FILE* opened = std::fopen(file.c_str(), "rb");
    if (!opened) return nullptr;
    std::string text;
    char part[65536];
    for (size_t count; (count = std::fread(part, 1, sizeof part, opened)) > 0;) text.append(part, count);
    std::fclose(opened);
    return std::make_shared<TextFile>(std::move(text));
}

const bool TextFile::g_kind = Assets::AddKind<TextFile>({{"Localisation/", "texts/", {".txt"}}, {"", "", {".txt"}}}, &Read);

}
