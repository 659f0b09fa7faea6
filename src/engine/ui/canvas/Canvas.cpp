/*
 * Decides for each canvas whether it is drawn on the screen, in the world or as part of another
 * canvas, fits it to the screen or its camera, and keeps its batch up to date. Changes are only
 * noted at first: a world-wide counter tells that something looks different, and a flag on the
 * canvas that its list of graphics is out of date. RefreshBatch acts on both when the canvas is
 * drawn. The Layout phase runs ChooseWhereToShow on the running canvases, which follows changes of
 * screen size, camera and parents.
 */
#include "engine/ui/canvas/Canvas.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/picture/CameraView.h"
#include "engine/ui/canvas/CanvasRaycaster.h"
#include "engine/ui/canvas/Graphic.h"

namespace engine {

struct CanvasWorld {
    CanvasWorld()
    {
        // ChooseWhereToShow can erase from m_running and append to it, so the loop walks a Scratch
        // made from the vector and not the vector itself.
        World::Current().AddToFrame(ePhase::Layout, [] {
            for (const Ref<Canvas>& canvas : Scratch(g_world->m_running)) canvas->ChooseWhereToShow();
        });
    }
    // Starts at 1 because 0 in a canvas's m_seenChanges says that its list is new.
    uint32_t m_changes = 1;
    std::vector<Ref<Canvas>> m_running;
    static const WorldLocal<CanvasWorld> g_world;
};
const WorldLocal<CanvasWorld> CanvasWorld::g_world;

void Canvas::NoteChange() { ++CanvasWorld::g_world->m_changes; }

// Marks the canvases all the way up, since a canvas without an order of its own has its graphics
// in the list of one further out.
void Canvas::NoteOrderChange(SceneObject& object)
{
    NoteChange();
    for (SceneObject* above = &object; above; above = above->Parent())
        if (Canvas* canvas = above->Get<Canvas>()) canvas->m_isListStale = true;
}

bool Canvas::IsRoot() const { return &Root() == this; }

const Canvas& Canvas::Root() const
{
    const Canvas* root = this;
    for (SceneObject* above = Owner().Parent(); above; above = above->Parent())
        if (const Canvas* canvas = above->Get<Canvas>()) root = canvas;
    return *root;
}

// Climbs until a canvas has an order or is the root, which counts as 0. Inside a canvas of order
// 5, one that inherits answers 5 too.
int Canvas::SortingOrder() const
{
    if (m_order != INHERITED) return m_order;
    if (IsRoot()) return 0;
    return Owner().Parent()->GetAbove<Canvas>()->SortingOrder();
}

void Canvas::SetSortingOrder(int order)
{
    const bool hadOwnOrder = HasOwnOrder();
    m_order = order;
    // Going from order 3 to 5 leaves the lists as they are. Gaining or losing an own order moves
    // graphics from one canvas's list to another's.
    if (hadOwnOrder != HasOwnOrder()) NoteOrderChange(Owner());
    if (IsRunning()) ChooseWhereToShow();
}

// Switching it on fixes the order that was inherited until now, so the canvas doesn't jump.
void Canvas::SetHasOwnOrder(bool hasOwnOrder) { SetSortingOrder(hasOwnOrder ? SortingOrder() : INHERITED); }

void Canvas::SetSpace(eCanvasSpace space)
{
    m_space = space;
    // Only a fitted canvas has a saved place to go back to. Clearing the flag makes the next Fit
    // save the place afresh.
    if (space == eCanvasSpace::World && std::exchange(m_isFitted, false)) {
        GetRect().SetPlace(m_ownPlace);
        GetRect().SetLocalScale(m_ownScale);
    }
    if (IsRunning()) ChooseWhereToShow();
}

void Canvas::SetReferenceSize(Vector2 size)
{
    m_referenceSize = size;
    if (IsRunning()) Fit();
}

Camera* Canvas::GetCamera() const
{
    const Canvas& root = Root();
    if (root.m_space == eCanvasSpace::Screen) return nullptr;
    Camera* own = root.m_camera;
    return own ? own : Camera::Main().Get();
}

void Canvas::Fit()
{
    if (m_space == eCanvasSpace::World || !IsRoot()) return;
    // Saved on the first fit only and before anything is set; later the rectangle holds fitted
    // values, which must not replace the saved ones.
    if (!std::exchange(m_isFitted, true)) m_ownPlace = GetRect().Place(), m_ownScale = GetRect().LocalScale();
    const Camera* camera = GetCamera();
    if (m_space == eCanvasSpace::Camera && !camera) return;
    const Vector2 screen = camera ? camera->PixelRect().Size() : Picture::Instance().Size();
    // A screen of 1080 by 2400 with the reference 1080 by 1920 gives min(1, 1.25) = 1, and the
    // canvas becomes 1080 by 2400 units.
    m_scaleFactor = std::min(screen.x / m_referenceSize.x, screen.y / m_referenceSize.y);
    if (camera) return FitToCamera(*camera);
    // Wherever its parent is: on the screen a place in the world is a pixel.
    RectPlace place{.m_anchorMin = {}, .m_anchorMax = {}, .m_position = screen / 2, .m_sizeDelta = screen / m_scaleFactor};
    if (const Transform* parent = GetRect().ParentTransform()) place.m_position = Vector2(parent->InverseTransformPoint(place.m_position));
    // With both anchors at zero the position counts from the lower left corner of the parent's
    // rectangle, not from its origin.
    if (const RectTransform* parent = GetRect().ParentRect()) place.m_position = place.m_position - parent->LocalRect().Min();
    GetRect().SetPlace(place);
    if (GetRect().LocalScale().x != m_scaleFactor) GetRect().SetLocalScale({m_scaleFactor, m_scaleFactor, m_scaleFactor});
}

void Canvas::FitToCamera(const Camera& camera)
{
    RectTransform& rect = GetRect();
    const Vector3 centre = camera.ViewportToWorld({0.5f, 0.5f, m_distance}), top = camera.ViewportToWorld({0.5f, 1, m_distance});
    const Vector2 size = camera.PixelRect().Size() / m_scaleFactor;
    // World length of one canvas unit: centre to top is half the view's height at that distance.
    // If that half is 5 and the canvas is 1920 units high, a unit is 10 / 1920, about 0.0052.
    const float unit = (top - centre).Length() * 2 / size.y;
    rect.SetSize(size);
    if (rect.Position() != centre) rect.SetPosition(centre);
    if (rect.Rotation() != camera.GetTransform().Rotation()) rect.SetRotation(camera.GetTransform().Rotation());
    if (rect.LocalScale().x != unit) rect.SetLocalScale({unit, unit, unit});
}

void Canvas::Awake() { Fit(); }

void Canvas::OnEnable()
{
    CanvasWorld::g_world->m_running.push_back(this);
    NoteOrderChange(Owner());
    ChooseWhereToShow();
}

void Canvas::OnDisable()
{
    std::erase(CanvasWorld::g_world->m_running, Ref<Canvas>(this));
    NoteOrderChange(Owner());
    ChooseWhereToShow();
}

// One canvas above that isn't running is enough to hide this one, even if this one has an order of
// its own.
bool Canvas::IsShown() const
{
    for (const Canvas* canvas = this; canvas;
         canvas = canvas->Owner().Parent() ? canvas->Owner().Parent()->GetAbove<Canvas>().Get() : nullptr)
        if (!canvas->IsRunning()) return false;
    return true;
}

// A canvas with an order of its own is a layer on the screen or stands in the world.
void Canvas::ChooseWhereToShow()
{
    Fit();
    const bool drawsItself = HasOwnOrder() && IsShown();
    const eShown wanted = !drawsItself ? eShown::Nowhere : Space() == eCanvasSpace::Screen ? eShown::OnScreen : eShown::InWorld;
    const eShown before = std::exchange(m_shown, wanted);
    // Layout comes here again and again; without this return the canvas would be registered and
    // its list collected anew each time.
    if (wanted == before) return;
    if (before == eShown::OnScreen) Picture::Instance().Remove(*this);
    if (before == eShown::InWorld) Hide();
    if (wanted == eShown::OnScreen) Picture::Instance().Add(*this);
    if (wanted == eShown::InWorld) Show();
    m_isListStale = true;
    // A canvas that shows nothing must not be appended below, or OnDisable would find it back in
    // the list it has just left.
    if (wanted == eShown::Nowhere) return;
    std::vector<Ref<Canvas>>& running = CanvasWorld::g_world->m_running; // as in the picture, the last of equal ones is on top
    std::erase(running, Ref<Canvas>(this));
    running.push_back(this);
}

const CanvasList& Canvas::Content()
{
    if (std::exchange(m_isListStale, false)) {
        m_list.Collect(*this);
        // Makes RefreshBatch draw again even if Refresh finds no difference, for example because
        // the list is now empty.
        m_seenChanges = 0;
        m_batch.Clear();
    }
    return m_list;
}

// A world canvas is drawn with its camera.
Scratch<Canvas*> Canvas::FromTheTop()
{
    Scratch<Canvas*> canvases;
    for (const Ref<Canvas>& canvas : CanvasWorld::g_world->m_running)
        if (canvas->HasOwnOrder() && canvas->IsShown()) canvases.push_back(canvas);
    auto order = [](const Canvas* canvas) {
        const Camera* camera = canvas->GetCamera();
        // Compares by camera depth first and order second; without a camera the order stands in
        // for the depth. A screen canvas of order 5 gives (5, 5) and so lies above one of order 9
        // seen by a camera of depth 0, which gives (0, 9).
        return std::pair(camera ? camera->Depth() : float(canvas->SortingOrder()), canvas->SortingOrder());
    };
    SortInPlace(canvases, order);
    std::ranges::reverse(canvases);
    return canvases;
}

void Canvas::RefreshBatch()
{
    Content();
    // Has to be read after Content, which may set the 0, and before the exchange below overwrites
    // it.
    const bool isNew = m_seenChanges == 0;
    const uint32_t changes = CanvasWorld::g_world->m_changes;
    if (std::exchange(m_seenChanges, changes) == changes) return;
    const bool isInWorld = m_shown == eShown::InWorld;
    // In the world the list is kept in the canvas's own space, so that moving the canvas changes
    // nothing in it; Draw hands over the matrix. On the screen, world points serve as they are.
    const bool isChanged = m_list.Refresh(isInWorld ? GetRect().ToWorld().Inverse() : Matrix4(), isInWorld ? 1 : ScaleFactor());
    if (!isChanged && !isNew) return;
    m_batch.Clear();
    m_list.Draw(m_batch);
}

UiBatch* Canvas::Batch()
{
    RefreshBatch();
    return &m_batch;
}

void Canvas::DrawLayer(Picture& picture)
{
    RefreshBatch();
    if (!m_batch.IsEmpty()) picture.Draw(m_batch);
}

void Canvas::Draw(CameraView& view)
{
    RefreshBatch();
    if (!m_batch.IsEmpty()) view.Draw(m_batch, GetRect().ToWorld());
}

Bounds Canvas::WorldBounds() const
{
    const RectTransform::Corners corners = GetRect().WorldCorners();
    // Starting from a corner keeps the world's origin out of the box.
    Bounds bounds{corners[0], {}};
    for (const Vector3& corner : corners) bounds.Encapsulate(corner);
    return bounds;
}

int Canvas::VisibleLayer() const { return Owner().Layer(); }

// It wakes before everything on it, so that places can be read from the start.
const bool Canvas::g_described = Describe<Canvas>("Canvas")
                                     .Order(-1000)
                                     .Set<&Canvas::m_space>("space")
                                     .Set<&Canvas::m_camera>("camera")
                                     .Set<&Canvas::m_distance>("distance")
                                     .Set<&Canvas::m_order>("order")
                                     .Set<&Canvas::m_referenceSize>("reference")
                                     .Requires<CanvasRaycaster>();

}
