#pragma once
// A pair of shaders and the places of its uniforms.
#include "engine/core/Vectors.h"
#include <epoxy/gl.h>
#include <span>
#include <string>
#include <unordered_map>

namespace engine {

class GlProgram {
public:
    // Attributes get their places in the given order. A fault in a shader throws with the compiler's words.
    GlProgram(std::span<const char* const> attributes, std::string_view vertexShader, std::string_view fragmentShader);
    ~GlProgram();
    GlProgram(const GlProgram&) = delete;
    void Use() const { glUseProgram(m_program); }
    void Set(const char* name, int value) const { glUniform1i(Find(name), value); }
    void Set(const char* name, float value) const { glUniform1f(Find(name), value); }
    void Set(const char* name, Vector2 value) const { glUniform2f(Find(name), value.x, value.y); }
    void Set(const char* name, Vector3 value) const { glUniform3f(Find(name), value.x, value.y, value.z); }
    void Set(const char* name, Vector4 value) const { glUniform4f(Find(name), value.x, value.y, value.z, value.w); }
    void Set(const char* name, Color value) const { glUniform4f(Find(name), value.r, value.g, value.b, value.a); }
    void Set(const char* name, Rect value) const { glUniform4f(Find(name), value.x, value.y, value.XMax(), value.YMax()); }
    void Set(const char* name, const Matrix4& value) const { glUniformMatrix4fv(Find(name), 1, GL_FALSE, value.m); }
    void Set(const char* name, std::span<const Vector4> values) const { glUniform4fv(Find(name), GLsizei(values.size()), &values[0].x); }

private:
    GLint Find(const char* name) const;
    GLuint m_program = 0;
    mutable std::unordered_map<std::string_view, GLint> m_places; // the names are literals
};

}
