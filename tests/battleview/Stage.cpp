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
    std::filesystem::create_directories(folder);
    std::filesystem::create_directory_symlink(engine::BuiltContentFolder() + "/Params", folder + "/Params");
    return folder;
}

Stage::Stage(engine::ePicture picture, int width) : Stage(MakeFolder(), picture, width) {}
Stage::Stage(std::string folder, engine::ePicture picture, int width) : Battle(1, picture, width, width * 16 / 9, folder), m_folder(folder)
{
}
Stage::~Stage() { std::filesystem::remove_all(m_folder); }

void Stage::Enter(const std::string& place)
{
    m_world.LoadScene(place, eLoad::Additive);
    m_world.LoadScene("Night_Lighting", eLoad::Additive);
}

void Stage::Write(const std::string& file, const std::string& text)
{
    const std::string path = fmt::format("{}/{}", m_folder, file);
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    engine::WriteFile(path, text);
}

engine::Graph& Stage::Direct(const std::string& states, engine::SceneObject* object)
{
    const std::string name = fmt::format("Stage{}", m_graphCount++);
    Write(fmt::format("graphs/{}.xml", name), fmt::format(R"(<graph start="Start">{}</graph>)", states));
    engine::SceneObject& owner = object ? *object : m_world.Create("Staging");
    owner.SetActive(false);
    engine::Graph& graph = owner.Add<engine::Graph>();
    engine::Type::Of<engine::Graph>().FindField("graph")->m_read(&graph, name, {});
    owner.SetActive(true);
    return graph;
}
