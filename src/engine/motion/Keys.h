#pragma once
// What one property does over time. Clips and timelines hold many.
//
//     <key path="Icon" set="scale" at="0 0.2 0.4" to="1 1.2 1"/>
//     <key set="position" at="0 1" to="0 0 0, 0 10 0" ease="linear"/>
//     <key path="Icon" set="Image.color.a" curve="0:0:0:5 0.4:1:0:0"/>
//
// Without a class the property is one of the transform. It eases through the values of its keys; "linear" goes straight and "step" jumps.
// A curve gives slopes as well: time:value:before:behind. One number of several can move alone (.x, .a).
#include "engine/core/Curve.h"
#include <array>
#include <string>
#include <vector>

namespace engine {

class Element;
class SceneObject;
class Type;
struct Field;

class Keys {
public:
    static Keys OfProperty(const Element& element); // a class or field that doesn't exist is an error in the file
    static Keys OfField(const Element& element);    // of a record that whoever holds the keys finds

    const std::string& Path() const { return m_path; }
    const Type* Class() const { return m_class; } // none: the transform
    const std::string& FieldName() const { return m_field; }
    float Length() const;
    // A weight below 1 moves the property only that share of the way from where it is.
    void Write(const Field& field, void* object, float time, float weight = 1) const;
    using Numbers = std::array<float, 4>;
    void PutBack(const Field& field, void* object, const Numbers& before) const; // no more than what these keys move

private:
    void ReadCurves(const Element& element);
    void Check(const Element& element, const Field* field) const;
    std::string m_path, m_field;
    const Type* m_class = nullptr;
    int m_member = -1;           // the only number of the field that moves
    std::vector<Curve> m_curves; // one for each number, or one for all
};

}
