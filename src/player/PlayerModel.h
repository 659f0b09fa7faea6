#pragma once
// A part of the player's state that changes by what the server pushes.
#include "engine/core/Event.h"
#include <string>
#include <vector>

class TransactionLogic;
namespace ZT {
class DictReader;
}

class PlayerModel : public engine::Object {
public:
    virtual void Destroy(); // the player is going: pushes don't reach it any more

protected:
    // Calls the method with what such a command tells, or without it. What can't be read is refused: it would look as if all were gone.
    template <class T> void Handle(const char* command, void (T::*method)(ZT::DictReader&))
    {
        AddReader(command, {static_cast<T*>(this), method});
    }
    template <class T> void Handle(const char* command, void (T::*method)())
    {
        Add(command, {this, [self = static_cast<T*>(this), method](const std::string&, TransactionLogic*) { (self->*method)(); }});
    }

private:
    using Handler = engine::Action<const std::string&, TransactionLogic*>;
    void Add(const char* command, Handler handler);
    void AddReader(const char* command, engine::Action<ZT::DictReader&> read);
    std::vector<std::pair<const char*, Handler>> m_handlers;
};
