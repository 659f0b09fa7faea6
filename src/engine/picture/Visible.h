#pragma once
// What stands in the world and is seen by cameras: meshes, particles, and canvases that hang in the scene.
#include "engine/core/Vectors.h"

namespace engine {

class Camera;
class CameraView;

class Visible {
public:
    virtual Bounds WorldBounds() const = 0;
    virtual int VisibleLayer() const = 0;  // cameras choose by it
    virtual int SortingOrder() const = 0;  // of what is see-through: lower ones first, then the farther ones
    virtual bool IsSeeThrough() const = 0; // drawn after everything solid
    virtual void Draw(CameraView& view) = 0;

protected:
    ~Visible() = default;
    void Show(); // from OnEnable
    void Hide(); // from OnDisable
};

}
