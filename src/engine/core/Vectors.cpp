#include "engine/core/Vectors.h"
#define GLM_FORCE_QUAT_DATA_XYZW
#include <glm/gtc/quaternion.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <glm/mat4x4.hpp>

namespace engine {

static constexpr float TO_RADIANS = 0.017453292f, TO_DEGREES = 57.29578f;

static glm::mat4 Glm(const Matrix4& matrix) { return glm::make_mat4(matrix.m); }
static Matrix4 Ours(const glm::mat4& matrix)
{
    Matrix4 result;
    std::memcpy(result.m, glm::value_ptr(matrix), sizeof result.m);
    return result;
}

Vector3 Vector3::Normalised() const
{
    const float length = Length();
    return length > 1e-5f ? *this / length : Vector3();
}

Quaternion Quaternion::AngleAxis(float degrees, Vector3 axis)
{
    axis = axis.Normalised();
    const float half = degrees * TO_RADIANS / 2, sine = std::sin(half);
    return {axis.x * sine, axis.y * sine, axis.z * sine, std::cos(half)};
}

Quaternion Quaternion::Euler(Vector3 degrees)
{
    struct Turn { // about one axis; most things turn about one only
        float sine = 0, cosine = 1;
        explicit Turn(float degrees)
        {
            const float half = degrees * TO_RADIANS / 2;
            if (half != 0) sine = std::sin(half), cosine = std::cos(half);
        }
    };
    const Turn x(degrees.x), y(degrees.y), z(degrees.z);
    const Quaternion yx{y.cosine * x.sine, y.sine * x.cosine, -(y.sine * x.sine), y.cosine * x.cosine};
    return {yx.x * z.cosine + yx.y * z.sine, yx.y * z.cosine - yx.x * z.sine, yx.w * z.sine + yx.z * z.cosine,
            yx.w * z.cosine - yx.z * z.sine};
}

Vector3 Quaternion::EulerAngles() const
{
    const float sineX = 2 * (w * x - y * z);
    Vector3 angles;
    if (std::abs(sineX) > 0.99999f) { // straight up or down: z is left at 0
        angles = {std::copysign(90.0f, sineX), std::atan2(2 * (w * y - x * z), 1 - 2 * (y * y + z * z)) * TO_DEGREES, 0};
    } else {
        angles = {std::asin(sineX) * TO_DEGREES, std::atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * TO_DEGREES,
                  std::atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) * TO_DEGREES};
    }
    for (float* angle : {&angles.x, &angles.y, &angles.z})
        if (*angle < 0) *angle += 360;
    return angles;
}

Quaternion Quaternion::LookRotation(Vector3 forward, Vector3 up)
{
    const Vector3 z = forward.Normalised();
    if (z == Vector3()) return {};
    Vector3 x = Cross(up, z).Normalised();
    if (x == Vector3()) x = Cross(std::abs(z.y) > 0.9f ? Vector3(0, 0, -z.y) : Vector3(0, 1, 0), z).Normalised();
    const Vector3 y = Cross(z, x);
    const glm::quat turn = glm::quat_cast(glm::mat3(x.x, x.y, x.z, y.x, y.y, y.z, z.x, z.y, z.z));
    return {turn.x, turn.y, turn.z, turn.w};
}

Quaternion Quaternion::Slerp(Quaternion a, Quaternion b, float t)
{
    t = std::clamp(t, 0.0f, 1.0f);
    float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    if (cosine < 0) {
        b = {-b.x, -b.y, -b.z, -b.w};
        cosine = -cosine;
    }
    float partA = 1 - t, partB = t;
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine);
        partA = std::sin(partA * angle) / std::sin(angle);
        partB = std::sin(partB * angle) / std::sin(angle);
    }
    return Quaternion{a.x * partA + b.x * partB, a.y * partA + b.y * partB, a.z * partA + b.z * partB, a.w * partA + b.w * partB}
        .Normalised();
}

float Quaternion::Angle(Quaternion a, Quaternion b)
{
    const float cosine = std::min(std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w), 1.0f);
    return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 * TO_DEGREES;
}

Quaternion Quaternion::operator*(Quaternion b) const
{
    return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z, w * b.z + z * b.w + x * b.y - y * b.x,
            w * b.w - x * b.x - y * b.y - z * b.z};
}

Vector3 Quaternion::operator*(Vector3 v) const
{
    const Vector3 axis{x, y, z}, turned = Cross(axis, v) * 2;
    return v + turned * w + Cross(axis, turned);
}

Quaternion Quaternion::Normalised() const
{
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 0 ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion();
}

void Bounds::Encapsulate(Vector3 point)
{
    const Vector3 low{std::min(Min().x, point.x), std::min(Min().y, point.y), std::min(Min().z, point.z)};
    const Vector3 high{std::max(Max().x, point.x), std::max(Max().y, point.y), std::max(Max().z, point.z)};
    *this = {(low + high) / 2, (high - low) / 2};
}

void Bounds::Encapsulate(const Bounds& other)
{
    Encapsulate(other.Min());
    Encapsulate(other.Max());
}

Matrix4 Matrix4::Placement(Vector3 position, Quaternion rotation, Vector3 scale)
{
    const Vector3 x = rotation * Vector3(scale.x, 0, 0), y = rotation * Vector3(0, scale.y, 0), z = rotation * Vector3(0, 0, scale.z);
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::operator*(const Matrix4& b) const { return Ours(Glm(*this) * Glm(b)); }
Matrix4 Matrix4::Inverse() const { return Ours(glm::inverse(Glm(*this))); }

Vector3 Matrix4::Point(Vector3 p) const { return Direction(p) + Vector3(m[12], m[13], m[14]); }

Vector3 Matrix4::Direction(Vector3 d) const
{
    return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z, m[2] * d.x + m[6] * d.y + m[10] * d.z};
}

bool Matrix4::IsMirrored() const { return Dot(Cross({m[0], m[1], m[2]}, {m[4], m[5], m[6]}), {m[8], m[9], m[10]}) < 0; }

Matrix4 Matrix4::ForNormals() const
{
    const Vector3 x(m[0], m[1], m[2]), y(m[4], m[5], m[6]), z(m[8], m[9], m[10]);
    const float sign = IsMirrored() ? -1 : 1;
    const Vector3 a = Cross(y, z) * sign, b = Cross(z, x) * sign, c = Cross(x, y) * sign;
    return {{a.x, a.y, a.z, 0, b.x, b.y, b.z, 0, c.x, c.y, c.z, 0, 0, 0, 0, 1}};
}

Vector3 Matrix4::Project(Vector3 p) const
{
    const float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
    return Point(p) / (w != 0 ? w : 1);
}

}
