#include "engine/device/Machine.h"
#include "engine/picture/Picture.h"
#include <gtest/gtest.h>

namespace engine {

TEST(GraphicsFacts, ComeFromTheDriver)
{
    World world({.picture = ePicture::OffScreen});
    Picture::Instance();
    const GraphicsFacts& facts = Machine::Current().Graphics();
    EXPECT_TRUE(facts.version.starts_with("OpenGL ES 3")) << facts.version;
    EXPECT_FALSE(facts.name.empty());
    EXPECT_GE(facts.largestTexture, 2048);
}

}
