#pragma once
// Lets voices sound. Without a sound card, and in worlds without a window, time passes for them in silence.
#include "engine/sound/Voice.h"
#include <mutex>

namespace engine {

class Speakers {
public:
    static constexpr size_t MOST_HEARD = 32; // the others go on unheard

    static Speakers& Instance(); // of the current world
    virtual ~Speakers() = default;
    void Play(std::shared_ptr<Voice> voice);
    void Mix(float* stereo, int frames, int rate); // any thread
    virtual bool IsReal() const { return false; }

protected:
    virtual void Advance(double seconds); // once in a frame
    std::mutex m_lock;
    std::vector<std::shared_ptr<Voice>> m_voices;

private:
    void DropFinished();
};

}
