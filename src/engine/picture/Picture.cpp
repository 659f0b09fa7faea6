#include "engine/picture/Picture.h"
#include "engine/picture/gl/GlPicture.h"

namespace engine {

static const WorldLocal<std::unique_ptr<Picture>> g_picture;

static std::unique_ptr<Picture> Open(const WorldOptions& options)
{
    switch (options.picture) {
    case ePicture::Window: return std::make_unique<GlPicture>(GlContext::OpenWindow("Sevenlanes", options.width, options.height));
    case ePicture::OffScreen: return std::make_unique<GlPicture>(GlContext::OpenOffScreen());
    case ePicture::None: break;
    }
    return std::make_unique<Picture>();
}

Picture& Picture::Instance()
{
    std::unique_ptr<Picture>& picture = *g_picture;
    if (picture) return *picture;
    World& world = World::Current();
    picture = Open(world.Options());
    if (!picture->Window()) picture->SetSize(world.Options().width, world.Options().height); // a window has chosen its own
    world.AddToFrame(ePhase::Draw, [] { Instance().DrawFrame(); });
    return *picture;
}

void Picture::Add(ScreenLayer& layer) { m_layers.push_back(&layer); }
void Picture::Remove(ScreenLayer& layer) { std::erase(m_layers, &layer); }

Scratch<ScreenLayer*> Picture::LayersInOrder() const
{
    Scratch<ScreenLayer*> layers(m_layers);
    SortInPlace(layers, [](const ScreenLayer* layer) { return layer->DrawOrder(); });
    return layers;
}

void Picture::Draw(UiBatch& batch) { Draw(batch, PixelsToScreen()); }

Matrix4 Picture::PixelsToScreen() const
{
    Matrix4 toScreen;
    toScreen.m[0] = 2 / float(m_width), toScreen.m[5] = 2 / float(m_height);
    toScreen.m[10] = 0; // any depth is on the screen
    toScreen.m[12] = toScreen.m[13] = -1;
    return toScreen;
}

}
