#include "engine/core/Describe.h"
#include "foundation/scene/GlobalSceneObjectDictionary.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/dd/Variables.h"
#include "ui/spare/GlobalUIDataDictionary.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::SceneObject, engine::Value, engine::World;

static std::string g_heard;
static std::string TakeHeard() { return std::exchange(g_heard, {}); }

class Ear : public UIDataDictionaryListener {
public:
    std::function<void()> m_reaction;
    void OnVariableUpdated(const Value& value) override
    {
        g_heard += Name() + "=" + value.ToText() + " ";
        if (m_reaction) m_reaction();
    }
    static const bool g_described;
};
const bool Ear::g_described = engine::Describe<Ear>("Ear");

class Binding : public testing::Test {
protected:
    Ear& Listen(const char* name, const char* variable)
    {
        SceneObject& object = m_world.Create(name, &m_card, false);
        Ear& ear = object.Add<Ear>();
        ear.m_variableName = variable;
        object.SetActive(true);
        return ear;
    }
    World m_world;
    SceneObject& m_card = m_world.Create("card");
    Variables& m_dd = m_card.Add<Variables>();
};

TEST_F(Binding, DeliversInTheOrderOfLinkingAndOnceALateOne)
{
    m_dd.SetVariable("cash", 1);
    Listen("a", "cash");
    Listen("b", "cash");
    Listen("other", "gems");
    m_dd.SetVariable("cash", 2, false);
    EXPECT_EQ(TakeHeard(), "");
    m_world.Step(0.01);
    EXPECT_EQ(TakeHeard(), "a=2 b=2 ") << "what is stored in that frame";
    m_dd.SetVariable("cash", 2);
    EXPECT_EQ(TakeHeard(), "a=2 b=2 ") << "an equal value too";
    Listen("c", "cash");
    m_dd.SetVariable("cash", 3);
    m_world.Step(0.01);
    EXPECT_EQ(TakeHeard(), "a=3 b=3 c=3 ") << "c waits no longer";
    m_dd.UpdateVariable("gems");
    m_dd.UpdateVariables();
    EXPECT_EQ(TakeHeard(), "a=3 b=3 c=3 ");
}

TEST_F(Binding, SurvivesWhatListenersDo)
{
    Ear& a = Listen("a", "x");
    Ear& b = Listen("b", "x");
    Listen("c", "x");
    Listen("d", "y");
    a.m_reaction = [&] {
        m_dd.SetVariable("y", "inner");
        if (m_dd.GetInt("x") == 1) m_world.DestroyNow(b.Owner());
        if (m_dd.GetInt("x") == 1) Listen("late", "x");
    };
    m_dd.SetVariable("x", 1);
    EXPECT_EQ(TakeHeard(), "a=1 d=inner c=1 ");
    m_dd.SetVariable("x", 2);
    EXPECT_EQ(TakeHeard(), "a=2 d=inner c=2 late=2 ");
}

TEST_F(Binding, PassesNobodyOverWhoWaits)
{
    for (const char* variable : {"x", "y"}) m_dd.SetVariable(variable, 1);
    Ear& a = Listen("a", "x");
    Listen("b", "y");
    a.m_reaction = [&] {
        if (m_dd.GetInt("x") == 1) m_dd.SetVariable("x", 2);
    };
    m_world.Step(0.01);
    EXPECT_EQ(TakeHeard(), "a=1 a=2 b=1 ");
}

TEST_F(Binding, GivesValuesAsWhatIsAsked)
{
    m_dd.SetVariable("null", {});
    m_dd.SetVariable("half", 3.5);
    EXPECT_EQ(m_dd.GetInt("missing", 7), 7);
    EXPECT_EQ(m_dd.GetInt("null", 7), 0);
    EXPECT_EQ(m_dd.GetInt("half"), 4);
    EXPECT_EQ(m_dd.GetString("missing"), "");
    EXPECT_TRUE(m_dd.GetBool("half"));
    m_dd.SetVariable("text", "abc");
    EXPECT_THROW(m_dd.GetInt("text"), engine::ValueError);
}

TEST_F(Binding, FindsADictionaryByItsKeyOnly)
{
    m_world.GetLog().RemoveSinks();
    m_world.Create("registry").Add<GlobalSceneObjectDictionary>();
    SceneObject& bar = m_world.Create("bar");
    Variables& global = bar.Add<Variables>();
    GlobalSceneObjectDictionary::Instance()->Register("bar", bar);
    for (const char* key : {"bar", "nobody"}) {
        SceneObject& object = m_world.Create(key, &m_card, false);
        Ear& ear = object.Add<Ear>();
        ear.m_dataDictionaryKey = key;
        object.SetActive(true);
    }
    global.SetVariable("", 1);
    m_dd.SetVariable("", 2);
    EXPECT_EQ(TakeHeard(), "bar=1 ");
}

}
