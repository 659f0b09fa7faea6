#pragma once
// Secrets of the player, such as the key of an account, by name. They lie in a file that only its owner can read, written at every change,
// and never in a log.
#include "engine/storage/StoredValues.h"

namespace engine {

class Credentials {
public:
    static Credentials& Current(); // the world's

    explicit Credentials(std::string path) : m_file(std::move(path)), m_values(m_file.Read()) {}

    std::string Get(std::string_view name) const; // empty when there is none
    void Set(std::string_view name, std::string_view secret);
    void Delete(std::string_view name);

private:
    void Write() const;
    ValuesFile m_file;
    StoredValues m_values;
};

}
