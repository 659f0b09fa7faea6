// What screens and the flow name is there: the values and states that listeners wait for, the operations of buttons, screens, their proxies
// and their layers. All faults are told in one run, with file and line.
#include "engine/content/ProjectFolders.h"
#include "engine/content/TemplateLoader.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/ui/widgets/CallOnClick.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/dd/Variables.h"
#include "ui/lists/SimpleUIGridPopulatorItem.h"
#include "ui/screens/FELayer.h"
#include "ui/screens/FEScreen.h"
#include "ui/screens/FEScreenProxy.h"
#include <gtest/gtest.h>
#include <regex>
#include <set>

using namespace engine;

namespace {

std::string Lower(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    return lower;
}

// All that the code, the tables and the graphs write: texts in quotes, and every word. Names that the code puts together count too:
// "{}_enabled" with some word before it.
class KnownNames {
public:
    KnownNames()
    {
        for (const char* kind : {"*.cpp", "*.h"}) Read("src", kind);
        Read("content/tables", "*.json");
        Read("content/graphs", "*.xml");
    }
    bool Has(const std::string& name) const
    {
        if (m_quoted.contains(name)) return true;
        for (const auto& [before, after] : m_patterns)
            if (name.size() > before.size() + after.size() && name.starts_with(before) && name.ends_with(after) &&
                IsWord(name.substr(before.size(), name.size() - before.size() - after.size())))
                return true;
        return false;
    }
    bool IsSet(const std::string& name) const { return m_set.contains(name); } // as one value of a dictionary, not with others
    bool IsWord(const std::string& name) const
    {
        return m_words.contains(Lower(name)) || name.find_first_not_of("0123456789.-") == name.npos;
    }

private:
    static bool IsPart(char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_'; }
    void Read(const char* folder, const char* kind)
    {
        for (const std::string& file : ListFiles(folder, kind, eFolders::AllBelow)) {
            const std::string text = ReadFile(file);
            size_t wordStart = 0, quoteStart = std::string::npos;
            for (size_t i = 0; i < text.size(); ++i) {
                if (!IsPart(text[i])) {
                    if (i > wordStart) m_words.insert(Lower(std::string_view(text).substr(wordStart, i - wordStart)));
                    wordStart = i + 1;
                }
                if (text[i] == '\n') quoteStart = std::string::npos;
                if (text[i] != '"') continue;
                if (quoteStart != std::string::npos) {
                    AddQuoted(text.substr(quoteStart, i - quoteStart));
                    if (std::string_view(text).substr(0, quoteStart - 1).ends_with("SetVariable("))
                        m_set.insert(text.substr(quoteStart, i - quoteStart));
                }
                quoteStart = i + 1;
            }
        }
    }
    void AddQuoted(const std::string& text)
    {
        if (!m_quoted.insert(text).second || text.size() < 3) return;
        const size_t gap = text.find('{'), gapEnd = text.find('}');
        if (gap != std::string::npos && gapEnd != std::string::npos && gapEnd > gap && text.size() > gapEnd - gap + 3)
            m_patterns.emplace_back(text.substr(0, gap), text.substr(gapEnd + 1));
        else if (text.ends_with('_'))
            m_patterns.emplace_back(text, "");
        else if (text.starts_with('_'))
            m_patterns.emplace_back("", text);
    }
    std::set<std::string> m_quoted, m_words, m_set;
    std::vector<std::pair<std::string, std::string>> m_patterns;
};

// The file and line of what stands there in quotes, alone or as one of several words; none when the file only uses what says it.
std::string PlaceOf(const std::string& file, std::string_view text)
{
    const std::string content = ReadFile(file);
    int line = 1;
    for (size_t start = 0; start < content.size(); ++line) {
        const size_t end = std::min(content.find('\n', start), content.size());
        const std::string_view one = std::string_view(content).substr(start, end - start);
        for (size_t found = one.find(text); found != one.npos; found = one.find(text, found + 1)) {
            const bool isWhole = found > 0 && (one[found - 1] == '"' || one[found - 1] == ' ') && found + text.size() < one.size() &&
                                 (one[found + text.size()] == '"' || one[found + text.size()] == ' ');
            if (isWhole) return fmt::format("{}:{}", file, line);
        }
        start = end + 1;
    }
    return {};
}

// Calls visit(name, place) for each name that stands in the part of the pattern in brackets; what a parameter says is met where it is given.
template <class F> void ForEachName(const char* folder, const char* files, const char* pattern, F&& visit)
{
    const std::regex wanted(pattern);
    for (const std::string& file : ListFiles(folder, files, eFolders::AllBelow)) {
        const std::string text = ReadFile(file);
        for (std::sregex_iterator found(text.begin(), text.end(), wanted), end; found != end; ++found) {
            const auto line = 1 + std::count(text.begin(), text.begin() + found->position(1), '\n');
            std::istringstream names((*found)[1]);
            for (std::string name; names >> name;)
                if (!name.starts_with('$')) visit(name, fmt::format("{}:{}", file, line));
        }
    }
}

class ScreenContent : public testing::Test {
protected:
    ScreenContent()
    {
        const auto nameIn = [](std::string_view folder, const std::string& file) {
            constexpr std::string_view ENDING = ".xml";
            return file.substr(folder.size(), file.size() - folder.size() - ENDING.size());
        };
        for (const std::string& file : ListFiles("content/templates", "*.xml", eFolders::AllBelow))
            m_originals.emplace_back(file, m_world.FindTemplate(nameIn("content/templates/", file)));
        for (const std::string& file : ListFiles("content/scenes", "*.xml", eFolders::AllBelow)) {
            m_scenes.push_back(TemplateLoader::LoadScene(nameIn("content/scenes/", file)));
            m_originals.emplace_back(file, const_cast<SceneObject*>(m_scenes.back().get()));
        }
    }
    // Calls visit(component, file) for all components of a class that any template has.
    template <class T, class F> void ForEach(F&& visit)
    {
        for (const auto& [file, object] : m_originals)
            for (const Ref<T>& component : object->GetAllBelow<T>(true)) visit(*component, file);
    }
    World m_world{{.content = "content", .builtContent = BuiltContentFolder()}};
    std::vector<std::pair<std::string, SceneObject*>> m_originals; // by file
    std::vector<std::shared_ptr<const SceneObject>> m_scenes;
};

}

TEST_F(ScreenContent, ListenersWaitForWhatIsSet)
{
    const KnownNames known;
    std::set<std::string> setByOthers;
    ForEach<ZT::UIDataDictionaryListener>([&](ZT::UIDataDictionaryListener& listener, auto&) {
        if (const Field* target = listener.GetType().FindField("target"); target && target->m_get)
            setByOthers.insert(target->Get(&listener).ToText());
    });
    ForEach<ZT::UIDataDictionaryListener>([&](ZT::UIDataDictionaryListener& listener, const std::string& file) {
        const std::string& name = listener.m_variableName;
        const std::string place = PlaceOf(file, name);
        if (place.empty()) return;
        EXPECT_TRUE(known.Has(name) || setByOthers.contains(name)) << place << ": nobody sets " << name;
        const auto dictionary = listener.m_dataDictionary ? listener.m_dataDictionary : listener.GetAbove<ZT::Variables>();
        if (!dictionary || !listener.m_dataDictionaryKey.empty()) return;
        const std::vector<std::string>& declared = dictionary->VariableNames();
        const bool isRow = bool(dictionary->Get<ZT::SimpleUIGridPopulatorItem>()); // which gets all its values at once
        if (declared.empty() && !isRow) return;
        EXPECT_TRUE(std::ranges::find(declared, name) != declared.end() || (!isRow && known.IsSet(name)) || setByOthers.contains(name))
            << place << ": the variables of " << dictionary->Name() << " don't name " << name;
    });
    ForEachName("content/templates", "*.xml", "<\\S*DD_[^>]* others=\"([^\"]*)\"", [&](const std::string& name, const std::string& place) {
        EXPECT_TRUE(known.Has(name) || setByOthers.contains(name)) << place << ": nobody sets " << name;
    });
}

TEST_F(ScreenContent, StatesAreThoseOfSomeValue)
{
    const KnownNames known;
    const auto expect = [&known](const std::string& state, const std::string& place) {
        EXPECT_TRUE(known.Has(state) || known.IsWord(state)) << place << ": nothing is ever " << state;
    };
    ForEachName("content/templates", "*.xml", "<state is=\"([^\"]*)\"", expect);
    ForEachName("content/templates", "*.xml", "<ZT\\.DD_ActivateIf\\w+ [^>]*\\bstates?=\"([^\"]*)\"", expect);
}

// A button of a screen calls an operation of what is above it there. Those of rows and other parts call one that some class has.
TEST_F(ScreenContent, ButtonsCallWhatIsThere)
{
    std::set<std::string_view> all;
    for (const Type* type : Type::All())
        for (const Message& message : type->m_messages) all.insert(message.m_name);
    const auto answers = [](const SceneObject& object, const std::string& operation) {
        return std::ranges::any_of(object.Components(), [&](const auto& part) { return part->GetType().FindMessage(operation); });
    };
    const SceneObject& manager = *m_world.FindTemplate("Frontend/ScreenManager");
    ForEach<CallOnClick>([&](CallOnClick& button, const std::string& file) {
        const std::string operation = button.GetType().FindField("operation")->Get(&button).ToText();
        const std::string place = PlaceOf(file, operation);
        if (place.empty()) return;
        const auto target = button.GetType().FindField("on")->Get(&button).To<Ref<SceneObject>>();
        const SceneObject* top = target ? target.Get() : &button.Owner();
        bool isAnswered = answers(*top, operation);
        for (; !isAnswered && top->Parent(); isAnswered = answers(*top, operation)) top = top->Parent().Get();
        if (!isAnswered) isAnswered = top->Get<ZT::FEScreen>() ? answers(manager, operation) : all.contains(operation);
        EXPECT_TRUE(isAnswered) << place << ": nothing above the button has an operation " << operation;
    });
}

TEST_F(ScreenContent, TheFlowLeadsToScreensAndTheyHaveTheirLayers)
{
    std::set<std::string> screens, layers, inScenes;
    ForEachName("content/scenes", "*.xml", "template=\"(Frontend/Screens/\\w+)\"",
                [&](const std::string& used, const std::string&) { inScenes.insert(fmt::format("content/templates/{}.xml", used)); });
    const SceneObject& manager = *m_world.FindTemplate("Frontend/ScreenManager");
    for (const auto& scene : m_scenes)
        for (const auto& screen : scene->GetAllBelow<ZT::FEScreen>(true)) screens.insert(screen->Name());
    for (const auto& screen : manager.Children()) {
        screens.insert(screen->Name());
        const auto proxy = screen->Get<ZT::FEScreenProxy>();
        EXPECT_TRUE(!proxy || m_world.FindTemplate(proxy->ResourcePath() + "/" + screen->Name()))
            << PlaceOf("content/templates/Frontend/ScreenManager.xml", screen->Name()) << ": no template " << proxy->ResourcePath() << "/"
            << screen->Name();
    }
    ForEach<ZT::FELayer>([&](ZT::FELayer& layer, auto&) { layers.insert(layer.Name()); });
    ForEach<ZT::FEScreen>([&](ZT::FEScreen& screen, const std::string& file) {
        for (const std::string& layer : screen.ActiveLayers())
            EXPECT_TRUE(layers.contains(layer)) << PlaceOf(file, layer) << ": no layer " << layer;
        if (file.starts_with("content/templates/Frontend/Screens/"))
            EXPECT_TRUE(screens.contains(screen.Name()) || inScenes.contains(file))
                << file << ": content/templates/Frontend/ScreenManager.xml has no proxy for it";
    });
    const auto expect = [&screens](const std::string& name, const std::string& place) {
        EXPECT_TRUE(screens.contains(name)) << place << ": no screen " << name;
    };
    ForEachName("content/graphs", "*.xml", "<ZTGUI\\.[^>]* (?:screens?|wipe)=\"([^\"]*)\"", expect);
    ForEachName("src", "*.cpp", "(?:PushScreen|RemoveScreen|IsAtScreen|IsScreenOnStack|IsScreenOnDirtyStack)\\(\"(\\w+)\"", expect);
}

// Images that show what a value names: something lies where they look for it.
TEST_F(ScreenContent, PicturesLieWhereImagesLookForThem)
{
    const std::vector<std::string> pictures = ListFiles("content/pictures", "*", eFolders::AllBelow);
    ForEachName("content/templates", "*.xml", "<ZT\\.DD_SetUIImage [^>]*prefix=\"Textures/([^\"]*)\"",
                [&](const std::string& prefix, const std::string& place) {
                    const bool isThere = std::ranges::any_of(
                        pictures, [&](const std::string& file) { return file.starts_with("content/pictures/" + prefix); });
                    EXPECT_TRUE(isThere) << place << ": no picture begins with Textures/" << prefix;
                });
}
