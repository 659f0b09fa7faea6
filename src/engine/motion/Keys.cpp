#include "engine/motion/Keys.h"
#include "engine/core/Element.h"
#include "engine/core/Transform.h"
#include "engine/core/Type.h"
#include "engine/core/Words.h"
#include <fmt/format.h>
#include <limits>

namespace engine {

// A field's numbers at one key: "1.2", "0 10 0" or "#FF8000".
static std::vector<float> ReadNumbers(const Element& element, std::string_view text)
{
    if (Color color; ReadText(text, color)) return {color.r, color.g, color.b, color.a};
    std::vector<float> numbers;
    for (std::string_view word; NextWord(text, word);)
        if (!ReadText(word, numbers.emplace_back())) element.Fail(fmt::format("\"{}\" is no number", word));
    return numbers;
}

// Commas stand between values of several numbers, blanks between single numbers.
static std::vector<std::vector<float>> ReadValues(const Element& element, std::string_view text, size_t count)
{
    const bool hasCommas = text.find(',') != text.npos;
    std::vector<std::vector<float>> values;
    if (count == 1) return {ReadNumbers(element, text)};
    for (std::string_view item; NextWord(text, item, hasCommas ? ',' : ' ');) values.push_back(ReadNumbers(element, item));
    return values;
}

static Curve Join(const std::vector<float>& times, const std::vector<float>& values, std::string_view ease)
{
    std::vector<Vector2> points;
    for (size_t i = 0; i < times.size(); ++i) points.push_back({times[i], values[i]});
    if (ease == "smooth") return Curve::Smooth(std::move(points));
    std::vector<Curve::Key> keys;
    for (const Vector2 point : points) keys.push_back({point.x, point.y, 0, 0});
    for (size_t i = 1; i < keys.size(); ++i) {
        const float time = keys[i].m_time - keys[i - 1].m_time;
        const float slope =
            ease == "step" || time <= 0 ? std::numeric_limits<float>::infinity() : (keys[i].m_value - keys[i - 1].m_value) / time;
        keys[i - 1].m_out = keys[i].m_in = slope;
    }
    return Curve(std::move(keys));
}

void Keys::ReadCurves(const Element& element)
{
    if (const char* text = element.Find("curve")) {
        if (!ReadText(text, m_curves.emplace_back())) element.Fail(fmt::format("\"{}\" is no curve", text));
        return;
    }
    const std::string ease = element.Text("ease", "smooth");
    if (ease != "smooth" && ease != "linear" && ease != "step") element.Fail(fmt::format("ease cannot be \"{}\"", ease));
    const std::vector<float> times = ReadNumbers(element, element.NeededText("at"));
    const std::vector<std::vector<float>> values = ReadValues(element, element.NeededText("to"), times.size());
    if (times.empty() || values.size() != times.size()) element.Fail(fmt::format("{} times, but {} values", times.size(), values.size()));
    if (!std::ranges::is_sorted(times)) element.Fail("the times must rise");
    for (size_t number = 0; number < values[0].size(); ++number) {
        std::vector<float> column;
        for (const std::vector<float>& value : values) {
            if (value.size() != values[0].size()) element.Fail("each value needs as many numbers");
            column.push_back(value[number]);
        }
        m_curves.push_back(Join(times, column, ease));
    }
    if (m_curves.empty()) element.Fail("no values");
}

Keys Keys::OfField(const Element& element)
{
    static constexpr std::string_view MEMBERS = "xyzwrgba";
    Keys keys;
    keys.m_path = element.Text("path");
    keys.m_field = element.NeededText("set");
    const size_t size = keys.m_field.size();
    if (size > 2 && keys.m_field[size - 2] == '.' && MEMBERS.find(keys.m_field.back()) != MEMBERS.npos) {
        keys.m_member = int(MEMBERS.find(keys.m_field.back()) % 4);
        keys.m_field.resize(size - 2);
    }
    keys.ReadCurves(element);
    return keys;
}

Keys Keys::OfProperty(const Element& element)
{
    Keys keys = OfField(element);
    const size_t dot = keys.m_field.rfind('.');
    if (dot == std::string::npos) {
        const Type* rect = Type::Find("RectTransform");
        const Field* field = rect ? rect->FindField(keys.m_field) : nullptr;
        keys.Check(element, field ? field : Type::Of<Transform>().FindField(keys.m_field));
        return keys;
    }
    const std::string name = keys.m_field.substr(0, dot);
    keys.m_class = Type::Find(name);
    if (!keys.m_class || !keys.m_class->Is<Component>()) element.Fail(fmt::format("unknown component {}", name));
    keys.m_field.erase(0, dot + 1);
    keys.Check(element, keys.m_class->FindField(keys.m_field));
    return keys;
}

void Keys::Check(const Element& element, const Field* field) const
{
    if (!field || !field->m_numbers) element.Fail(fmt::format("{} is nothing that moves", m_field));
    if (m_member >= 0 && field->m_isRotation) element.Fail("a rotation is given by all three angles");
    if (m_member >= field->m_numbers) element.Fail(fmt::format("{} has no such number", m_field));
    if (m_curves.size() != 1 && (m_member >= 0 || int(m_curves.size()) != field->m_numbers))
        element.Fail(fmt::format("{} has {} numbers", m_field, m_member >= 0 ? 1 : field->m_numbers));
}

float Keys::Length() const
{
    float length = 0;
    for (const Curve& curve : m_curves) length = std::max(length, curve.Length());
    return length;
}

static Keys::Numbers Blend(const Field& field, const Keys::Numbers& from, const Keys::Numbers& to, float weight)
{
    Keys::Numbers result;
    if (field.m_isRotation) { // the short way round
        const Quaternion start = Quaternion::Euler({from[0], from[1], from[2]}), end = Quaternion::Euler({to[0], to[1], to[2]});
        const Vector3 angles = Quaternion::Slerp(start, end, weight).EulerAngles();
        return {angles.x, angles.y, angles.z};
    }
    for (size_t i = 0; i < result.size(); ++i) result[i] = Lerp(from[i], to[i], weight);
    return result;
}

void Keys::Write(const Field& field, void* object, float time, float weight) const
{
    Numbers now{}, numbers{};
    if (m_member >= 0 || weight < 1) field.GetNumbers(object, now.data());
    if (m_member >= 0) {
        numbers = now;
        numbers[size_t(m_member)] = m_curves[0].Evaluate(time);
    } else {
        numbers.fill(m_curves[0].Evaluate(time));
        for (size_t i = 1; i < m_curves.size(); ++i) numbers[i] = m_curves[i].Evaluate(time);
    }
    if (weight < 1) numbers = Blend(field, now, numbers, weight);
    field.SetNumbers(object, numbers.data());
}

void Keys::PutBack(const Field& field, void* object, const Numbers& before) const
{
    Numbers numbers = before;
    if (m_member >= 0) {
        field.GetNumbers(object, numbers.data());
        numbers[size_t(m_member)] = before[size_t(m_member)];
    }
    field.SetNumbers(object, numbers.data());
}

}
