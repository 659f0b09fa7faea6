#pragma once
// Draws a whole image into the bound frame: as it is, or changed by a material.
#include "engine/picture/gl/GlDevice.h"
#include "engine/picture/gl/GlProgram.h"

namespace engine {

class GlCopy {
public:
    explicit GlCopy(GlDevice& device);
    void Draw(GLuint image, const Material* material, Vector2 blur); // blur: texels between samples, along one axis

private:
    GlDevice& m_device;
    std::optional<GlProgram> m_program; // made when first used
    GpuBuffer m_buffer;
};

}
