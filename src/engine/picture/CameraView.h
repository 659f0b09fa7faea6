#pragma once
// What a camera sees while it draws: hands meshes and canvases in the world to the picture.
#include "engine/picture/Picture.h"

namespace engine {

class Camera;
class Mesh;

class CameraView {
public:
    CameraView(Picture& picture, const Camera& camera);
    const Camera& GetCamera() const { return m_camera; }
    const Matrix4& ToScreen() const { return m_toScreen; } // from the world
    void Draw(Mesh& mesh, const Matrix4& place, const Material& material);
    void Draw(UiBatch& batch, const Matrix4& place) { m_picture.Draw(batch, m_toScreen * place); }

private:
    Picture& m_picture;
    const Camera& m_camera;
    Matrix4 m_toScreen;
};

}
