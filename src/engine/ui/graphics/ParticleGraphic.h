#pragma once
// Shows the particle effect on its object on the canvas: <Particles burst="20" speed="200 400"/> <ParticleGraphic/>.
#include "engine/picture/ParticleEffect.h"
#include "engine/ui/canvas/Graphic.h"

namespace engine {

class ParticleGraphic : public Graphic {
public:
    ParticleGraphic() { m_catchesPointers = false; }
    void OnEnable() override;
    void LateUpdate() override;

protected:
    void Populate(UiMesh& mesh) override;

private:
    bool m_isEmpty = true;
    static const bool g_described;
};

}
