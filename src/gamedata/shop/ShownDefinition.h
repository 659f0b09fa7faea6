#pragma once
// What an offer or an event of the player's looks like. It may be shown once the textures that it names are on the device.
#include <string>
#include <vector>

struct ShownDefinition {
    std::string m_defId;

    virtual ~ShownDefinition() = default;
    virtual std::vector<std::string> GetTextures() const { return {}; }
    virtual bool HasRequiredTextures() const;
    void PreloadTextures() const; // starts fetching them
};
