#pragma once
// Movement of an object and what is below it: keys of properties over time, and marks that call operations of the object's components.
//
//     <clip name="bounce" length="0.4" loop="false">    with loop="true" it goes on, or with rounds="8" until it has been seen eight times
//         <key path="Icon" set="scale" at="0 0.2 0.4" to="1 1.2 1"/>
//         <mark at="0.2" call="PlaySound" with="pop"/>
//     </clip>
#include "engine/core/Asset.h"
#include "engine/core/Value.h"
#include "engine/motion/Keys.h"

namespace engine {

class Clip : public Asset {
public:
    struct Mark {
        float m_at = 0;
        std::string m_call;
        Value m_with;
    };

    const std::string& Name() const { return m_name; } // the file's, unless it says another
    float Length() const { return m_length; }
    bool IsLooping() const { return m_isLooping; }
    float End() const; // when it comes to rest: after its rounds, or never
    const std::vector<Keys>& AllKeys() const { return m_keys; }
    const std::vector<Mark>& Marks() const { return m_marks; } // in order of time
    float TimeInClip(float time) const;                        // from 0 to the length; a whole number of rounds is the end

private:
    static std::shared_ptr<Clip> FromFile(const std::string& file);
    std::string m_name;
    float m_length = 0;
    bool m_isLooping = false;
    int m_rounds = 0; // 0: for ever
    std::vector<Keys> m_keys;
    std::vector<Mark> m_marks;
    static const bool g_kind;
};

}
