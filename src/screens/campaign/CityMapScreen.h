#pragma once
// The map of the whole city, with a button for each district.
#include "engine/core/Component.h"

class CityMapScreen : public engine::Component {
public:
    void GoToRace();

private:
    static const bool g_described;
};
