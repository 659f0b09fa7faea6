#pragma once
// What is known about the machine that the game runs on.
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

enum class eReach : uint8_t { None, Mobile, LocalNetwork }; // by what the machine reaches other ones

struct GraphicsFacts {
    std::string name, vendor; // of the card, as its driver tells them
    std::string version;      // "OpenGL ES 3.2 ..."
    int memory = 0;           // megabytes, 0 when the driver doesn't tell
    int largestTexture = 0;
    float refreshRate = 60;   // of the screen, a second
    std::string extensions{}; // of the driver, with blanks between them
};
bool IsDrawnByProcessor(std::string_view cardName); // there is no card, only a driver that does its work

class Machine {
public:
    static constexpr std::string_view PLATFORM = "Linux";
    static Machine& Current(); // the world's

    std::string Name() const; // as its user calls it
    const std::string& Maker() const;
    const std::string& Model() const;
    const std::string& System() const;    // "Linux 6.1 / Debian GNU/Linux 12 (bookworm)"
    const std::string& Processor() const; // its model
    int ProcessorCount() const;           // that this program may use

    int64_t Memory() const; // bytes
    int64_t FreeMemory() const;
    int64_t UsedMemory() const; // by this program

    std::string Language() const; // "en"
    std::string Country() const;  // "GB", or empty

    eReach Reach() const;
    std::vector<std::string> IpAddresses() const;       // of version 4, without the loopback one
    std::vector<std::string> HardwareAddresses() const; // "001122AABBCC"

    const std::string& Id(); // 32 hexadecimal digits that stay the same for the player's folder

    const GraphicsFacts& Graphics() const { return m_graphics; }
    void SetGraphics(GraphicsFacts facts) { m_graphics = std::move(facts); } // from whoever draws; until then the card has no name

private:
    std::string m_id;
    GraphicsFacts m_graphics;
};

}
