#include "Stage.h"
#include "engine/core/Type.h"
#include "engine/storage/Files.h"
#include <filesystem>

using engine::eLoad;

// The packed tables lie beside the graphs.
static std::string MakeFolder()
{
    const std::string folder = fmt::format("{}/sevenlanes-stage-{}", std::filesystem::temp_directory_path().string(), getpid());
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder + "/graphs");
    std::filesystem::create_directory_symlink(engine::BuiltContentFolder() + "/Params", folder + "/Params");
    return folder;
}

Stage::Stage(engine::ePicture picture, int width) : Stage(MakeFolder(), picture, width) {}
Stage::Stage(std::string folder, engine::ePicture picture, int width) : Battle(1, picture, width, width * 16 / 9, folder), m_folder(folder) {}
Stage::~Stage() { std::filesystem::remove_all(m_folder); }

void Stage::Enter(const std::string& place)
{
    m_world.LoadScene(place, eLoad::Additive);
    m_world.LoadScene("Night_Lighting", eLoad::Additive);
}

engine::Graph& Stage::Run(const std::string& states)
{
    static int g_count = 0;
    const std::string name = fmt::format("Stage{}", ++g_count);
    engine::WriteFile(fmt::format("{}/graphs/{}.xml", m_folder, name), fmt::format(R"(<graph start="Start">{}</graph>)", states));
    engine::Graph& graph = m_world.Create("Staging", nullptr, false).Add<engine::Graph>();
    engine::Type::Of<engine::Graph>().FindField("graph")->m_read(&graph, name, {});
    graph.Owner().SetActive(true);
    return graph;
}
