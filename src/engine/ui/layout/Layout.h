#pragma once
// Sizes and places that follow from what an object holds. Elements say how large they want to be; controllers place their children or fit
// their own size. Whatever changes is worked out once a frame before drawing, or at once where a caller needs the places.
#include "engine/ui/canvas/RectTransform.h"
#include <vector>

namespace engine {

// Along one axis. A negative size is not set.
struct LayoutSizes {
    float m_min = -1, m_preferred = -1;
    float m_flexible = -1; // its share of room that nobody needs
};

class ILayoutElement {
public:
    virtual void Measure(eAxis axis) { (void)axis; } // its children are measured already; when heights are measured, widths are final
    virtual LayoutSizes Sizes(eAxis axis) const = 0;
    virtual int LayoutPriority() const { return 0; } // of several elements on an object the highest one that sets a size decides it

protected:
    ~ILayoutElement() = default;
};

class ILayoutController {
public:
    virtual void Place(eAxis axis) = 0;
    virtual bool PlacesItself() const { return false; } // fits its own size, else places its children

protected:
    ~ILayoutController() = default;
};

class Layout {
public:
    // For the frame: the layouts that the object is part of.
    static void NoteChange(const SceneObject& object);
    static void NoteResized(const RectTransform& rect); // called for every rectangle that gets another size
    // At once: measures and places everything below, as far as layouts reach.
    static void Rebuild(RectTransform& rect);

    static LayoutSizes SizesOf(const SceneObject& object, eAxis axis); // what the elements on it ask for

    static void Add(Component& controller); // from OnEnable and OnDisable of controllers
    static void Remove(Component& controller);
};

}
