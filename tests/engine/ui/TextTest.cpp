#include "engine/ui/graphics/Label.h"
#include "engine/ui/Texts.h"
#include "Screen.h"
#include <gtest/gtest.h>

namespace engine {

static std::vector<std::string> Lines(std::string_view text, const TextStyle& style, float width)
{
    const TextLayout layout(text, style, {0, 0, width, 1000});
    std::vector<std::string> lines;
    for (size_t i = 0; i < layout.Lines().size(); ++i) {
        const size_t from = layout.Lines()[i].m_source;
        const size_t to = i + 1 < layout.Lines().size() ? layout.Lines()[i + 1].m_source : text.size();
        lines.emplace_back(text.substr(from, to - from));
    }
    return lines;
}

TEST(Text, BreaksBetweenWordsAndAtLineEnds)
{
    World world;
    using L = std::vector<std::string>;
    const TextStyle style{.m_size = 30};
    const float width = TextLayout("wwwwwwww", style, {0, 0, 1e6f, 0}).Size().x; // eight of the widest letters
    EXPECT_EQ(Lines("wwww www www", style, width), (L{"wwww www ", "www"}));
    EXPECT_EQ(Lines("ww\nww", style, width), (L{"ww\n", "ww"}));
    EXPECT_EQ(Lines("wwwwwwwwwwww", style, width), (L{"wwwwwwww", "wwww"})) << "a word longer than the line";
    EXPECT_EQ(Lines("ww <color=#FF0000>wwwww www</color>", style, width), (L{"ww <color=#FF0000>wwwww ", "www</color>"}));
    EXPECT_EQ(Lines("", style, width).size(), 1u);
    EXPECT_EQ(Lines("车队车队车队车队车队车队", style, width).size(), 2u) << "without blanks between words";
}

TEST(Text, ReadsMarkupAndLeavesOtherBracketsAlone)
{
    World world;
    const TextLayout layout("a<color=#FF0000>b<size=\"60\">c</size></color><i>d</i> <3 <x><size=1e9>", {.m_size = 30}, {0, 0, 1000, 100});
    std::string shown;
    for (const TextLayout::Letter& letter : layout.Letters()) shown += char(letter.m_code);
    EXPECT_EQ(shown, "abcd <3 <x><size=1e9>");
    EXPECT_EQ(layout.Letters()[1].m_color, (Color{1, 0, 0, 1}));
    EXPECT_EQ(layout.Letters()[2].m_size, 60);
    EXPECT_EQ(layout.Letters()[3].m_color, Color::White());
    EXPECT_TRUE(layout.Letters()[3].m_isItalic);
}

TEST(Text, ShrinksUntilItFits)
{
    World world;
    const TextStyle style{.m_size = 60, .m_smallest = 10};
    const TextLayout layout("a text that is too long at its full size", style, {0, 0, 400, 60});
    EXPECT_LT(layout.FontSize(), 60);
    EXPECT_GT(layout.FontSize(), 10);
    EXPECT_LE(layout.Size().x, 400.1f);
    EXPECT_LE(layout.Size().y, 60.1f);
    EXPECT_EQ(TextLayout("short", style, {0, 0, 400, 100}).FontSize(), 60);
    EXPECT_EQ(TextLayout("an unbreakable word", style, {0, 0, 200, 1000}).Lines().size(), 3u) << "rather smaller than broken inside a word";
}

TEST(Label, LooksUpItsKeyAgainAfterAChangeOfLanguage)
{
    Screen screen;
    Label& label = screen.Add("label", "centre 0 0 100 50").Add<Label>();
    label.SetKey("TEXT_OK");
    EXPECT_EQ(label.Text(), "TEXT_OK");
    Texts::SetSource([](const std::string& key) { return key == "TEXT_OK" ? "Tamam işte" : key; }, "tr");
    EXPECT_EQ(label.Text(), "Tamam işte");
    EXPECT_EQ(Texts::ToUpper(label.Text()), "TAMAM İŞTE") << "by the rules of the language";
    label.SetText("TEXT_OK");
    EXPECT_EQ(label.Text(), "TEXT_OK") << "a plain text is no key";
}

}
