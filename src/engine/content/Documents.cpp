#include "engine/content/Documents.h"
#include "engine/core/WorldLocal.h"
#include <fmt/format.h>
#include <pugixml.hpp>
#include <unordered_map>

namespace engine {

static const WorldLocal<std::unordered_map<std::string, std::unique_ptr<pugi::xml_document>>> g_documents;

static int LineAt(const std::string& file, ptrdiff_t offset)
{
    int line = 1;
    if (FILE* opened = std::fopen(file.c_str(), "rb")) {
        for (int c; offset-- > 0 && (c = std::fgetc(opened)) != EOF;) line += c == '\n';
        std::fclose(opened);
    }
    return line;
}

const pugi::xml_document& Documents::Load(const std::string& file)
{
    auto& document = (*g_documents)[file];
    if (document) return *document;
    auto read = std::make_unique<pugi::xml_document>();
    const pugi::xml_parse_result result = read->load_file(file.c_str());
    if (!result) throw ContentError(fmt::format("{}:{}: {}", file, LineAt(file, result.offset), result.description()));
    document = std::move(read);
    return *document;
}

ElementScope Documents::Open(const std::string& file) { return {file, &Load(file), {}, false}; }

void Documents::Release() { g_documents->clear(); }

}
