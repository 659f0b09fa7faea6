#pragma once
// Brings pictures to the card. A screen that opens needs dozens, and most are drawings: threads draw them while frames go on, and each frame
// sends as many as it has time for.
#include "engine/picture/gl/GlDevice.h"
#include <atomic>
#include <chrono>
#include <mutex>
#include <thread>

namespace engine {

class MissingPictures {
public:
    explicit MissingPictures(GlDevice& device) : m_device(device) {}
    ~MissingPictures();
    void StartFrame(int halvings); // sends some of what has been drawn
    void Begin(const std::shared_ptr<Texture>& texture);
    // Whether the card has what a canvas shows, but for a few that take no time. Else ask again in the next frame: it has more by then.
    bool BringSome(const UiBatch& batch, int halvings);
    void DrawAll(const UiBatch& batch); // now, by all processors
    bool HasTime() const;               // in this frame, for more of such work
    bool HasSentMuch() const;           // in this frame: painting can wait for the next

private:
    struct Drawing {
        std::shared_ptr<const std::string> m_svg;
        int m_width, m_height;
        Pixels m_pixels{};
        std::once_flag m_hasRoom{};
        std::atomic<int> m_partsLeft = Pixels::SvgParts(m_width, m_height);
    };
    struct Begun {
        std::shared_ptr<Texture> m_texture;
        std::shared_ptr<Drawing> m_drawing;
    };
    bool IsToBegin(const std::shared_ptr<Texture>& texture) const;
    int PixelsToBegin(const UiBatch& batch) const;
    void BeginAll(const UiBatch& batch);
    void StartThreads();
    void DrawParts(); // as long as there are some
    void TakeDrawn();
    void Send(Texture& texture, int halvings);

    GlDevice& m_device;
    std::chrono::steady_clock::time_point m_frameStart;
    std::chrono::steady_clock::duration m_sending{}; // what it has taken in this frame
    std::vector<Begun> m_begun;
    std::mutex m_lock;
    std::vector<std::pair<std::shared_ptr<Drawing>, int>> m_parts; // still to be drawn
    std::atomic<int> m_drawing = 0;                                // threads
    std::vector<std::jthread> m_threads;                           // end before all that they use
};

}
