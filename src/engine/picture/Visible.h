#pragma once
// What stands in the world and is seen by cameras: meshes, particles, and canvases that hang in the scene.
#include "engine/core/Vectors.h"
#include <vector>

namespace engine {

class CameraView;

class Visible {
public:
    virtual Bounds WorldBounds() const = 0;
    virtual int VisibleLayer() const = 0;               // cameras choose by it
    virtual bool IsSeeThrough() const { return false; } // drawn after everything solid
    virtual int SortingOrder() const { return 0; }      // of what is see-through: lower ones first, then the farther ones
    virtual void Draw(CameraView& view) = 0;
    virtual void OnSeen(bool isSeen) { (void)isSeen; } // by any camera, or by none any more
    static const std::vector<Visible*>& All();
    void MarkSeen() { m_isSeen = true; }
    static void ReportSeen(); // once all cameras have drawn

protected:
    ~Visible() = default;
    void Show(); // from OnEnable
    void Hide(); // from OnDisable

private:
    bool m_isSeen = false, m_wasSeen = false;
};

}
