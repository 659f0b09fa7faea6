#pragma once
// A picture that can be drawn. It is handed to the graphics card when it is first used, so it exists and has its size without one.
// Loaded from "Textures/...": SVG, PNG or JPEG under pictures/.
#include "engine/core/Asset.h"
#include "engine/picture/Pixels.h"
#include <map>

namespace engine {

enum class eFilter : uint8_t { Point, Bilinear, Trilinear };
enum class eWrap : uint8_t { Clamp, Repeat, Mirror };

class GpuTexture;

class Texture : public Asset, public std::enable_shared_from_this<Texture> {
public:
    static constexpr int LARGEST_SHARED = 256; // the sides up to which pictures may lie together on a sheet of the card

    static std::shared_ptr<Texture> Create(int width, int height, Color32 color = {255, 255, 255, 255});
    static std::shared_ptr<Texture> Create(Pixels pixels);
    static std::shared_ptr<Texture> Decode(std::span<const uint8_t> bytes); // none when they are no picture
    // For pictures that are packed for graphics cards see UnpackPixels.
    static std::shared_ptr<Texture> CreateTarget(int width, int height); // what cameras draw into
    ~Texture() override;

    int Width() const { return m_width; }
    int Height() const { return m_height; }
    Vector2 Size() const { return {float(m_width), float(m_height)}; }
    // The same picture for a place of that many screen pixels. Vector pictures are drawn anew for it and kept; others answer themselves.
    // Ask with the size at rest, not with every step of a movement. <svg class="soft" ...> is light that looks the same from a picture of any
    // size: it is drawn once.
    std::shared_ptr<Texture> ForSize(Vector2 pixels);

    const Pixels& GetPixels() const; // read back from the card when it is a target
    // What GetPixels would have to draw: none once that is done. Whoever has drawn it elsewhere gives the pixels.
    std::shared_ptr<const std::string> Drawing() const { return m_isReleased || !m_pixels.IsEmpty() ? nullptr : m_svg; }
    void SetDrawn(Pixels pixels) const { m_pixels = std::move(pixels); }
    void SetPixels(Pixels pixels);
    void SetFilter(eFilter filter);
    void SetWrap(eWrap wrap);
    eFilter Filter() const { return m_filter; }
    eWrap Wrap() const { return m_wrap; }
    bool IsTarget() const { return m_isTarget; }
    size_t Bytes() const override; // what it takes on the card
    void Release();                // frees its pixels at once; it draws nothing from then on
    bool IsReleased() const { return m_isReleased; }

private:
    friend class GpuTexture;
    Texture() = default;
    static std::shared_ptr<Texture> FromFile(const std::string& file);

    int m_width = 0, m_height = 0;
    eFilter m_filter = eFilter::Bilinear;
    eWrap m_wrap = eWrap::Clamp;
    bool m_isTarget = false, m_isReleased = false, m_isSoft = false;
    mutable Pixels m_pixels;
    std::shared_ptr<const std::string> m_svg;
    std::map<std::pair<int, int>, std::shared_ptr<Texture>> m_drawn; // of a vector picture, by size
    std::shared_ptr<GpuTexture> m_gpu;
    static const bool g_kind;
};

}
