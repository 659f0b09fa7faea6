#include "engine/graph/GraphActionPlan.h"
#include "engine/core/Element.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"

namespace engine {

// A field lies in the object that describes it.
static void* PlaceOf(const Field& field, void* object) { return static_cast<char*>(object) + field.m_offset; }

static void* Follow(GraphAction& action, const std::vector<GraphActionPlan::Step>& steps)
{
    void* object = dynamic_cast<void*>(&action);
    for (size_t i = 0; i + 1 < steps.size(); ++i)
        object = steps[i].m_field->m_item(PlaceOf(*steps[i].m_field, object), steps[i].m_item).m_place;
    return object;
}

Value GraphActionPlan::Get(GraphAction& action, const std::vector<Step>& steps)
{
    const Step& last = steps.back();
    void* object = Follow(action, steps);
    if (last.m_item == Step::WHOLE) return last.m_field->Get(object);
    const FieldItem item = last.m_field->m_item(PlaceOf(*last.m_field, object), last.m_item);
    return item.m_get(item.m_place);
}

void GraphActionPlan::Set(GraphAction& action, const std::vector<Step>& steps, const Value& value)
{
    const Step& last = steps.back();
    void* object = Follow(action, steps);
    if (last.m_item == Step::WHOLE) return last.m_field->Set(object, value);
    const FieldItem item = last.m_field->m_item(PlaceOf(*last.m_field, object), last.m_item);
    item.m_set(item.m_place, value);
}

std::unique_ptr<GraphAction> GraphActionPlan::Make(SceneObject& owner) const
{
    std::unique_ptr<GraphAction> action = m_type->Make<GraphAction>();
    for (const Field* field : m_given) {
        const void* from = dynamic_cast<const void*>(m_original.get());
        field->m_copy(PlaceOf(*field, dynamic_cast<void*>(action.get())), static_cast<const char*>(from) + field->m_offset, {});
    }
    for (const PathField& one : m_paths) {
        const Field& field = *one.m_steps.back().m_field;
        if (!field.m_read(PlaceOf(field, Follow(*action, one.m_steps)), one.m_path, {&owner}))
            LogError("{}: {} finds no \"{}\" for {}", owner.Path(), m_type->Name(), one.m_path, field.m_name);
    }
    return action;
}

}
