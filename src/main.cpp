#include "engine/core/World.h"
#include <cstdio>
#include <string_view>

int main(int argc, char** argv)
{
    for (int i = 1; i < argc; ++i)
        if (std::string_view(argv[i]) == "--help") std::puts("play [--check]");
    const engine::World world;
    return 0;
}
