#pragma once
// The small value types of space and colour. Left-handed, y up, z forward, angles in degrees.
#include <cmath>

namespace engine {

struct Vector2 {
    float x = 0, y = 0;
    constexpr bool operator==(const Vector2&) const = default;
    constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
    constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2 operator*(Vector2 b) const { return {x * b.x, y * b.y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2 operator/(Vector2 b) const { return {x / b.x, y / b.y}; }
    constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
    constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    float Length() const { return std::sqrt(x * x + y * y); }
};
constexpr Vector2 operator*(float s, Vector2 v) { return v * s; }
constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }

struct Vector3 {
    float x = 0, y = 0, z = 0;
    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v, float z = 0) : x(v.x), y(v.y), z(z) {}
    constexpr explicit operator Vector2() const { return {x, y}; }
    constexpr bool operator==(const Vector3&) const = default;
    constexpr Vector3 operator+(Vector3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    constexpr Vector3 operator-(Vector3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3 operator*(Vector3 b) const { return {x * b.x, y * b.y, z * b.z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3& operator+=(Vector3 b) { return *this = *this + b; }
    constexpr Vector3& operator-=(Vector3 b) { return *this = *this - b; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    float Length() const { return std::sqrt(x * x + y * y + z * z); }
    Vector3 Normalised() const; // zero stays zero
};
constexpr Vector3 operator*(float s, Vector3 v) { return v * s; }
constexpr float Dot(Vector3 a, Vector3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
constexpr Vector3 Cross(Vector3 a, Vector3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vector4&) const = default;
};

// A rotation. From Euler angles it turns about z, then x, then y.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;
    constexpr bool operator==(const Quaternion&) const = default;
    static Quaternion Euler(Vector3 degrees);
    static Quaternion AngleAxis(float degrees, Vector3 axis);
    static Quaternion LookRotation(Vector3 forward, Vector3 up = {0, 1, 0});
    static Quaternion Slerp(Quaternion a, Quaternion b, float t);
    static float Angle(Quaternion a, Quaternion b); // in degrees
    Vector3 EulerAngles() const;                    // each from 0 to 360
    Quaternion operator*(Quaternion b) const;       // b first, then this
    Vector3 operator*(Vector3 v) const;
    constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalised() const;
};

struct Color {
    float r = 0, g = 0, b = 0, a = 1;
    constexpr bool operator==(const Color&) const = default;
    constexpr Color operator*(Color other) const { return {r * other.r, g * other.g, b * other.b, a * other.a}; }
    constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
    constexpr Color operator+(Color other) const { return {r + other.r, g + other.g, b + other.b, a + other.a}; }
    constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Clear() { return {0, 0, 0, 0}; }
};

struct Rect {
    float x = 0, y = 0, width = 0, height = 0; // x and y are the lowest corner
    constexpr bool operator==(const Rect&) const = default;
    constexpr float XMax() const { return x + width; }
    constexpr float YMax() const { return y + height; }
    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Centre() const { return {x + width / 2, y + height / 2}; }
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < XMax() && p.y < YMax(); }
    constexpr bool Overlaps(const Rect& other) const
    {
        return other.XMax() > x && other.x < XMax() && other.YMax() > y && other.y < YMax();
    }
};

struct Bounds {
    Vector3 m_centre, m_extents;
    constexpr Vector3 Min() const { return m_centre - m_extents; }
    constexpr Vector3 Max() const { return m_centre + m_extents; }
    void Encapsulate(Vector3 point);
    void Encapsulate(const Bounds& other);
};

// Places points: column-major, as the graphics library takes it.
struct Matrix4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    static Matrix4 Placement(Vector3 position, Quaternion rotation, Vector3 scale);
    Matrix4 operator*(const Matrix4& b) const; // b first, then this
    Matrix4 Inverse() const;
    Vector3 Point(Vector3 p) const; // for placements: no division
    Vector3 Direction(Vector3 d) const;
    Vector3 Project(Vector3 p) const; // divides by w
    bool IsMirrored() const;          // left becomes right
    Matrix4 ForNormals() const;       // turns directions that stand on faces, whatever the scale; their length changes
};

constexpr float Lerp(float a, float b, float t) { return a + (b - a) * t; }
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * t; }
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) { return a + (b - a) * t; }
constexpr Color Lerp(Color a, Color b, float t) { return a * (1 - t) + b * t; }

}
