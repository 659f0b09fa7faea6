#include "engine/core/Enum.h"
#include "engine/core/Value.h"
#include <gtest/gtest.h>

namespace game {
enum eSparse { SPARSE_LOW = -3, SPARSE_SEVEN = 7, SPARSE_ALIAS = 7, SPARSE_TOP = 600 };
ENUM_NAMES(eSparse, SPARSE_LOW, SPARSE_SEVEN, SPARSE_ALIAS, SPARSE_TOP);

class Board {
public:
    enum class eState : uint8_t { Idle, Busy };
    static std::string HiddenName() { return engine::EnumText(eHidden::Second); }

private:
    enum class eHidden { First, Second };
    friend ENUM_NAMES(eHidden, First, Second);
};
ENUM_NAMES(Board::eState, Idle, Busy);
}

namespace engine {

TEST(Enum, NamesAndNumbersBothWays)
{
    const EnumTable& table = EnumTable::Of<game::eSparse>();
    struct Case {
        const char* m_text;
        std::optional<int32_t> m_number;
        const char* m_back;
    };
    const Case cases[] = {
        {"SPARSE_LOW", -3, "SPARSE_LOW"},
        {"SPARSE_TOP", 600, "SPARSE_TOP"},
        {"SPARSE_ALIAS", 7, "SPARSE_SEVEN"},
        {"600", 600, "SPARSE_TOP"},
        {"8", 8, "8"},
        {"-2147483648", INT32_MIN, "-2147483648"},
        {"sparse_low", {}, ""},
        {"", {}, ""},
        {"4294967296", {}, ""},
        {"SPARSE_TOP,", {}, ""},
    };
    for (const Case& test : cases) {
        EXPECT_EQ(table.Parse(test.m_text), test.m_number) << test.m_text;
        if (test.m_number) EXPECT_EQ(table.Text(*test.m_number), test.m_back);
    }
}

TEST(Enum, InsideClasses)
{
    EXPECT_EQ(EnumText(game::Board::eState::Busy), "Busy");
    EXPECT_EQ(ParseEnum<game::Board::eState>("Idle"), game::Board::eState::Idle);
    EXPECT_EQ(game::Board::HiddenName(), "Second");
    EXPECT_EQ(Value(game::Board::eState::Busy).ToText(), "Busy");
    EXPECT_EQ(Value("Busy").To<game::Board::eState>(), game::Board::eState::Busy);
}

}
