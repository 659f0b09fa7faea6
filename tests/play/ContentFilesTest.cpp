// Every content file is read as the game reads it, and every text and sound that content or code names is there. All faults are told in one
// run, with the file.
#include "battleview/cameras/behaviours/PerlinNoiseSettings.h"
#include "battleview/visuals/ShakeHudConfig.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAsset.h"
#include "engine/motion/AnimatorController.h"
#include "engine/motion/Clip.h"
#include "engine/motion/Timeline.h"
#include "engine/picture/Material.h"
#include "engine/picture/Texture.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/AudioMixer.h"
#include "engine/storage/Files.h"
#include "engine/storage/JsonFile.h"
#include "foundation/text/ByteReader.h"
#include "localserver/city/City.h"
#include <gtest/gtest.h>
#include <regex>
#include <set>

using namespace engine;

static const WorldOptions CONTENT{.content = "content", .builtContent = BuiltContentFolder()};

template <class T> static void Load(const std::string& path)
{
    if (!Assets::Load<T>(path)) throw std::runtime_error("nothing of that kind");
}

static void LoadPicture(const std::string& path)
{
    const auto picture = Assets::Load<Texture>("Textures/" + path);
    if (!picture || std::ranges::none_of(picture->GetPixels().m_colors, [](Color32 color) { return color.a > 0; }))
        throw std::runtime_error("nothing to see");
}

static void LoadScene(const std::string& path)
{
    World world(CONTENT);
    world.LoadScene(path);
    world.Step(0.03);
    if (world.Errors() + world.GetLog().Count(eLog::Error)) throw std::runtime_error("errors were logged");
}

static void LoadGraph(const std::string& path)
{
    if (const std::string faults = GraphAsset::Check(path); !faults.empty()) throw std::runtime_error(faults);
}

TEST(Content, EveryFileLoads)
{
    const struct {
        std::string_view m_folder, m_ending;
        void (*m_load)(const std::string& path);
    } kinds[] = {
        {"templates/", ".xml", [](auto& path) { World::Current().FindTemplate(path); }},
        {"scenes/", ".xml", LoadScene},
        {"graphs/", ".xml", LoadGraph},
        {"clips/", ".xml", Load<Clip>},
        {"timelines/", ".xml", Load<Timeline>},
        {"animators/", ".xml", Load<AnimatorController>},
        {"materials/", ".xml", Load<Material>},
        {"pictures/", ".svg", LoadPicture},
        {"pictures/", ".png", LoadPicture},
        {"sounds/", ".ogg", Load<AudioClip>},
        {"sounds/", ".xml", Load<AudioMixer>},
        {"noise/", ".xml", Load<ZT::CameraManager::PerlinNoiseSettings>},
        {"shakes/", ".xml", Load<AttackVisuals::SharedShakeHudConfig>},
    };
    World world(CONTENT);
    for (const std::string& file : ListFiles("content", "*", eFolders::AllBelow)) {
        const std::string_view path = std::string_view(file).substr(std::string_view("content/").size());
        for (const auto& kind : kinds) {
            if (!path.starts_with(kind.m_folder) || !path.ends_with(kind.m_ending)) continue;
            const std::string_view name = path.substr(kind.m_folder.size(), path.size() - kind.m_folder.size() - kind.m_ending.size());
            try {
                kind.m_load(std::string(name));
            } catch (const std::exception& fault) {
                ADD_FAILURE() << file << ": " << fault.what();
            }
        }
    }
}

TEST(Content, EveryTextIsThere)
{
    const auto texts = ZT::ByteReader::Open("content/texts/en.txt").ReadDictionary();
    const std::regex name("\"(TEXT_\\w*[^\\W_])\""); // what ends with "_" is only the beginning of a name
    for (const auto& [folder, files] : {std::pair{"content", "*.xml"}, {"content", "*.json"}, {"src", "*.cpp"}, {"src", "*.h"}}) {
        for (const std::string& file : ListFiles(folder, files, eFolders::AllBelow)) {
            ZT::ByteReader reader = ZT::ByteReader::Open(file);
            int number = 1;
            for (auto line = reader.ReadLine(false); line; line = reader.ReadLine(false), ++number) {
                const std::string code = line->substr(0, line->find("//"));
                for (std::sregex_iterator found(code.begin(), code.end(), name), end; found != end; ++found)
                    EXPECT_TRUE(texts.contains((*found)[1])) << file << ":" << number << ": no text " << (*found)[1];
            }
        }
    }
}

static void Search(const char* folder, const char* files, const std::regex& name, const auto& look)
{
    for (const std::string& file : ListFiles(folder, files, eFolders::AllBelow)) {
        const std::string text = ReadFile(file);
        for (std::sregex_iterator found(text.begin(), text.end(), name), end; found != end; ++found) look(file, (*found)[1]);
    }
}

TEST(Content, EverySoundIsThere)
{
    std::set<std::string> known;
    const auto know = [&](const std::string&, const std::string& id) { known.insert(id); };
    Search("content/templates/Management", "Audio.xml", std::regex("<(?:sound|album) id=\"(\\w+)\""), know);
    const auto expect = [&](const std::string& file, const std::string& id) {
        EXPECT_TRUE(known.contains(id)) << file << ": no sound " << id;
    };
    Search("content", "*.xml", std::regex(" (?:sound|album|call=\"PlaySound\" with)=\"(\\w+)\""), expect);
    Search("src", "*.cpp", std::regex("(?:PlaySound|PlayMusic|TransitionMusic)\\(\"(\\w+)\""), expect);
}

// What a screen's button or the code sends into the flow leads somewhere, or is known to lead nowhere.
TEST(Content, EveryFlowEventIsAnswered)
{
    std::set<std::string> answered;
    const auto answer = [&](const std::string&, const std::string& event) { answered.insert(event); };
    Search("content/graphs", "*.xml", std::regex("<(?:on|ignore) event=\"(\\w+)\""), answer);
    const auto expect = [&](const std::string& file, const std::string& event) {
        EXPECT_TRUE(answered.contains(event)) << file << ": no graph answers " << event;
    };
    Search("content/templates/Frontend", "*.xml", std::regex(" event=\"(ON_\\w+)\""), expect);
    Search("src", "*.cpp", std::regex("SendFlowEvent\\(\"(ON_\\w+)\""), expect);
}

// What the people of the city say names only what is known when they say it.
TEST(Content, EveryLineOfTheCityCanBeSaid)
{
    const std::string file = "content/tables/server/people.json", text = ReadFile(file);
    const std::regex inBraces("\\{[^}]*\\}?");
    const auto check = [&](std::string_view occasion, const Value& lines) {
        const std::string known(City::MarkFor(occasion));
        EXPECT_GT(lines.Size(), 0u) << file << ": nothing is said for " << occasion;
        for (const Value& item : lines.Items()) {
            const std::string line = item.ToText();
            const auto number = 1 + std::count(text.begin(), text.begin() + ptrdiff_t(std::min(text.find(line), text.size())), '\n');
            for (std::sregex_iterator found(line.begin(), line.end(), inBraces), end; found != end; ++found)
                EXPECT_EQ(found->str(), known) << file << ":" << number << ": this is what a line for " << occasion << " may name";
        }
    };
    const Value people = ReadJsonFile(file);
    for (const auto& [occasion, mark] : City::MARKS) EXPECT_TRUE(people["talk"].Contains(occasion)) << file << ": nothing for " << occasion;
    for (const auto [occasion, lines] : people["talk"].Entries()) check(occasion, lines);
    for (const char* occasion : {"notices", "requests"}) check(occasion, people[occasion]);
    for (const auto [outcome, lines] : people["raids"].Entries()) check(outcome, lines);
}
