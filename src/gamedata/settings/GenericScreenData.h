#pragma once
// A screen that the server describes: which one it is, and what it shows. Mail brings these.
#include "engine/core/Enum.h"
#include "engine/core/Value.h"

namespace ZT {

class DictReader;

class GenericScreenData {
public:
    // What the screen does about pictures that aren't loaded yet: it doesn't show, waits, or shows without them.
    enum class eMissingTextureBehaviour { SKIP, WAIT, IGNORE };

    std::string m_screenName;
    std::vector<std::string> m_requiredImages;
    std::vector<std::string> m_buckets; // ids of the server's data that it shows
    engine::Value m_variables;          // all that came, the keys of the fields above included
    eMissingTextureBehaviour m_missingTextureBehaviour = eMissingTextureBehaviour::WAIT;

    static GenericScreenData Read(const engine::Value& data);
    void Read(DictReader& reader);

    void PreLoadImages() const;
    bool HasRequiredImages() const;
    bool AssertImagesReady() const; // reports those that aren't; always true
};
ENUM_NAMES(GenericScreenData::eMissingTextureBehaviour, SKIP, WAIT, IGNORE)

}
