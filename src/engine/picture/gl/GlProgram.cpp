#include "engine/picture/gl/GlProgram.h"
#include <fmt/format.h>
#include <stdexcept>

namespace engine {

static GLuint Compile(GLenum kind, std::string_view text)
{
    constexpr const char* BEGINNING = // pictures too: software drivers take long to turn half numbers into whole ones
        "#version 300 es\nprecision highp float;\nprecision highp sampler2D;\nprecision highp sampler2DArray;\n";
    const std::string whole = BEGINNING + std::string(text);
    const char* source = whole.c_str();
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    GLint isGood = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &isGood);
    if (isGood) return shader;
    char words[2000] = {};
    glGetShaderInfoLog(shader, sizeof words, nullptr, words);
    throw std::runtime_error(fmt::format("shader: {}", words));
}

GlProgram::GlProgram(std::span<const char* const> attributes, std::string_view vertexShader, std::string_view fragmentShader)
    : m_program(glCreateProgram())
{
    const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, vertexShader), Compile(GL_FRAGMENT_SHADER, fragmentShader)};
    for (const GLuint shader : shaders) glAttachShader(m_program, shader);
    for (size_t i = 0; i < attributes.size(); ++i) glBindAttribLocation(m_program, GLuint(i), attributes[i]);
    glLinkProgram(m_program);
    for (const GLuint shader : shaders) { // attached, they would stay in memory beside the program
        glDetachShader(m_program, shader);
        glDeleteShader(shader);
    }
    GLint isGood = 0;
    glGetProgramiv(m_program, GL_LINK_STATUS, &isGood);
    if (isGood) return;
    char words[2000] = {};
    glGetProgramInfoLog(m_program, sizeof words, nullptr, words);
    throw std::runtime_error(fmt::format("shaders: {}", words));
}

GlProgram::~GlProgram() { glDeleteProgram(m_program); }

GLint GlProgram::Find(const char* name) const
{
    const auto [place, isNew] = m_places.try_emplace(name);
    if (isNew) place->second = glGetUniformLocation(m_program, name);
    return place->second;
}

}
