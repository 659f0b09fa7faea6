/*
 * Flattens the tree below a canvas into scopes and items, and makes from them a batch to draw or a
 * list of graphics hit by a pointer. Collect walks the tree and has to run again when the tree
 * changes. Refresh then works out the colour and clip of the scopes and the place and bounds of
 * the items, on which Draw relies. A scope names the one around it by index and is stored after
 * it, so a single forward pass settles them all. For pointers the way is reversed: items from last
 * to first, scopes from the inside out.
 */
#include "engine/ui/canvas/CanvasList.h"
#include "engine/core/Scratch.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/CanvasRaycaster.h"
#include "engine/ui/canvas/Graphic.h"
#include "engine/ui/canvas/Mask.h"
#include "engine/ui/canvas/Shade.h"

namespace engine {

template <class T> static const T* As(const Component& component)
{
    // Null means that the component is no T, and the chains of tests below rest on that. The
    // const_cast only serves Cast's parameter, as the result is const again.
    return static_cast<const T*>(component.GetType().Cast(const_cast<Component*>(&component), typeid(T)));
}

void CanvasList::Collect(const Canvas& canvas)
{
    m_canvas = &canvas;
    m_scopes.clear();
    m_items.clear();
    Enter(canvas.Owner(), -1);
}

// A canvas with an order of its own isn't cut off by the masks around it, but it fades and lets pointers through with the groups above.
struct GroupsAbove {
    float m_alpha = 1;
    bool m_catchPointers = true;
    explicit GroupsAbove(const Canvas& canvas)
    {
        // Starts at the parent, since a group on the canvas's own object is already in the list's
        // first scope. Groups of 0.5 and 0.8 make 0.4.
        for (const SceneObject* above = canvas.Owner().Parent(); above; above = above->Parent()) {
            const CanvasGroup* group = above->Get<CanvasGroup>();
            if (!group || !group->IsRunning()) continue;
            m_alpha *= group->Alpha();
            m_catchPointers &= group->CatchesPointers();
            // Stands last because a group that ignores those above still counts itself.
            if (group->IgnoresGroupsAbove()) break;
        }
    }
};

// Copies only what isn't looked up through m_above later. Group, clip, area and raycaster stay
// unset: with the group copied, RefreshScope would apply an alpha of 0.5 twice and get 0.25.
CanvasList::Scope CanvasList::Within(int scope) const
{
    Scope inner{scope};
    if (scope < 0) return inner;
    inner.m_maskLevel = m_scopes[size_t(scope)].m_maskLevel;
    inner.m_isAroundHole = m_scopes[size_t(scope)].m_isAroundHole;
    inner.m_shade = m_scopes[size_t(scope)].m_shade;
    inner.m_isShaded = m_scopes[size_t(scope)].m_isShaded;
    inner.m_keepsDetail = m_scopes[size_t(scope)].m_keepsDetail;
    return inner;
}

int CanvasList::Add(const Scope& scope)
{
    m_scopes.push_back(scope);
    return int(m_scopes.size()) - 1;
}

// The scope that holds on the object and below: a new one when it has a group, a rectangle to cut off by or a canvas.
int CanvasList::Open(const SceneObject& object, int scope)
{
    Scope opened = Within(scope);
    // The canvas's own object comes in with -1 and gets a scope in any case, so that every item
    // has a valid index.
    bool isNew = scope < 0;
    for (const auto& held : object.Components()) {
        const Component& component = *held;
        if (const auto* raycaster = As<CanvasRaycaster>(component)) {
            opened.m_raycaster = raycaster; // also a disabled one: it stops the pointers
        } else if (!component.IsRunning()) {
            continue;
        } else if (const auto* group = As<CanvasGroup>(component)) {
            opened.m_group = group;
            opened.m_keepsDetail |= group->KeepsDetail();
        } else if (const auto* shade = As<IShade>(component)) {
            opened.m_shade = shade;
            // A nearer shade replaces the outer one, but colours nothing until its shaded object
            // is reached.
            opened.m_isShaded = false;
        } else if (As<RectMask>(component)) {
            opened.m_isClip = true;
            opened.m_area = &RectTransform::Of(object);
        } else {
            continue;
        }
        isNew = true;
    }
    // The shaded object may lie further down than the shade. The scopes between them only carry
    // the shade along, and the colour begins here.
    if (opened.m_shade && &opened.m_shade->ShadedObject() == &object) isNew = opened.m_isShaded = true;
    return isNew ? Add(opened) : scope;
}

// The scope that holds below an object with a mask.
int CanvasList::OpenMask(const Mask& mask, int scope)
{
    Scope opened = Within(scope);
    opened.m_isAroundHole = mask.IsHole();
    // An ordinary mask raises the level for what is below it and holds pointers to its rectangle.
    // A hole does neither: it only has its contents drawn outside the mask.
    if (!mask.IsHole()) {
        ++opened.m_maskLevel;
        opened.m_area = &RectTransform::Of(mask);
    }
    return Add(opened);
}

// Adds the object's graphics, then its children, so that later items lie on top. What is on the
// object itself gets the scope opened for it; the children get the mask's scope if there is one.
void CanvasList::Enter(const SceneObject& object, int above)
{
    const Canvas* nested = object.Get<Canvas>();
    if (nested && nested != m_canvas && (!nested->IsRunning() || nested->HasOwnOrder())) return; // draws itself, or is switched off
    const int scope = Open(object, above);
    const Mask* mask = object.Get<Mask>();
    // Without a graphic there is no shape to mask with, so the mask is passed over.
    if (mask && (!mask->IsRunning() || !object.Get<Graphic>())) mask = nullptr;
    const int below = mask ? OpenMask(*mask, scope) : scope;
    Graphic* masking = nullptr;
    for (const auto& component : object.Components()) {
        auto* graphic = component->IsRunning() ? const_cast<Graphic*>(As<Graphic>(*component)) : nullptr;
        if (!graphic) continue;
        const bool isMasking = mask && !masking;
        // The first running graphic does the masking. If it is to be seen as well, it goes in
        // before its mask opens and with the outer scope, so it isn't cut by itself.
        if (!isMasking || mask->ShowsGraphic()) m_items.push_back({graphic, scope});
        if (isMasking) m_items.push_back({masking = graphic, below, eUiMask::Open});
    }
    for (const auto& child : object.Children())
        if (child->IsActive()) Enter(*child, below);
    // Comes after all children, so that Open and Close nest as the objects do and what follows the
    // object is no longer masked by it.
    if (masking) m_items.push_back({masking, below, eUiMask::Close});
}

// All four corners are needed because the place may be turned: a square of side 2, turned by 45
// degrees, has a box about 2.83 wide.
static Rect BoundsOf(const Matrix4& place, const Rect& area)
{
    Vector2 min{1e9f, 1e9f}, max{-1e9f, -1e9f};
    for (const Vector2 corner : {area.Min(), Vector2{area.x, area.YMax()}, area.Max(), Vector2{area.XMax(), area.y}}) {
        const Vector3 point = place.Point(corner);
        min = {std::min(min.x, point.x), std::min(min.y, point.y)};
        max = {std::max(max.x, point.x), std::max(max.y, point.y)};
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

static Rect Common(const Rect& a, const Rect& b)
{
    const Vector2 min{std::max(a.x, b.x), std::max(a.y, b.y)}, max{std::min(a.XMax(), b.XMax()), std::min(a.YMax(), b.YMax())};
    // Areas that don't meet get a size of zero and not a negative one: 0 to 10 and 20 to 30 give a
    // width of 0.
    return {min.x, min.y, std::max(0.0f, max.x - min.x), std::max(0.0f, max.y - min.y)};
}

bool CanvasList::RefreshScope(Scope& scope, const Matrix4& fromWorld, float alphaAbove)
{
    const Scope* above = scope.m_above >= 0 ? &m_scopes[size_t(scope.m_above)] : nullptr;
    // The scope above has been refreshed already, so its alpha holds the product of the groups
    // around it. Only the outermost scope takes the alpha from beyond the canvas.
    float alpha = above ? above->m_color.a : alphaAbove;
    Rect clip = above ? above->m_clip : UiState::EVERYWHERE;
    // With 0.5 from above, a group of 0.8 gives 0.4, or 0.8 if it ignores the groups above.
    if (scope.m_group) alpha = scope.m_group->Alpha() * (scope.m_group->IgnoresGroupsAbove() ? 1 : alpha);
    if (scope.m_isClip) clip = Common(clip, BoundsOf(fromWorld * scope.m_area->ToWorld(), scope.m_area->LocalRect()));
    const Color color = (scope.m_isShaded ? scope.m_shade->Shade() : Color::White()).WithAlpha(alpha);
    const bool isChanged = color != scope.m_color || clip != scope.m_clip;
    scope.m_color = color;
    scope.m_clip = clip;
    return isChanged;
}

static Rect BoundsOf(const Matrix4& place, const UiMesh& mesh)
{
    Vector2 min{1e9f, 1e9f}, max{-1e9f, -1e9f};
    for (const UiVertex& vertex : mesh.m_vertices) {
        min = {std::min(min.x, vertex.m_position.x), std::min(min.y, vertex.m_position.y)};
        max = {std::max(max.x, vertex.m_position.x), std::max(max.y, vertex.m_position.y)};
    }
    return BoundsOf(place, Rect{min.x, min.y, max.x - min.x, max.y - min.y});
}

// Moving a canvas through the world gives each matrix another last digit: that is no change.
static bool IsNear(const Matrix4& a, const Matrix4& b)
{
    for (size_t i = 0; i < 16; ++i)
        if (std::abs(a.m[i] - b.m[i]) > (i < 12 ? 1e-4f : 1e-2f)) return false;
    return true;
}

// How much finer or coarser a graphic is drawn than canvas units are: in steps, so that nothing is made anew while something grows.
static float DetailFor(const Matrix4& place, float pixelsPerUnit)
{
    constexpr float MOST_STRETCHED = 1.3f, COARSEST = 0.125f, FINEST = 4;
    const float* m = place.m;
    const float scale = std::max(Vector3(m[0], m[1], m[2]).Length(), Vector3(m[4], m[5], m[6]).Length()) / pixelsPerUnit;
    if (!(scale > COARSEST)) return COARSEST; // nor is it a number on a canvas of no size
    // Rounds up to a power of two once the stretch allowed is used up: scale 1 gives 1 / 1.3 =
    // 0.77 and so detail 1, scale 1.5 gives 1.15 and so 2. A scale of 10 is held at 4.
    return std::exp2(std::ceil(std::log2(std::min(scale / MOST_STRETCHED, FINEST))));
}

bool CanvasList::RefreshItem(Item& item, const Matrix4& fromWorld, bool isCanvasMoved, float pixelsPerUnit)
{
    Graphic& graphic = *item.m_graphic;
    if (!graphic.Draws()) return false;
    const Transform& transform = graphic.GetTransform();
    const Matrix4& toWorld = transform.ToWorld();
    bool isChanged = false;
    // The multiplication is left out while neither the canvas nor the graphic has moved.
    if (isCanvasMoved || transform.Version() != item.m_placeVersion) {
        item.m_placeVersion = transform.Version();
        const Matrix4 place = fromWorld * toWorld;
        isChanged = !IsNear(place, item.m_place);
        // A place that is near enough leaves the old one standing. Later ones are compared with
        // that, so slow movement adds up until it counts.
        if (isChanged) item.m_place = place;
        item.m_detail = m_scopes[size_t(item.m_scope)].m_keepsDetail ? 1 : DetailFor(place, pixelsPerUnit);
    }
    // May make the mesh anew for this detail, so the version is read only afterwards; otherwise
    // the new mesh would go unnoticed in this pass.
    graphic.Refresh(pixelsPerUnit * item.m_detail);
    isChanged |= graphic.MeshVersion() != item.m_meshVersion || graphic.Tint() != item.m_tint;
    if (!isChanged) return false;
    item.m_meshVersion = graphic.MeshVersion();
    item.m_tint = graphic.Tint();
    item.m_bounds = BoundsOf(item.m_place, graphic.Mesh());
    return true;
}

bool CanvasList::Refresh(const Matrix4& fromWorld, float pixelsPerUnit)
{
    const bool isCanvasMoved = std::memcmp(&fromWorld, &m_fromWorld, sizeof fromWorld) != 0;
    m_fromWorld = fromWorld;
    bool isChanged = false;
    const float alphaAbove = GroupsAbove(*m_canvas).m_alpha;
    // The scopes come first, and |= makes the call for each of them and each item. With || the
    // refreshing would end at the first change.
    for (Scope& scope : m_scopes) isChanged |= RefreshScope(scope, fromWorld, alphaAbove);
    for (Item& item : m_items) isChanged |= RefreshItem(item, fromWorld, isCanvasMoved, pixelsPerUnit);
    return isChanged;
}

static Color32 Multiplied(Color32 color, Color tint)
{
    // The added half rounds to the nearest step, 255 by 0.5 giving 128, and the clamp catches
    // tints above 1.
    auto part = [](uint8_t value, float by) { return uint8_t(std::clamp(float(value) * by + 0.5f, 0.0f, 255.0f)); };
    return {part(color.r, tint.r), part(color.g, tint.g), part(color.b, tint.b), part(color.a, tint.a)};
}

// All that a mask's graphic covers, however faint it is drawn; but not its soft shadow.
static void MakeMask(std::span<UiVertex> vertices)
{
    for (UiVertex& vertex : vertices) vertex.m_color.a = vertex.m_shape == eUiShape::Shadow ? 0 : 255;
}

// Pictures change places with shapes and letters beside them, so that more of a kind follow each other: that takes fewer calls.
Scratch<const CanvasList::Item*> CanvasList::Gathered(std::span<const Item* const> items) const
{
    constexpr int SIGHT = 32; // items
    constexpr size_t NONE = SIZE_MAX;
    struct Run {
        size_t m_first, m_last;
    };
    Scratch<Run> runs;
    Scratch<size_t> next;
    // Links each item to the following one in its run, so that items can join a run without being
    // moved.
    next.assign(items.size(), NONE);
    const auto mayJoin = [&](const Item& a, const Item& b) {
        const Scope &one = m_scopes[size_t(a.m_scope)], &other = m_scopes[size_t(b.m_scope)];
        // Items may share a run when both have a texture or both have none, and their clips are
        // equal.
        return !a.m_graphic->Mesh().m_texture == !b.m_graphic->Mesh().m_texture && one.m_clip == other.m_clip;
    };
    const auto isPlain = [&](const Item& item) {
        const Scope& scope = m_scopes[size_t(item.m_scope)];
        // Masks, what they cut and graphics with a material of their own keep their place: nothing
        // is moved across them.
        return item.m_mask == eUiMask::Inside && scope.m_maskLevel == 0 && !scope.m_isAroundHole && !item.m_graphic->GetMaterial();
    };
    // Looks from the latest run backwards for one to join. The item may pass a run only if it
    // overlaps none of its items, or it would slip beneath something it should cover. With picture
    // A, letters B and picture C, where C doesn't touch B, the order becomes A, C, B. SIGHT limits
    // the items compared for each search, so long lists don't cost the square of their length.
    const auto findRun = [&](const Item& item) {
        int steps = 0;
        for (size_t run = runs.size(); run-- > 0 && isPlain(item);) {
            if (!isPlain(*items[runs[run].m_first])) break;
            if (mayJoin(*items[runs[run].m_first], item)) return run;
            for (size_t i = runs[run].m_first; i != NONE; i = next[i])
                if (++steps > SIGHT || items[i]->m_bounds.Overlaps(item.m_bounds)) return NONE;
        }
        return NONE;
    };
    for (size_t i = 0; i < items.size(); ++i) {
        const size_t run = findRun(*items[i]);
        // In the joining branch the assignment works from right to left: the old last item is
        // linked to this one before this one becomes the last.
        if (run == NONE)
            runs.push_back({i, i});
        else
            runs[run].m_last = next[runs[run].m_last] = i;
    }
    Scratch<const Item*> gathered;
    for (const Run& run : runs)
        for (size_t i = run.m_first; i != NONE; i = next[i]) gathered.push_back(items[i]);
    return gathered;
}

void CanvasList::Draw(UiBatch& batch) const
{
    const Canvas& root = m_canvas->Root();
    const bool fillsScreen = root.Space() != eCanvasSpace::World;
    // Lies in the same space as the items' bounds, so that what is off the screen can be left out.
    // A world canvas has no such limit.
    const Rect screen = fillsScreen ? BoundsOf(m_fromWorld * root.GetRect().ToWorld(), root.GetRect().LocalRect()) : UiState::EVERYWHERE;
    Scratch<const Item*> seen;
    for (const Item& item : m_items) {
        const Scope& scope = m_scopes[size_t(item.m_scope)];
        const bool isMask = item.m_mask != eUiMask::Inside;
        if (!item.m_graphic->Draws() || !item.m_bounds.Overlaps(scope.m_clip)) continue;
        // A mask stays even when it is transparent or off the screen, since its contents depend on
        // it. Its Open and Close share graphic and scope, so they are kept or dropped together.
        if (isMask || ((item.m_tint * scope.m_color).a > 0 && item.m_bounds.Overlaps(screen))) seen.push_back(&item);
    }
    Scratch<UiVertex> placed;
    for (const Item* one : root.Space() == eCanvasSpace::Screen ? Gathered(seen) : seen) {
        const Item& item = *one;
        const Scope& scope = m_scopes[size_t(item.m_scope)];
        const bool isMask = item.m_mask != eUiMask::Inside;
        const Color tint = item.m_tint * scope.m_color;
        const eUiMask mask = isMask ? item.m_mask : scope.m_isAroundHole ? eUiMask::Outside : eUiMask::Inside;
        // A hole's scope doesn't count its own mask, so the 1 is added for the mask items alone:
        // with level 1 around it, the hole's mask is drawn at 2 and its contents stay at 1.
        const auto level = uint8_t(scope.m_maskLevel + (isMask && scope.m_isAroundHole));
        const UiMesh& mesh = item.m_graphic->Mesh();
        // The vertices are placed and tinted in a copy, because the graphic's mesh stays in its
        // own space for the next drawing.
        placed.assign(mesh.m_vertices.begin(), mesh.m_vertices.end());
        for (UiVertex& vertex : placed) vertex.m_position = item.m_place.Point(vertex.m_position);
        if (isMask) {
            MakeMask(placed);
        } else if (tint != Color::White()) {
            for (UiVertex& vertex : placed) {
                vertex.m_color = Multiplied(vertex.m_color, tint);
                vertex.m_rimColor = Multiplied(vertex.m_rimColor, tint);
            }
        }
        batch.Add(placed, {mesh.m_texture, item.m_graphic->GetMaterial(), scope.m_clip, level, mask});
    }
}

// Climbs from the item's scope outwards, and one refusal on the way is enough. A group that
// ignores those above ends the asking of groups only; areas and the raycaster still count. Without
// a raycaster on the way nothing is caught.
bool CanvasList::CatchesPointers(int index, Vector2 screenPoint, const Camera* camera, double since) const
{
    bool isRaycasterFound = false, ignoresGroups = false;
    for (; index >= 0; index = m_scopes[size_t(index)].m_above) {
        const Scope& scope = m_scopes[size_t(index)];
        if (scope.m_area && !scope.m_area->ContainsScreenPoint(screenPoint, camera)) return false;
        if (scope.m_group && !ignoresGroups) {
            if (!scope.m_group->CatchesPointers()) return false;
            ignoresGroups = scope.m_group->IgnoresGroupsAbove();
        }
        if (scope.m_raycaster && !isRaycasterFound) { // the nearest canvas decides
            if (!scope.m_raycaster->HasCaughtSince(since)) return false;
            isRaycasterFound = true;
        }
    }
    return isRaycasterFound && (ignoresGroups || GroupsAbove(*m_canvas).m_catchPointers);
}

// Adds to what hits already holds, the topmost graphic first. The scopes are climbed last, only
// for graphics that the point really hits.
void CanvasList::FindHits(Vector2 screenPoint, const Camera* camera, Scratch<Ref<Graphic>>& hits, double since) const
{
    for (size_t i = m_items.size(); i-- > 0;) {
        const Item& item = m_items[i];
        // Close repeats the graphic that Open stands for, so one of the two is enough.
        if (item.m_mask == eUiMask::Close || !item.m_graphic->CatchesPointers()) continue;
        if (!hits.empty() && hits.back() == item.m_graphic) continue; // it masks, and is seen
        const std::optional<Vector2> local = item.m_graphic->GetRect().ScreenToLocal(screenPoint, camera);
        if (local && item.m_graphic->IsHit(*local) && CatchesPointers(item.m_scope, screenPoint, camera, since))
            hits.push_back(item.m_graphic);
    }
}

}
