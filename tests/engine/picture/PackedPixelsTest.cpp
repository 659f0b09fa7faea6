#include "engine/picture/PackedPixels.h"
#include "engine/picture/gl/GlCopy.h"
#include "engine/picture/gl/GlFrame.h"
#include <gtest/gtest.h>
#include <random>

namespace engine {

// Blocks of random bits meet every way of packing; the card unpacks the same ones.
TEST(PackedPixels, AreUnpackedAsTheCardDoes)
{
    constexpr int SIZE = 128;
    const std::shared_ptr<GlContext> context = GlContext::OpenOffScreen();
    context->MakeCurrent();
    Picture::Counts counts;
    GlDevice device(context, counts);
    GlCopy copy(device);
    GlFrame frame(context);
    frame.Resize(SIZE, SIZE, 0);
    std::mt19937 random(1);
    for (const auto& [format, glFormat, blockBytes] :
         {std::tuple(ePackedPixels::Dxt1, GL_COMPRESSED_RGBA_S3TC_DXT1_EXT, 8),
          std::tuple(ePackedPixels::Dxt5, GL_COMPRESSED_RGBA_S3TC_DXT5_EXT, 16),
          std::tuple(ePackedPixels::Etc2Rgb, GL_COMPRESSED_RGB8_ETC2, 8),
          std::tuple(ePackedPixels::Etc2Rgba, GL_COMPRESSED_RGBA8_ETC2_EAC, 16),
          std::tuple(ePackedPixels::Etc2RgbCutOut, GL_COMPRESSED_RGB8_PUNCHTHROUGH_ALPHA1_ETC2, 8),
          std::tuple(ePackedPixels::EacRg, GL_COMPRESSED_RG11_EAC, 16)}) {
        std::vector<uint8_t> bytes(size_t(SIZE * SIZE / 16 * blockBytes));
        for (uint8_t& byte : bytes) byte = uint8_t(random());
        GLuint texture = 0;
        glGenTextures(1, &texture);
        glBindTexture(GL_TEXTURE_2D, texture);
        glCompressedTexImage2D(GL_TEXTURE_2D, 0, GLenum(glFormat), SIZE, SIZE, 0, GLsizei(bytes.size()), bytes.data());
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);
        frame.Bind();
        copy.Draw(texture, nullptr, {});
        Pixels seen(SIZE, SIZE);
        glReadPixels(0, 0, SIZE, SIZE, GL_RGBA, GL_UNSIGNED_BYTE, seen.m_colors.data());
        glDeleteTextures(1, &texture);

        const Pixels unpacked = UnpackPixels(format, SIZE, SIZE, bytes);
        int farthest = 0;
        for (size_t i = 0; i < seen.m_colors.size(); ++i) {
            const Color32 a = seen.m_colors[i], b = unpacked.m_colors[i];
            farthest = std::max({farthest, std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b), std::abs(a.a - b.a)});
        }
        EXPECT_LE(farthest, 3) << int(format);
        bytes.pop_back();
        EXPECT_TRUE(UnpackPixels(format, SIZE, SIZE, bytes).IsEmpty());
    }
}

// Black and white: how much of each a pixel has is all that is seen.
TEST(PackedPixels, MixTwoSmallPictures)
{
    const auto picture = [](int bitsForEach, int width, uint32_t shares, uint32_t colors) {
        std::vector<uint8_t> bytes(size_t(width * 8 * bitsForEach / 8));
        for (size_t i = 0; i < bytes.size(); i += 8) {
            std::memcpy(&bytes[i], &shares, 4);
            std::memcpy(&bytes[i + 4], &colors, 4);
        }
        return UnpackPvrtc(bitsForEach, width, 8, bytes);
    };
    constexpr uint32_t BLACK_AND_WHITE = 0xFFFF8000, SPECIAL = 1;
    const auto row = [](const Pixels& pixels) {
        std::string text;
        for (int x = 0; x < 4; ++x) text += std::to_string(pixels.At(x, 1).r) + (pixels.At(x, 1).a ? " " : "- ");
        return text;
    };
    EXPECT_EQ(row(picture(4, 8, 0xE4E4E4E4, BLACK_AND_WHITE)), "0 95 159 255 ");
    EXPECT_EQ(row(picture(4, 8, 0xE4E4E4E4, BLACK_AND_WHITE | SPECIAL)), "0 127 127- 255 ");
    EXPECT_EQ(row(picture(2, 16, 0xAAAAAAAA, BLACK_AND_WHITE)), "0 255 0 255 ");
    EXPECT_EQ(row(picture(2, 16, 0xFFFFFFFE, BLACK_AND_WHITE | SPECIAL)), "255 255 255 255 ") << "those between are as their neighbours";
    EXPECT_EQ(picture(4, 8, 0, 0xFC008000).At(3, 3), Color32(0, 0, 0)) << "the first colour alone";
    EXPECT_EQ(picture(4, 8, 0xFFFFFFFF, 0xFC008000).At(3, 3), Color32(255, 0, 0));
    EXPECT_TRUE(UnpackPvrtc(4, 12, 8, std::vector<uint8_t>(100)).IsEmpty());
}

}
