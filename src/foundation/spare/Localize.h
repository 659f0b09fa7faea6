#pragma once
// Shows the text of a key on the label of its object.
#include "engine/core/Component.h"
#include <string>

namespace ZT {

class Localize : public engine::Component {
public:
    std::string key; // that of the label when it is empty

    void value(const std::string& text);
    void OnLocalize();
    void OnEnable() override;
    void Start() override;

private:
    bool mStarted = false;
    static const bool g_described;
};

}
