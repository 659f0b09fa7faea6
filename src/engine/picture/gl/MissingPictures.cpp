#include "engine/picture/gl/MissingPictures.h"

namespace engine {

static constexpr int FEW = 40000; // pixels: they are drawn while they are sent

MissingPictures::~MissingPictures()
{
    const std::lock_guard lock(m_lock);
    m_parts.clear();
}

static bool IsMissing(const std::shared_ptr<Texture>& texture)
{
    return texture && !texture->IsTarget() && !texture->IsReleased() && !GpuTexture::Of(*texture);
}

bool MissingPictures::IsToBegin(const std::shared_ptr<Texture>& texture) const
{
    return IsMissing(texture) && texture->Drawing() &&
           std::ranges::none_of(m_begun, [&](const Begun& one) { return one.m_texture == texture; });
}

int MissingPictures::PixelsToBegin(const UiBatch& batch) const
{
    int pixels = 0;
    for (const UiBatch::Command& command : batch.Commands())
        if (const auto& texture = command.m_state.m_texture; IsToBegin(texture)) pixels += texture->Width() * texture->Height();
    return pixels;
}

void MissingPictures::Begin(const std::shared_ptr<Texture>& texture)
{
    if (!IsToBegin(texture)) return;
    const auto drawing = std::make_shared<Drawing>(texture->Drawing(), texture->Width(), texture->Height());
    m_begun.push_back({texture, drawing});
    const std::lock_guard lock(m_lock);
    for (int part = drawing->m_partsLeft; part-- > 0;) m_parts.emplace_back(drawing, part);
}

void MissingPictures::BeginAll(const UiBatch& batch)
{
    for (const UiBatch::Command& command : batch.Commands()) Begin(command.m_state.m_texture);
}

void MissingPictures::DrawParts()
{
    while (true) {
        std::pair<std::shared_ptr<Drawing>, int> next;
        {
            const std::lock_guard lock(m_lock);
            if (m_parts.empty()) return;
            next = std::move(m_parts.back());
            m_parts.pop_back();
        }
        Drawing& drawing = *next.first;
        std::call_once(drawing.m_hasRoom, [&] { drawing.m_pixels = Pixels(drawing.m_width, drawing.m_height); });
        Pixels::DrawSvgPart(*drawing.m_svg, next.second, drawing.m_pixels);
        --drawing.m_partsLeft;
    }
}

void MissingPictures::StartThreads()
{
    if (m_drawing > 0) return; // they take what has come since
    m_threads.clear();
    const std::lock_guard lock(m_lock);
    const size_t others = std::max(std::thread::hardware_concurrency(), 2u) - 1;
    m_drawing = int(std::min(others, m_parts.size()));
    for (int i = m_drawing; i > 0; --i)
        m_threads.emplace_back([this] {
            DrawParts();
            --m_drawing;
        });
}

void MissingPictures::TakeDrawn()
{
    for (const Begun& one : m_begun)
        if (one.m_drawing->m_partsLeft == 0 && one.m_texture->Drawing()) one.m_texture->SetDrawn(std::move(one.m_drawing->m_pixels));
    std::erase_if(m_begun, [](const Begun& one) { return one.m_texture.use_count() == 1 || !IsMissing(one.m_texture); });
}

bool MissingPictures::HasTime() const
{
    constexpr auto MOST = std::chrono::milliseconds(4); // of a frame
    return std::chrono::steady_clock::now() < m_frameStart + MOST;
}

bool MissingPictures::HasSentMuch() const
{
    constexpr auto MUCH = std::chrono::milliseconds(2);
    return m_sending > MUCH;
}

void MissingPictures::Send(Texture& texture, int halvings)
{
    const auto start = std::chrono::steady_clock::now();
    m_device.Prepare(texture, halvings);
    m_sending += std::chrono::steady_clock::now() - start;
}

void MissingPictures::StartFrame(int halvings)
{
    m_frameStart = std::chrono::steady_clock::now();
    m_sending = {};
    if (m_begun.empty()) return;
    TakeDrawn();
    StartThreads();
    for (const Begun& one : m_begun)
        if (!one.m_texture->Drawing() && HasTime()) Send(*one.m_texture, halvings);
}

bool MissingPictures::BringSome(const UiBatch& batch, int halvings)
{
    if (PixelsToBegin(batch) > FEW) {
        BeginAll(batch);
        StartThreads();
    }
    bool areThere = true;
    for (const UiBatch::Command& command : batch.Commands()) {
        const auto& texture = command.m_state.m_texture;
        if (!IsMissing(texture) || IsToBegin(texture)) continue;
        if (!texture->Drawing() && HasTime())
            Send(*texture, halvings);
        else
            areThere = false;
    }
    return areThere;
}

void MissingPictures::DrawAll(const UiBatch& batch)
{
    const bool areSomeBegun = std::ranges::any_of(batch.Commands(), [this](const UiBatch::Command& command) {
        const auto& texture = command.m_state.m_texture;
        return IsMissing(texture) && texture->Drawing() && !IsToBegin(texture);
    });
    if (PixelsToBegin(batch) <= FEW && !areSomeBegun) return;
    BeginAll(batch);
    StartThreads();
    DrawParts();
    m_threads.clear(); // waits for them
    TakeDrawn();
}

}
