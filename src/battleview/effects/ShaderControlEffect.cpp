// On a camera: shows only some of the colours that its picture is made of.
//
//     <ShaderControl.Effect keywords="ENABLE_RED_CHANNEL ENABLE_BLUE_CHANNEL"/>
#include "engine/core/Describe.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Material.h"

namespace ShaderControl {

class Effect : public engine::Component, public engine::ImageEffect {
public:
    void Awake() override { mat = engine::Assets::Load<engine::Material>("ChromaScreen")->Copy(); }
    void OnRenderImage(engine::Picture& picture, engine::Texture& source, engine::Texture* destination) override
    {
        mat->SetKeywords(keywords);
        picture.Copy(source, destination, mat.get());
    }

private:
    std::shared_ptr<engine::Material> mat;
    std::vector<std::string> keywords{"ENABLE_RED_CHANNEL", "ENABLE_GREEN_CHANNEL", "ENABLE_BLUE_CHANNEL"};
    static const bool g_described;
};
const bool Effect::g_described = engine::Describe<Effect>("ShaderControl.Effect").Set<&Effect::keywords>("keywords");

}
