#include "engine/content/ProjectFolders.h"
#include <filesystem>

namespace engine {

static std::filesystem::path ProgramFolder() { return std::filesystem::read_symlink("/proc/self/exe").parent_path(); }

std::string ProjectFolder() { return ProgramFolder().parent_path().parent_path(); }
std::string BuiltContentFolder() { return ProgramFolder() / "content"; }

}
