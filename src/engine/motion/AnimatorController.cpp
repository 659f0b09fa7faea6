#include "engine/motion/AnimatorController.h"
#include "engine/content/Documents.h"
#include "engine/core/Element.h"
#include "engine/core/Type.h"
#include "engine/core/Words.h"
#include <fmt/format.h>

namespace engine {

int AnimatorController::FindParameter(std::string_view name) const
{
    const auto found = std::ranges::find(m_parameters, name, &Parameter::m_name);
    return found == m_parameters.end() ? -1 : int(found - m_parameters.begin());
}

int AnimatorController::NeededParameter(const Element& element, std::string_view name) const
{
    const int number = name.empty() ? -1 : FindParameter(name);
    if (number < 0 && !name.empty()) element.Fail(fmt::format("no parameter {}", name));
    return number;
}

int AnimatorController::NeededState(const Element& element, std::string_view name) const
{
    const auto found = std::ranges::find(m_states, name, &State::m_name);
    if (found == m_states.end()) element.Fail(fmt::format("no state {}", name));
    return int(found - m_states.begin());
}

std::vector<std::shared_ptr<const Clip>> AnimatorController::Clips() const
{
    std::vector<std::shared_ptr<const Clip>> clips;
    for (const State& state : m_states)
        if (state.m_clip && std::ranges::find(clips, state.m_clip) == clips.end()) clips.push_back(state.m_clip);
    return clips;
}

void AnimatorController::ReadParameter(const Element& element)
{
    const std::optional<eParameter> type = ParseEnum<eParameter>(element.Text("type", "Bool"));
    if (!type) element.Fail("no such type of parameters");
    m_parameters.push_back({element.NeededText("name"), *type, element.Number("value")});
}

// "hit !IS_MOVING MOVE_SPEED>0.5 place=2"
AnimatorController::Way AnimatorController::ReadWay(const Element& element) const
{
    Way way;
    way.m_state = NeededState(element, element.NeededText("state"));
    way.m_isAtEnd = element.Flag("at_end");
    const std::string text = element.Text("when");
    std::string_view words = text;
    for (std::string_view word; NextWord(words, word);) {
        Condition condition;
        const size_t sign = word.find_first_of("<=>", 1);
        if (sign != word.npos) {
            condition.m_compare = word[sign];
            if (!ReadText(word.substr(sign + 1), condition.m_value)) element.Fail(fmt::format("\"{}\" compares with no number", word));
        } else if (word.starts_with('!')) {
            condition.m_compare = '=';
            word.remove_prefix(1);
        }
        condition.m_parameter = NeededParameter(element, word.substr(0, sign));
        way.m_conditions.push_back(condition);
    }
    if (way.m_conditions.empty() && !way.m_isAtEnd) element.Fail("it says neither when nor at_end");
    return way;
}

void AnimatorController::ReadState(const Element& element)
{
    State& state = m_states[size_t(NeededState(element, element.NeededText("name")))];
    if (const char* clip = element.Find("clip"); clip && !(state.m_clip = Assets::Load<Clip>(clip)))
        element.Fail(fmt::format("no clip {}", clip));
    state.m_speed = NeededParameter(element, element.Text("speed"));
    state.m_offset = NeededParameter(element, element.Text("offset"));
    for (const Element& child : element.Children()) {
        if (child.Name() == "to") {
            state.m_ways.push_back(ReadWay(child));
            continue;
        }
        const Type* type = Type::Find(child.Name());
        if (!type || !type->Is<AnimatorBehaviour>()) child.Fail(fmt::format("a state has no {}", child.Name()));
        const std::shared_ptr<AnimatorBehaviour> behaviour = type->Make<AnimatorBehaviour>();
        child.ReadInto(*type, dynamic_cast<void*>(behaviour.get()), {});
        state.m_behaviours.push_back(behaviour);
    }
}

std::shared_ptr<AnimatorController> AnimatorController::FromFile(const std::string& file)
{
    const ElementScope scope = Documents::Open(file);
    const Element top = Element::Root(scope);
    auto controller = std::make_shared<AnimatorController>();
    for (const Element& element : top.Children()) { // names first: states may lead to later ones
        if (element.Name() == "parameter")
            controller->ReadParameter(element);
        else if (element.Name() == "state")
            controller->m_states.emplace_back().m_name = element.NeededText("name");
        else if (element.Name() != "to")
            element.Fail(fmt::format("an animator has no {}", element.Name()));
    }
    for (const Element& element : top.Children()) {
        if (element.Name() == "state") controller->ReadState(element);
        if (element.Name() == "to") controller->m_ways.push_back(controller->ReadWay(element));
    }
    controller->m_start = controller->NeededState(top, top.NeededText("start"));
    return controller;
}

const bool AnimatorController::g_kind = Assets::AddKind<AnimatorController>({{"", "animators/", {".xml"}}}, &AnimatorController::FromFile);

}
