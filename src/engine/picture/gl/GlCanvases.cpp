/*
 * Turns batches of canvas quads into a vertex buffer and a short list of draw calls, and draws
 * these with shaders that are made on demand for what the quads need. A batch goes through Update,
 * which sends it again when it has changed or its textures have moved; on the way AddQuad joins
 * neighbouring quads into calls. Drawing then runs from Start through Use for each call to End,
 * which puts the shared GL state back. The GpuBatch on the batch carries the result from one frame
 * to the next, and See must have run on it before DrawPart.
 */
#include "engine/picture/gl/GlCanvases.h"
#include "engine/core/World.h"
#include <fmt/format.h>

namespace engine {

// The order counts: DescribeVertex numbers its attributes 0 to 7 in the same way.
static constexpr const char* ATTRIBUTES[] = {"a_position", "a_uv",    "a_place",    "a_halfSize",
                                             "a_measures", "a_color", "a_rimColor", "a_kind"};

// Colours are multiplied by their alpha here, to fit the blending set in Start: (1, 0.5, 0) at
// alpha 0.5 becomes (0.5, 0.25, 0, 0.5). The position is handed on untransformed because the clip
// is given in the same units. u_uv moves pictures alone, so that letters in the same call keep
// their uv.
static constexpr const char* VERTEX_SHADER = R"(
in vec3 a_position;
in vec2 a_uv, a_place, a_halfSize, a_measures;
in vec4 a_color, a_rimColor, a_kind;
uniform mat4 u_toScreen;
uniform vec4 u_uv;
out vec2 v_position, v_uv, v_place;
out vec4 v_color;
out vec2 v_halfSize, v_measures;
out vec4 v_rimColor, v_kind;
void main()
{
    gl_Position = u_toScreen * vec4(a_position, 1.0);
    v_position = a_position.xy;
    v_uv = a_kind.x == 1.0 ? a_uv * u_uv.xy + u_uv.zw : a_uv;
    v_place = a_place;
    v_color = vec4(a_color.rgb * a_color.a, a_color.a);
    v_rimColor = vec4(a_rimColor.rgb * a_rimColor.a, a_rimColor.a);
    v_halfSize = a_halfSize;
    v_measures = a_measures;
    v_kind = a_kind;
}
)";

// Distances are in canvas units, below zero inside. "pixel" is how many of them one pixel of the screen covers.
static constexpr const char* FRAGMENT_SHADER = R"(
in vec2 v_position, v_uv, v_place;
in vec4 v_color;
in vec2 v_halfSize, v_measures;
in vec4 v_rimColor, v_kind;
uniform sampler2D u_picture;
uniform sampler2DArray u_letters;
uniform vec4 u_clip, u_tint;
uniform float u_isMask, u_isLight;
out vec4 o_color;

float ToBox(vec2 place, vec2 halfSize, float radius)
{
    vec2 beyond = abs(place) - halfSize + radius;
    return min(max(beyond.x, beyond.y), 0.0) + length(max(beyond, 0.0)) - radius;
}

bool IsKind(float kind) { return abs(v_kind.x - kind) < 0.5; } // on its way here it may lose a last digit

void main()
{
    float radius = v_measures.x, rim = v_measures.y;
    vec4 color = v_color;
#if defined(HAS_EDGES) || defined(HAS_LETTERS)
    vec2 across = dFdx(v_place), up = dFdy(v_place);
    float pixel = sqrt(max(abs(across.x * up.y - across.y * up.x), 1e-12));
#endif
#ifdef HAS_PICTURE
    if (IsKind(1.0)) color *= texture(u_picture, v_uv);
#endif
#ifdef HAS_EDGES
    if (!IsKind(3.0) && v_halfSize.x > 0.0) {
        float outside = ToBox(v_place, v_halfSize, radius);
        if (IsKind(2.0)) {
            color *= smoothstep(rim, -rim, outside);
        } else {
            if (rim > 0.0) {
                float share = clamp((outside + rim) / pixel + 0.5, 0.0, 1.0);
                color = v_rimColor * share + color * (1.0 - v_rimColor.a * share);
            }
            color *= clamp(0.5 - outside / pixel, 0.0, 1.0);
        }
    }
#endif
#ifdef HAS_LETTERS
    if (IsKind(3.0)) {
        float inside = (texture(u_letters, vec3(v_uv, v_kind.z)).r * 255.0 - 128.0) / 128.0 * SPREAD / v_halfSize.x;
        float edge = pixel + radius;
        color *= clamp(inside / edge + 0.5, 0.0, 1.0);
        color += v_rimColor * clamp((inside + rim) / edge + 0.5, 0.0, 1.0) * (1.0 - color.a);
    }
#endif
#ifdef IS_SIMPLE
    color = max(color, vec4(0.0)); // see TINTED_SHADER
#else
    bvec2 isBelow = lessThan(v_position, u_clip.xy), isAbove = greaterThanEqual(v_position, u_clip.zw);
    if (any(isBelow) || any(isAbove) || color.a < u_isMask) discard;
    color *= vec4(u_tint.rgb * u_tint.a, u_tint.a);
    color.a *= 1.0 - max(v_kind.y / 255.0, u_isLight);
#endif
    o_color = color;
}
)";

// For pictures as they are: software drivers have a fast way for what needs nothing else.
static constexpr const char* PICTURE_SHADER = R"(
in vec2 v_uv;
uniform sampler2D u_picture;
out vec4 o_color;
void main() { o_color = texture(u_picture, v_uv); }
)";

// That way would mix up the colours of corners. The "max" keeps whatever has some from it.
static constexpr const char* TINTED_SHADER = R"(
in vec2 v_uv;
in vec4 v_color;
uniform sampler2D u_picture;
out vec4 o_color;
void main() { o_color = texture(u_picture, v_uv) * max(v_color, vec4(0.0)); }
)";

// Software renderers walk through every branch, so each call has a shader that does only what its quads need.
enum eNeed : uint8_t { PICTURE = 1, EDGES = 2, LETTERS = 4, SIMPLE = 8, TINT = 16 };

static uint8_t NeedsOf(const UiVertex& corner)
{
    // Leaves before the half size is looked at: for letters the shader divides the distance by it,
    // and it is no box with edges.
    if (corner.m_shape == eUiShape::Letter) return LETTERS | TINT;
    // Multiplying by opaque white changes nothing, so such a picture gets by without TINT.
    const bool isPlain = corner.m_shape == eUiShape::Picture && corner.m_color == Color32{255, 255, 255, 255};
    // A white picture without a half size gives 1, a red one 17, and a plain shape with a half
    // size 18.
    return uint8_t((corner.m_shape == eUiShape::Picture ? PICTURE : 0) | (corner.m_halfSize.x > 0 ? EDGES : 0) | (isPlain ? 0 : TINT));
}

// The two short shaders stand in for exact combinations only. With one more need, such as EDGES,
// the text comes from FRAGMENT_SHADER and its defines.
static std::string FragmentShader(size_t needs)
{
    if (needs == (PICTURE | SIMPLE)) return PICTURE_SHADER;
    if (needs == (PICTURE | SIMPLE | TINT)) return TINTED_SHADER;
    // TINT has no define, since FRAGMENT_SHADER multiplies by the colour anyway. The ".0" makes
    // SPREAD a float, as the shader calculates with floats.
    return fmt::format("#define SPREAD {}.0\n{}{}{}{}{}", GlyphAtlas::SPREAD, needs & PICTURE ? "#define HAS_PICTURE\n" : "",
                       needs & EDGES ? "#define HAS_EDGES\n" : "", needs & LETTERS ? "#define HAS_LETTERS\n" : "",
                       needs & SIMPLE ? "#define IS_SIMPLE\n" : "", FRAGMENT_SHADER);
}

// Whether a quad is drawn sooner along with a call, though both then get a shader that does more, than by a call of its own.
static bool IsWorthJoining(const GpuBatch::Call& call, uint8_t needs, float pixels)
{
    constexpr float PIXELS_FOR_A_CALL = 3000;
    // Counts the needs that the joint shader has beyond those in "has"; each is paid for by every
    // pixel that could do without it.
    const auto more = [&](uint8_t has) { return float(std::popcount(uint8_t((call.m_needs | needs) & ~has))); };
    // With equal needs the sum is 0 and joining pays at any size. A call with PICTURE and a quad
    // of 500 pixels with EDGES and TINT: at 1000 pixels the call gives 1000 * 2 + 500 * 1 = 2500
    // and they join, at 2000 it gives 4500 and they don't.
    return call.m_pixels * more(call.m_needs) + pixels * more(needs) < PIXELS_FOR_A_CALL;
}

GlCanvases::GlCanvases(GlDevice& device) : m_device(device), m_missing(device) {}

GlCanvases::ePlace GlCanvases::PlaceOf(const UiState& state, bool isFlat)
{
    if (isFlat) return ePlace::Flat;
    // Opening and closing come before the question for a mask, as they write to the stencil buffer
    // and so are places of their own.
    if (state.m_mask == eUiMask::Open) return ePlace::OpenMask;
    if (state.m_mask == eUiMask::Close) return ePlace::CloseMask;
    return state.HasMask() ? ePlace::InMask : ePlace::BesideMasks;
}

// Each shader takes memory and time to make, so where masks are, which is seldom, a few do for all.
GlCanvases::Look GlCanvases::Look::Widened() const
{
    if (m_place == ePlace::Flat) return *this;
    Look wide = *this;
    // Looks at the needs before they are widened: only a bare picture beside masks keeps its way
    // without blending.
    wide.m_isSolid = m_isSolid && m_place == ePlace::BesideMasks && m_needs == (SIMPLE | PICTURE);
    if (m_needs & (EDGES | LETTERS)) wide.m_needs &= ~SIMPLE;
    // More than needed does no harm: quads whose half size is 0 skip the part for edges. So
    // LETTERS | TINT in a mask becomes EDGES | LETTERS | TINT and shares its program with calls
    // that have both.
    if (!(wide.m_needs & SIMPLE)) wide.m_needs |= EDGES | TINT;
    return wide;
}

std::unique_ptr<GlProgram>& GlCanvases::ProgramOf(const Look& look)
{
    // A number with mixed bases: the needs take 0 to 31, then come two flags and the place.
    // InMask, not solid, filmed, with needs 9 gives ((2 * 2 + 0) * 2 + 1) * 32 + 9 = 297. The
    // highest is 639, the array's last, so a new need or place must also enlarge the array.
    return m_programs[((size_t(look.m_place) * 2 + look.m_isSolid) * 2 + look.m_isFilmed) * 32 + look.m_needs];
}

const GlProgram& GlCanvases::Program(const Look& look)
{
    // A reference into the array, so that the new program stays there for the next call.
    std::unique_ptr<GlProgram>& program = ProgramOf(look);
    if (program) return *program;
    program = std::make_unique<GlProgram>(ATTRIBUTES, VERTEX_SHADER, FragmentShader(look.m_needs));
    program->Use();
    // Texture units stay with a program, so setting them once is enough: pictures are bound to
    // unit 0, and SendLetters binds the letters to unit 1.
    program->Set("u_picture", 0);
    program->Set("u_letters", 1);
    return *program;
}

// GL ignores the name 0, so this also holds when no letters were ever sent.
GlCanvases::~GlCanvases() { glDeleteTextures(1, &m_letters); }

bool GpuBatch::IsStale() const
{
    // The uv in the buffer were already moved to where each texture lay when it was sent. A
    // texture that is gone from the card or has another number there makes them useless, and
    // Update sends the batch again.
    return std::ranges::any_of(m_used, [](const Used& used) {
        const GpuTexture* gpu = GpuTexture::Of(*used.m_texture).get();
        return !gpu || gpu->Number() != used.m_number;
    });
}

// The buffer must be bound already: GL notes it for each attribute and takes the pointers as
// offsets into it.
static void DescribeVertex()
{
    const auto floats = [](GLuint place, GLint count, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, count, GL_FLOAT, GL_FALSE, sizeof(UiVertex), reinterpret_cast<const void*>(offset));
    };
    const auto bytes = [](GLuint place, GLboolean isShare, size_t offset) {
        glEnableVertexAttribArray(place);
        glVertexAttribPointer(place, 4, GL_UNSIGNED_BYTE, isShare, sizeof(UiVertex), reinterpret_cast<const void*>(offset));
    };
    floats(0, 3, offsetof(UiVertex, m_position));
    floats(1, 2, offsetof(UiVertex, m_uv));
    floats(2, 2, offsetof(UiVertex, m_place));
    floats(3, 2, offsetof(UiVertex, m_halfSize));
    // Two floats from the radius on; the shader reads them as radius and rim.
    floats(4, 2, offsetof(UiVertex, m_radius));
    bytes(5, GL_TRUE, offsetof(UiVertex, m_color));
    bytes(6, GL_TRUE, offsetof(UiVertex, m_rimColor));
    // These four bytes are not scaled to 0..1: the shader compares the first with whole numbers,
    // divides the second by 255 itself and takes the third as the layer of the letters.
    bytes(7, GL_FALSE, offsetof(UiVertex, m_shape));
}

void GlCanvases::Send(UiBatch& batch, int halvings, const PixelRect* screen)
{
    m_missing.DrawAll(batch);
    // The layout is described once, when the buffer is made; later on, binding the buffer is
    // enough.
    if (!batch.m_onCard) {
        batch.m_onCard = std::make_shared<GpuBatch>(m_device.Context());
        batch.m_onCard->m_buffer.Bind();
        DescribeVertex();
    }
    GpuBatch& card = *batch.m_onCard;
    card.m_calls.clear();
    card.m_used.clear();
    // What was seen belonged to the old quads; See has to work it out anew.
    card.m_seen.reset();
    // A copy, because the uv are changed below. Done in the batch itself, the next Send would move
    // them a second time.
    m_placed.assign(batch.m_vertices.begin(), batch.m_vertices.end());
    for (size_t i = 0; i < batch.m_commands.size(); ++i) {
        const auto& [state, first, count] = batch.m_commands[i];
        GLuint name = 0;
        bool isTextureSolid = false;
        if (state.m_texture && !state.m_texture->IsReleased()) {
            const GpuTexture& gpu = m_device.Prepare(*state.m_texture, halvings);
            name = gpu.Name();
            isTextureSolid = gpu.IsSolid();
            card.m_used.push_back({state.m_texture.get(), gpu.Number()});
            // For a place that begins at (0.5, 0) and is 0.25 wide and high, the uv (1, 1) becomes
            // (0.75, 0.25).
            const Rect place = gpu.Place();
            // A material moves the picture about in its own place, so there the shader does this.
            for (size_t v = size_t(first) * 4; v < size_t(first + count) * 4 && !state.m_material; ++v)
                if (m_placed[v].m_shape == eUiShape::Picture) m_placed[v].m_uv = place.Min() + m_placed[v].m_uv * place.Size();
        }
        for (uint32_t quad = first; quad < first + count; ++quad) {
            const std::span<UiVertex, 4> corners(&m_placed[size_t(quad) * 4], 4);
            // Works on the copy, before AddQuad asks for the needs again, so a quad that loses its
            // edges here can do with a simpler shader.
            if (screen && NeedsOf(corners[0]) & EDGES) LeaveOutEdges(corners, *screen);
            AddQuad(batch, quad, corners, i, name, isTextureSolid);
        }
    }
    card.m_buffer.Bind();
    card.m_buffer.Send(m_placed.data(), m_placed.size() * sizeof(UiVertex));
    m_device.Counts().m_sentBytes += m_placed.size() * sizeof(UiVertex);
    batch.m_isChanged = false;
}

// Either lengthens the last call or begins a new one. Earlier calls are out of reach: a call is an
// unbroken run of quads, and what lies on top must be drawn later.
void GlCanvases::AddQuad(const UiBatch& batch, uint32_t quad, std::span<const UiVertex, 4> corners, size_t command, GLuint texture,
                         bool isTextureSolid)
{
    const Vector3 side = corners[1].m_position - corners[0].m_position, other = corners[3].m_position - corners[0].m_position;
    // The area between two sides: (10, 0) and (0, 20) give 200. These are pixels only if the
    // batch's units are.
    const float pixels = std::abs(side.x * other.y - side.y * other.x);
    const uint8_t needs = NeedsOf(corners[0]);
    // A quad that reads no picture fits in with any texture, which 0 stands for.
    if (!(needs & PICTURE)) texture = 0;
    const Texture* const picture = batch.m_commands[command].m_state.m_texture.get();
    // A texture other than 0 comes from the command's own, so the pointer isn't null where it is
    // followed.
    const bool isFilmed = texture && picture->IsTarget(), isPicture = (needs & ~TINT) == PICTURE;
    // Shapes with edges and letters are never solid, as their borders are partly transparent. A
    // plain quad is, if all its corners are opaque; a picture also needs a texture that is.
    const bool isSolid = (isPicture ? isTextureSolid : !(needs & ~TINT)) &&
                         std::ranges::all_of(corners, [](const UiVertex& corner) { return corner.m_color.a == 255; });
    std::vector<GpuBatch::Call>& calls = batch.m_onCard->m_calls;
    if (!calls.empty()) {
        GpuBatch::Call& last = calls.back();
        // The call keeps the state of its first command, so a quad of another command may join
        // only when that state does for both. One with a material doesn't join another command's
        // call.
        const bool isSameState =
            last.m_state == command || (batch.m_commands[last.m_state].m_state.MayJoin(batch.m_commands[command].m_state) &&
                                        !batch.m_commands[command].m_state.m_material);
        if (isSameState && (last.m_texture == texture || !last.m_texture || !texture) && IsWorthJoining(last, needs, pixels)) {
            ++last.m_count;
            last.m_isFilmed |= isFilmed;
            // The two are equal or one of them is 0, so the greater one is the texture that is
            // needed.
            last.m_texture = std::max(last.m_texture, texture);
            last.m_needs |= needs;
            last.m_pixels += pixels;
            last.m_hasLight |= corners[0].m_light > 0;
            // One quad without a picture is enough to clear this, and Use then won't take the
            // shaders that do nothing but read the picture.
            last.m_isPicture &= isPicture;
            last.m_isSolid &= isSolid;
            return;
        }
    }
    calls.push_back({quad, 1, texture, command, needs, pixels, corners[0].m_light > 0, isPicture, isSolid, isFilmed});
}

void GlCanvases::SendLetters()
{
    constexpr int PAGE = GlyphAtlas::PAGE;
    GlyphAtlas& atlas = GlyphAtlas::Instance();
    glActiveTexture(GL_TEXTURE1);
    // At least one page, so that there is a texture to bind even before the first letter.
    if (const int pages = std::max(atlas.PageCount(), 1); pages > m_pages) {
        glDeleteTextures(1, &m_letters);
        glGenTextures(1, &m_letters);
        glBindTexture(GL_TEXTURE_2D_ARRAY, m_letters);
        // Twice what is needed, so that it seldom has to grow: the third page on a texture of two
        // makes room for six, if MOST_PAGES allows it.
        m_pages = std::min(pages * 2, GlyphAtlas::MOST_PAGES);
        glTexStorage3D(GL_TEXTURE_2D_ARRAY, 1, GL_R8, PAGE, PAGE, m_pages);
        glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        // The new texture is empty, so the pages sent to the old one have to go out again.
        atlas.MarkChanged();
    }
    glBindTexture(GL_TEXTURE_2D_ARRAY, m_letters);
    atlas.TakeChanges([&](int page, int firstRow, std::span<const uint8_t> texels) {
        // Rows are packed without gaps, while GL expects them to begin at multiples of 4 bytes.
        // That default is put back afterwards for other uploads.
        glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, firstRow, page, PAGE, int(texels.size()) / PAGE, 1, GL_RED, GL_UNSIGNED_BYTE,
                        texels.data());
        glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
        m_device.Counts().m_sentBytes += texels.size();
    });
    // Use binds pictures to whichever unit is active, and the shaders look for them in unit 0.
    glActiveTexture(GL_TEXTURE0);
}

// Levels of masks are counted in the stencil buffer.
static void SetMask(const UiState& state)
{
    // Quads that open or close a mask change the stencil buffer alone and leave no colour.
    const bool isSeen = state.m_mask <= eUiMask::Outside;
    glColorMask(isSeen, isSeen, isSeen, isSeen);
    if (!state.HasMask()) return glDisable(GL_STENCIL_TEST);
    glEnable(GL_STENCIL_TEST);
    const bool isOpening = state.m_mask == eUiMask::Open;
    // Opening level 2 passes where the count is 1 and makes it 2; what is inside passes at 2;
    // closing passes at 2 and makes it 1 again. Where quads of one opening overlap, the second
    // finds 2 instead of 1, so nothing is counted twice.
    glStencilFunc(GL_EQUAL, isOpening ? state.m_maskLevel - 1 : state.m_maskLevel, 0xFF);
    glStencilOp(GL_KEEP, GL_KEEP, isOpening ? GL_INCR : state.m_mask == eUiMask::Close ? GL_DECR : GL_KEEP);
}

// Drivers finish a shader when something is drawn with it for the first time.
bool GlCanvases::PrepareNext(GlFrame& frame)
{
    using enum ePlace;
    // Looks with a place other than Flat stand here as Widened leaves them. Use asks for widened
    // ones, so any other would be made in vain.
    static constexpr Look g_usual[] = {
        {SIMPLE | PICTURE},
        {SIMPLE | PICTURE, Flat, true},
        {SIMPLE | PICTURE | TINT},
        {SIMPLE | PICTURE | TINT, Flat, true},
        {SIMPLE | TINT},
        {SIMPLE | TINT, Flat, true},
        {SIMPLE | EDGES | TINT},
        {SIMPLE | LETTERS | TINT},
        {TINT},
        {PICTURE | TINT},
        {EDGES | TINT},
        {LETTERS | TINT},
        {PICTURE | EDGES | TINT},
        {PICTURE | LETTERS | TINT},
        {EDGES | LETTERS | TINT},
        {PICTURE | EDGES | LETTERS | TINT},
        {SIMPLE | PICTURE, BesideMasks},
        {SIMPLE | PICTURE, BesideMasks, true},
        {SIMPLE | PICTURE | TINT, BesideMasks},
        {SIMPLE | TINT, BesideMasks},
        {EDGES | TINT, BesideMasks},
        {PICTURE | EDGES | TINT, BesideMasks},
        {EDGES | LETTERS | TINT, BesideMasks},
        {PICTURE | EDGES | LETTERS | TINT, BesideMasks},
        {EDGES | TINT, OpenMask},
        {PICTURE | EDGES | TINT, OpenMask},
        {SIMPLE | PICTURE, InMask},
        {SIMPLE | PICTURE | TINT, InMask},
        {EDGES | TINT, InMask},
        {PICTURE | EDGES | TINT, InMask},
        {EDGES | TINT, CloseMask},
        {PICTURE | EDGES | TINT, CloseMask},
        {SIMPLE | PICTURE, Flat, false, true},
        {SIMPLE | PICTURE | TINT, Flat, false, true},
        {PICTURE | EDGES | LETTERS | TINT, Flat, false, true},
    };
    // DrawNothing fills the slot of the look that is found, so each call gets one further and
    // makes one shader at most.
    const Look* next = std::ranges::find_if(g_usual, [this](const Look& look) { return !ProgramOf(look); });
    if (next == std::end(g_usual)) return false;
    DrawNothing(*next, frame);
    return true;
}

void GlCanvases::DrawNothing(const Look& look, GlFrame& frame)
{
    // Four equal corners enclose no area, so no pixel changes.
    static constexpr UiVertex g_nowhere[4] = {};
    UiState state;
    // Level 1 for the three places with masks, so that SetMask turns the stencil test on as it
    // does for real quads.
    state.m_maskLevel = look.m_place >= ePlace::InMask;
    if (look.m_place == ePlace::OpenMask) state.m_mask = eUiMask::Open;
    if (look.m_place == ePlace::CloseMask) state.m_mask = eUiMask::Close;
    const std::shared_ptr<Texture> picture = look.m_isFilmed ? Texture::CreateTarget(3, 3) : Texture::Create(3, 3);
    const GLuint name = m_device.Prepare(*picture, 0).Name();
    look.m_place == ePlace::Flat ? frame.BindFlat() : frame.Bind();
    GpuBatch nothing(m_device.Context());
    // Binds the buffer, which DescribeVertex and the sending below rely on.
    Start(nothing);
    SetMask(state);
    glBindTexture(GL_TEXTURE_2D, name);
    DescribeVertex();
    nothing.m_buffer.Send(g_nowhere, sizeof g_nowhere);
    if (look.m_isSolid) glDisable(GL_BLEND);
    Program(look).Use();
    m_device.DrawQuads(0, 1);
    End();
}

// The pixels whose middles lie in a rectangle.
static PixelRect PixelsOf(const Rect& clip)
{
    // From 10.2 to 20.7 gives 10 and 21, the end not included: pixels 10 to 20, with middles from
    // 10.5 to 20.5. The clamp comes first because a float beyond the range of an int, as a clip
    // without bounds may have, can't be converted.
    const auto first = [](float at) { return int(std::ceil(std::clamp(at, -1e6f, 1e6f) - 0.5f)); };
    return {first(clip.x), first(clip.y), first(clip.XMax()), first(clip.YMax())};
}

void GlCanvases::Use(const GpuBatch::Call& call, const UiState& state, const Matrix4& toScreen, int halvings, const PixelRect* part,
                     bool isFlat)
{
    constexpr float SEEN_BY_MASKS = 0.5f, WORTH_A_SHADER = 50000; // pixels
    // Simple shaders know no clip, mask, material or added light, so none of these may be in play.
    // With a part, the scissor does the clipping instead.
    const bool mayBeSimple =
        !call.m_hasLight && !state.m_material && state.m_mask == eUiMask::Inside && (part || state.m_clip == UiState::EVERYWHERE);
    const bool isPicture = (call.m_needs & ~TINT) == PICTURE;
    // For bare pictures the simple shader is taken at any size; other calls must cover enough
    // pixels to pay for one more shader.
    const bool isSimple = mayBeSimple && (isPicture ? call.m_isPicture : call.m_pixels > WORTH_A_SHADER);
    // Without SIMPLE the tint makes no difference to the shader's text, so setting it saves a
    // second program with the same one.
    const uint8_t needs = call.m_needs | (isSimple ? SIMPLE : TINT);
    const Look look = Look{needs, PlaceOf(state, isFlat), isSimple && call.m_isSolid, call.m_isFilmed}.Widened();
    const GlProgram& program = Program(look);
    program.Use();
    (look.m_isSolid ? glDisable : glEnable)(GL_BLEND);
    program.Set("u_toScreen", toScreen);
    glBindTexture(GL_TEXTURE_2D, call.m_texture);
    program.Set("u_clip", part ? UiState::EVERYWHERE : state.m_clip);
    if (part) ScissorTo(PixelsOf(state.m_clip).Common(*part)); // takes less than asking each pixel
    // Where a mask is drawn, pixels with less than half the alpha are discarded and don't count
    // for it. At 0 nothing is discarded.
    program.Set("u_isMask", state.m_mask <= eUiMask::Outside ? 0.0f : SEEN_BY_MASKS);
    SetMask(state);
    Vector4 uv{1, 1, 0, 0};
    Color tint = Color::White();
    float isLight = 0;
    if (state.m_material) {
        const Rect place = state.m_texture ? m_device.Prepare(*state.m_texture, halvings).Place() : Rect{0, 0, 1, 1};
        // Send left these uv as they were, so the material's movement and the texture's place are
        // joined here. Scale 2 and offset 0 in a place that begins at 0.5 and is 0.25 wide give
        // 0.5 and 0.5: a u of 0.5 ends at 0.75.
        const Vector2 scale = state.m_material->TextureScale() * place.Size();
        const Vector2 offset = place.Min() + state.m_material->TextureOffset() * place.Size();
        uv = {scale.x, scale.y, offset.x, offset.y};
        tint = state.m_material->MainColor();
        // Takes the alpha to 0 in the shader, and with the blending from Start the colour is then
        // added to what lies below.
        isLight = state.m_material->HasKeyword("ADDITIVE");
    }
    program.Set("u_uv", uv);
    program.Set("u_tint", tint);
    program.Set("u_isLight", isLight);
}

// Melts all that Use reads from a material, apart from its texture's place, into one number, so
// that See can notice a change without keeping a copy.
static uint64_t LookOf(const Material& material)
{
    const Color color = material.MainColor();
    const Vector2 scale = material.TextureScale(), offset = material.TextureOffset();
    uint64_t look = material.HasKeyword("ADDITIVE");
    for (const float part : {color.r, color.g, color.b, color.a, scale.x, scale.y, offset.x, offset.y})
        look = (look ^ std::bit_cast<uint32_t>(part)) * 0x9E3779B97F4A7C15u;
    return look;
}

// Of what no batch notices: materials, and textures that cameras draw into.
static uint64_t MovementOf(const UiState& state)
{
    const uint64_t look = state.m_material ? LookOf(*state.m_material) : 0;
    // What a camera draws may differ in each frame, so the frame's number makes the look a new one
    // every time.
    return state.m_texture && state.m_texture->IsTarget() ? look + World::Current().Frame() : look;
}

std::shared_ptr<const SeenQuads> GlCanvases::See(UiBatch& batch, const PixelRect& screen, int halvings)
{
    static const auto g_nothing = std::make_shared<const SeenQuads>();
    if (batch.IsEmpty()) return g_nothing;
    // Comes first: it makes m_onCard if there is none, and if it sends the batch, it drops m_seen,
    // so that nothing outdated is returned below.
    Update(batch, halvings, &screen);
    GpuBatch& card = *batch.m_onCard;
    uint64_t movement = 0;
    for (const UiBatch::Command& command : batch.m_commands) movement = movement * 31 + MovementOf(command.m_state);
    // Handing out the same object tells the caller that nothing has changed.
    if (card.m_seen && card.m_movement == movement && card.m_screen == screen) return card.m_seen;
    card.m_movement = movement;
    card.m_screen = screen;
    const auto seen = std::make_shared<SeenQuads>();
    for (const auto& [state, first, count] : batch.m_commands) {
        const GpuTexture* texture = state.m_texture ? GpuTexture::Of(*state.m_texture).get() : nullptr;
        // With the texture's number in it, a picture counts as changed when the card has its
        // texture anew; shapes in the same command don't.
        const uint64_t look = MovementOf(state), pictured = look + (texture ? texture->Number() : 0) * 31;
        for (uint32_t quad = first; quad < first + count; ++quad) {
            // Taken from the batch, not from m_placed, which holds whichever batch was sent last.
            const std::span<const UiVertex, 4> corners(&batch.m_vertices[size_t(quad) * 4], 4);
            const bool isPicture = corners[0].m_shape == eUiShape::Picture;
            // One entry for each quad and in their order, as DrawPart looks them up by the quad's
            // number.
            seen->Add(corners, state, isPicture ? pictured : look, texture && texture->IsSolid());
        }
    }
    seen->LeaveOutBelow(screen);
    return card.m_seen = seen;
}

bool GlCanvases::BringPictures(const UiBatch& batch, int halvings)
{
    const bool isAsSent = !batch.m_isChanged && batch.m_onCard && !batch.m_onCard->IsStale();
    return isAsSent || m_missing.BringSome(batch, halvings);
}

void GlCanvases::Update(UiBatch& batch, int halvings, const PixelRect* screen)
{
    if (batch.m_isChanged || !batch.m_onCard || batch.m_onCard->IsStale()) return Send(batch, halvings, screen);
    // Nothing is sent, so Prepare isn't called for these textures; the device hears of their use
    // here.
    for (const GpuBatch::Used& used : batch.m_onCard->m_used) m_device.Use(*used.m_texture);
}

void GlCanvases::Start(const GpuBatch& card)
{
    SendLetters();
    glEnable(GL_BLEND);
    // For colours already multiplied by their alpha. With alpha 0 a colour is purely added, which
    // is how light works here.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    card.m_buffer.Bind();
}

void GlCanvases::End()
{
    // Undoes what SetMask and solid calls may have left behind, for whoever draws next.
    glDisable(GL_STENCIL_TEST);
    glEnable(GL_BLEND);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

void GlCanvases::Draw(UiBatch& batch, const Matrix4& toScreen, int halvings)
{
    if (batch.IsEmpty()) return;
    // Without a screen, so edges stay in, and the shader does the clipping.
    Update(batch, halvings);
    Start(*batch.m_onCard);
    for (const GpuBatch::Call& call : batch.m_onCard->m_calls) {
        Use(call, batch.m_commands[call.m_state].m_state, toScreen, halvings);
        m_device.DrawQuads(call.m_first, call.m_count);
    }
    End();
}

// See must have been called since the batch last changed: m_onCard and m_seen are used unasked,
// and Send empties the latter.
void GlCanvases::DrawPart(UiBatch& batch, const Matrix4& toScreen, int halvings, const PixelRect& part, uint32_t firstQuad)
{
    constexpr uint32_t WORTH_A_CALL = 24; // quads in a row that lie beside the part
    if (batch.IsEmpty()) return;
    const GpuBatch& card = *batch.m_onCard;
    const std::vector<SeenQuads::Quad>& quads = card.m_seen->Quads();
    const bool isFlat = !batch.HasMasks();
    Start(card);
    for (const GpuBatch::Call& call : card.m_calls) {
        const uint32_t end = call.m_first + call.m_count;
        const bool isMask = batch.m_commands[call.m_state].m_state.m_mask > eUiMask::Outside;
        bool isInUse = false;
        for (uint32_t quad = std::max(call.m_first, firstQuad); quad < end;) {
            // Quads of masks are drawn even when hidden, because the stencil count depends on
            // them.
            if (!quads[quad].m_area.Overlaps(part) || (!isMask && card.m_seen->IsHidden(quad, part))) {
                ++quad;
                continue;
            }
            uint32_t last = quad;
            // A run goes on over short gaps. If quads 3, 10 and 40 touch the part, 3 to 10 become
            // one draw and 40, which is 30 further on, another. Those in the gap lie beside the
            // part, where the scissor cuts them off.
            for (uint32_t next = quad + 1; next < end && next <= last + WORTH_A_CALL; ++next)
                if (quads[next].m_area.Overlaps(part)) last = next;
            // Left until the first quad that is drawn, so a call with nothing in this part costs
            // no change of state.
            if (!std::exchange(isInUse, true)) Use(call, batch.m_commands[call.m_state].m_state, toScreen, halvings, &part, isFlat);
            m_device.DrawQuads(quad, last + 1 - quad);
            quad = last + 1;
        }
    }
    End();
    // Use narrowed the scissor to the clip of the last call; the caller gets the whole part back.
    ScissorTo(part);
}

}
