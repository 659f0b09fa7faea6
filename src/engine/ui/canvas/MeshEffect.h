#pragma once
// Rewrites the quads of the graphic on the same object before they are drawn.
#include "engine/core/Component.h"

namespace engine {

struct UiMesh;

class MeshEffect : public Component {
public:
    virtual void Modify(UiMesh& mesh) = 0;
    virtual bool DependsOnPlace() const { return false; } // then it is asked again whenever the object moves
    void MarkChanged();                                   // the graphic is drawn anew

    void OnEnable() override { MarkChanged(); }
    void OnDisable() override { MarkChanged(); }
};

}
