#pragma once
// Conversions of elements for the serialiser's lists and maps.
#include "engine/core/Value.h"

namespace ZT {

class SerialiseUtils {
public:
    static engine::Vector3 ReadVector3(const engine::Value& ht); // from an object with "x", "y" and "z"; what is missing is 0
    static engine::Value WriteVector3(engine::Vector3 v);
};

}
