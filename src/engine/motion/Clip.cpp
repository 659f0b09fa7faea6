#include "engine/motion/Clip.h"
#include "engine/content/Documents.h"
#include <filesystem>
#include <fmt/format.h>

namespace engine {

std::shared_ptr<Clip> Clip::FromFile(const std::string& file)
{
    const ElementScope scope = Documents::Open(file);
    const Element top = Element::Root(scope);
    auto clip = std::make_shared<Clip>();
    clip->m_name = top.Text("name", std::filesystem::path(file).stem().string());
    clip->m_rounds = int(top.Number("rounds", 0));
    clip->m_isLooping = clip->m_rounds > 0 || top.Flag("loop");
    for (const Element& element : top.Children()) {
        if (element.Name() == "key") {
            clip->m_length = std::max(clip->m_length, clip->m_keys.emplace_back(Keys::OfProperty(element)).Length());
        } else if (element.Name() == "mark") {
            Mark& mark = clip->m_marks.emplace_back();
            mark.m_at = float(element.Number("at"));
            mark.m_call = element.NeededText("call");
            if (const char* with = element.Find("with")) mark.m_with = with;
            clip->m_length = std::max(clip->m_length, mark.m_at);
        } else {
            element.Fail(fmt::format("a clip has no {}", element.Name()));
        }
    }
    const float needed = clip->m_length;
    clip->m_length = float(top.Number("length", needed));
    if (clip->m_length < needed) top.Fail(fmt::format("it has keys or marks at {}, behind its end", needed));
    std::ranges::stable_sort(clip->m_marks, {}, &Mark::m_at);
    return clip;
}

float Clip::End() const
{
    if (!m_isLooping) return m_length;
    return m_rounds > 0 ? m_length * float(m_rounds) : std::numeric_limits<float>::infinity();
}

float Clip::TimeInClip(float time) const
{
    if (time <= m_length || !m_isLooping) return std::clamp(time, 0.0f, m_length);
    const float inRound = m_length > 0 ? std::fmod(time, m_length) : 0;
    return inRound > 0 ? inRound : m_length;
}

const bool Clip::g_kind = Assets::AddKind<Clip>({{"", "clips/", {".xml"}}}, &Clip::FromFile);

}
