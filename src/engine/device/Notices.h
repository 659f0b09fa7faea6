#pragma once
// Notices that the desktop shows when they are due, also after the game was closed. Until then each is a file, and a small process of its own
// waits for them: it ends with the last one, or when the player logs out.
#include <memory>
#include <string>

struct sd_bus;

namespace engine {

class Notices {
public:
    static constexpr const char* OPTION = "--notices"; // with a folder: what the program is started with to be that process
    static Notices& Current();                         // the world's
    Notices();

    // Whether there is anybody on this desktop who shows them. He is asked without waiting, so nobody is there at first.
    bool CanBeShown() const { return m_canBeShown; }
    int Plan(double seconds, const std::string& title, const std::string& text); // its id
    static void Cancel(int id);                                                  // also one of an earlier start, or that was shown already

    static void ShowPlanned(const std::string& folder); // returns when none is left

private:
    void Listen();
    struct Close {
        void operator()(sd_bus* bus) const;
    };
    using Bus = std::unique_ptr<sd_bus, Close>;
    static Bus Open(); // none without a desktop

    Bus m_bus; // until there is an answer
    bool m_hasAnswer = false, m_canBeShown = false;
    int m_lastId = 0;
};

}
