#pragma once
// A player who has a lasting connection, and so hears at once what happens and what is said in the rooms that he has joined.
#include "engine/core/Value.h"
#include <functional>
#include <set>
#include <string>

class Listener {
public:
    virtual ~Listener() = default;
    virtual void Tell(std::string_view event, const engine::Value& data) = 0;
    virtual void Close() = 0;

    int m_account = 0;
    std::set<std::string, std::less<>> m_rooms;
};
