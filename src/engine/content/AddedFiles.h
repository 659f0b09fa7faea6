#pragma once
// Content that came later than the game. Its folder is laid out like the content's, and its files come before those of the same name.
#include <string>
#include <vector>

namespace engine {

// To be told again when files came to the folder or left it, by their paths in there ("pictures/Cars/Comet.svg"): whoever asks for these next
// gets them as they are by then.
void UseAddedFiles(const std::string& folder, const std::vector<std::string>& changed);

}
