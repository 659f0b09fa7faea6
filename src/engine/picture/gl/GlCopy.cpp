#include "engine/picture/gl/GlCopy.h"

namespace engine {

static constexpr const char* ATTRIBUTES[] = {"a_at"};

static constexpr const char* VERTEX_SHADER = R"(
in vec2 a_at;
out vec2 v_uv;
void main()
{
    gl_Position = vec4(a_at * 2.0 - 1.0, 0.0, 1.0);
    v_uv = a_at;
}
)";

static constexpr const char* FRAGMENT_SHADER = R"(
in vec2 v_uv;
uniform sampler2D u_image;
uniform vec2 u_blur;
uniform vec4 u_tint;
uniform float u_saturation;
out vec4 o_color;
void main()
{
    vec4 color = texture(u_image, v_uv);
    if (u_blur != vec2(0.0)) {
        color *= 0.227;
        vec2 near = u_blur * 1.385, far = u_blur * 3.231;
        color += (texture(u_image, v_uv + near) + texture(u_image, v_uv - near)) * 0.3162;
        color += (texture(u_image, v_uv + far) + texture(u_image, v_uv - far)) * 0.0703;
    }
    color.rgb = mix(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.rgb, u_saturation);
    o_color = color * vec4(u_tint.rgb * u_tint.a, u_tint.a);
}
)";

GlCopy::GlCopy(GlDevice& device) : m_device(device), m_buffer(device.Context())
{
    constexpr Vector2 CORNERS[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    m_buffer.Bind();
    m_buffer.Send(CORNERS, sizeof CORNERS);
    glEnableVertexAttribArray(0);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
}

// A material that names colour channels shows only those.
static Color Channels(const Material& material)
{
    const bool red = material.HasKeyword("ENABLE_RED_CHANNEL"), green = material.HasKeyword("ENABLE_GREEN_CHANNEL"),
               blue = material.HasKeyword("ENABLE_BLUE_CHANNEL");
    return red || green || blue ? Color{float(red), float(green), float(blue), 1} : Color::White();
}

void GlCopy::Draw(GLuint image, const Material* material, Vector2 blur)
{
    if (!m_program) m_program.emplace(ATTRIBUTES, VERTEX_SHADER, FRAGMENT_SHADER);
    m_program->Use();
    m_program->Set("u_blur", blur);
    m_program->Set("u_saturation", material && material->Has("_Saturation") ? material->GetFloat("_Saturation") : 1.0f);
    m_program->Set("u_tint", material ? material->GetColor("_Tint") * Channels(*material) : Color::White());
    glBindTexture(GL_TEXTURE_2D, image);
    m_buffer.Bind();
    m_device.DrawQuads(0, 1);
}

}
