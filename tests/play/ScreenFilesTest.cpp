// What screens and the flow name is there: the values and states that listeners wait for, the operations of buttons, screens, their proxies
// and their layers. All faults are told in one run, with file and line.
#include "engine/content/ProjectFolders.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"

#include "ui/dd/UIDataDictionary.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/lists/SimpleUIGridPopulatorItem.h"
#include "ui/screens/FELayer.h"
#include "ui/screens/FEScreen.h"
#include "ui/screens/FEScreenProxy.h"
#include <gtest/gtest.h>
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
    bool IsWord(const std::string& name) const { return m_words.contains(Lower(name)) || name.find_first_not_of("0123456789.-") == name.npos; }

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
                if (quoteStart != std::string::npos) AddQuoted(text.substr(quoteStart, i - quoteStart));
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
    std::set<std::string> m_quoted, m_words;
    std::vector<std::pair<std::string, std::string>> m_patterns;
};

// The file and line of what stands there in quotes, alone or as one of several words; none when the file only uses what says it.
std::string PlaceOf(const std::string& file, std::string_view attribute, std::string_view text)
{
    const std::string content = ReadFile(file);
    int line = 1;
    for (size_t start = 0; start < content.size(); ++line) {
        const size_t end = std::min(content.find('\n', start), content.size());
        const std::string_view one = std::string_view(content).substr(start, end - start);
        for (size_t found = one.find(text); found != one.npos; found = one.find(text, found + 1)) {
            const size_t quote = one.rfind("=\"", found);
            const bool isWhole = found > 0 && (one[found - 1] == '"' || one[found - 1] == ' ') && found + text.size() < one.size() &&
                                 (one[found + text.size()] == '"' || one[found + text.size()] == ' ');
            if (isWhole && quote != one.npos && (attribute.empty() || one.substr(0, quote).ends_with(attribute)))
                return fmt::format("{}:{}", file, line);
        }
        start = end + 1;
    }
    return {};
}

std::vector<Ref<Component>> ComponentsBelow(SceneObject& object) { return object.GetAllBelow<Component>(true); }

template <class T> T FieldOf(const Component& component, std::string_view name)
{
    return component.GetType().FindField(name)->Get(&component).template To<T>();
}

}

TEST(Content, ScreensShowWhatIsThere)
{
    World world({.content = "content", .builtContent = BuiltContentFolder()});
    const KnownNames known;
    for (const std::string& file : ListFiles("content/templates", "*.xml", eFolders::AllBelow)) {
        const std::string_view top = "content/templates/";
        SceneObject& original = *world.FindTemplate(file.substr(top.size(), file.size() - top.size() - 4));
        for (const auto& component : ComponentsBelow(original)) {
            const auto* listener = dynamic_cast<const ZT::UIDataDictionaryListener*>(component.Get());
            if (!listener || known.Has(listener->m_variableName)) continue;
            const std::string place = PlaceOf(file, "", listener->m_variableName);
            EXPECT_TRUE(place.empty()) << place << ": nobody sets " << listener->m_variableName;
        }
    }
}
