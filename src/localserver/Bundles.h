#pragma once
// The pictures, sounds and texts that the server hands out for a season: content/bundles/NAME holds them as the content does, and
// tables/server/bundles.json tells the months and which keys of the game bring them along.
#include "engine/core/Value.h"
#include <map>
#include <optional>
#include <string>

class Bundles {
public:
    Bundles(std::string content, engine::Value table);
    // "catalog_109.json", its ".hash", or a file by its digest, as the catalogue of that time (Unix seconds) names it.
    std::optional<std::string> Find(const std::string& name, double now);

private:
    std::string Catalogue(double now);
    const std::string m_content;
    const engine::Value m_table;
    std::map<std::string, std::string> m_files; // their paths by digest
};
