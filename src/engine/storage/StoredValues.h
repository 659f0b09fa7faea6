#pragma once
// Integers, floats and texts by key, as they lie in a file of their own.
#include "engine/core/Value.h"
#include "engine/storage/Files.h"
#include <map>

namespace engine {

using StoredValues = std::map<std::string, Value, std::less<>>;

class ValuesFile {
public:
    explicit ValuesFile(std::string path) : m_path(std::move(path)) {}
    const std::string& Path() const { return m_path; }
    // None when there is no such file. One that makes no sense is kept beside, as ".broken", and counts as missing.
    StoredValues Read();
    // Throws when that isn't possible. A file that is there and could not be read is never written over.
    void Write(const StoredValues& values, eWrite write) const;

private:
    const std::string m_path;
    bool m_isUnread = false;
};

}
