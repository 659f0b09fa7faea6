#pragma once
// What a control is multiplied by to show its state: pressed, switched off. It covers one object with everything on it, and everything that
// comes onto it later. Controls on it have a shade of their own.
#include "engine/core/Vectors.h"

namespace engine {

class SceneObject;

class IShade {
public:
    virtual Color Shade() const = 0;
    virtual const SceneObject& ShadedObject() const = 0; // itself or below it

protected:
    ~IShade() = default;
};

}
