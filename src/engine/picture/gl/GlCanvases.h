#pragma once
// Draws the batches of canvases on a graphics card.
#include "engine/picture/gl/GlFrame.h"
#include "engine/picture/gl/GlProgram.h"
#include "engine/picture/gl/GlyphAtlas.h"
#include "engine/picture/gl/MissingPictures.h"
#include "engine/picture/gl/SeenQuads.h"

namespace engine {

// A batch as the card has it.
class GpuBatch {
public:
    struct Call {
        uint32_t m_first, m_count;
        GLuint m_texture; // 0: any
        size_t m_state;   // the command that it began with
        uint8_t m_needs;  // what its shader must do
        float m_pixels;   // about
        bool m_hasLight;  // some of it adds to what lies below
        bool m_isPicture; // no shapes among it
        bool m_isSolid;   // nothing of what lies below is seen through it
        bool m_isFilmed;  // its texture is one that a camera draws
    };
    struct Used {
        const Texture* m_texture; // lives while the batch's commands do
        uint64_t m_number;        // of what the card had of it
    };
    explicit GpuBatch(const std::shared_ptr<GlContext>& context) : m_buffer(context) {}
    GpuBuffer m_buffer;
    std::vector<Call> m_calls;
    std::vector<Used> m_used;
    std::shared_ptr<const SeenQuads> m_seen; // of a batch that lies on the screen
    PixelRect m_screen;                      // which had this size then
    uint64_t m_movement = 0;                 // of what moves by itself: materials and what cameras draw into
    bool IsStale() const;                    // a texture has another place by now
};

class GlCanvases {
public:
    explicit GlCanvases(GlDevice& device);
    ~GlCanvases();
    MissingPictures& Missing() { return m_missing; }
    // Whether it can be drawn without keeping the frame waiting. Else some more of its pictures are there in the next one.
    bool BringPictures(const UiBatch& batch, int halvings);
    bool PrepareNext(GlFrame& frame); // makes one of the usual shaders and draws nothing with it there; false when it has them all
    void Draw(UiBatch& batch, const Matrix4& toScreen, int halvings);
    void DrawPart(UiBatch& batch, const Matrix4& toScreen, int halvings, const PixelRect& part, uint32_t firstQuad); // seen before
    // As it is now; the same object while it looks the same. Its units are pixels.
    std::shared_ptr<const SeenQuads> See(UiBatch& batch, const PixelRect& screen, int halvings);

private:
    void Update(UiBatch& batch, int halvings, const PixelRect* screen = nullptr); // on the card; in pixels of the screen, if any
    void Start(const GpuBatch& card);
    static void End();
    void Send(UiBatch& batch, int halvings, const PixelRect* screen);
    void SendLetters();
    static void AddQuad(const UiBatch& batch, uint32_t quad, std::span<const UiVertex, 4> corners, size_t command, GLuint texture,
                        bool isTextureSolid);
    // Units are pixels of the screen when only a part of that is drawn.
    void Use(const GpuBatch::Call& call, const UiState& state, const Matrix4& toScreen, int halvings, const PixelRect* part = nullptr,
             bool isFlat = false);
    // Where a quad is drawn, for which drivers finish a shader anew.
    enum class ePlace : uint8_t { Flat, BesideMasks, InMask, OpenMask, CloseMask };
    static ePlace PlaceOf(const UiState& state, bool isFlat);
    struct Look {
        uint8_t m_needs;
        ePlace m_place = ePlace::Flat;
        bool m_isSolid = false;  // without blending
        bool m_isFilmed = false; // see GpuBatch::Call
        Look Widened() const;
    };
    std::unique_ptr<GlProgram>& ProgramOf(const Look& look);
    const GlProgram& Program(const Look& look); // made when first used
    void DrawNothing(const Look& look, GlFrame& frame);
    GlDevice& m_device;
    // For all that quads may need and each place, made when first used. One program for several places would do, but what software drivers
    // keep on the disk of its later forms they find again only after several starts.
    std::array<std::unique_ptr<GlProgram>, 32 * 5 * 2 * 2> m_programs;
    GLuint m_letters = 0;
    int m_pages = 0;
    std::vector<UiVertex> m_placed;
    MissingPictures m_missing;
};

}
