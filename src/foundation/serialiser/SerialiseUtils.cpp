#include "foundation/serialiser/SerialiseUtils.h"

namespace ZT {

engine::Vector3 SerialiseUtils::ReadVector3(const engine::Value& ht) { return {ht["x"].ToFloat(), ht["y"].ToFloat(), ht["z"].ToFloat()}; }

engine::Value SerialiseUtils::WriteVector3(engine::Vector3 v) { return engine::Value::NewObject({{"x", v.x}, {"y", v.y}, {"z", v.z}}); }

}
