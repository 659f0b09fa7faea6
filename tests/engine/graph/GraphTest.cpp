#include "engine/graph/Graph.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>

namespace engine {

static const WorldLocal<std::string> g_notes;
static void Note(std::string_view text) { g_notes->append(g_notes->empty() ? "" : " ").append(text); }

// Notes its calls and does what content says: "finish", "send:X", "state:X", "off", "on", "throw", "others"; "1:" in front: only the first
// time that its state is entered.
class Act : public GraphAction {
    std::string m_as;
    std::vector<std::string> m_enter, m_update, m_fixed, m_exit;
    bool m_usesFixedSteps = false;
    int m_visits = 0;

    void OnEnter() override
    {
        Note(m_as);
        ++m_visits;
        if (m_usesFixedSteps) UseFixedSteps();
        Do(m_enter);
    }
    void OnUpdate() override
    {
        Note(m_as + "~");
        Do(m_update);
    }
    void OnFixedStep() override
    {
        Note(m_as + "#");
        Do(m_fixed);
    }
    void OnExit() override
    {
        Note(m_as + "-");
        Do(m_exit);
    }
    void Do(const std::vector<std::string>& words)
    {
        const bool isFirstVisit = m_visits == 1;
        for (std::string word : words) {
            if (word.starts_with("1:")) {
                if (!isFirstVisit) continue;
                word.erase(0, 2);
            }
            const std::string argument = word.substr(word.find(':') + 1);
            if (word == "finish") Finish();
            if (word.starts_with("send:")) SendEvent(argument);
            if (word.starts_with("state:")) GetGraph().SetState(argument);
            if (word == "off" || word == "on") Owner()->SetActive(word == "on");
            if (word == "throw") throw std::runtime_error("on purpose");
            if (word == "others") Note(IsAnotherActive() ? "busy" : "alone");
        }
    }
    static const bool g_described;
};
const bool Act::g_described = Describe<Act>("Act")
                                  .Set<&Act::m_as>("as")
                                  .Set<&Act::m_enter>("enter")
                                  .Set<&Act::m_update>("update")
                                  .Set<&Act::m_fixed>("fixed")
                                  .Set<&Act::m_exit>("exit")
                                  .Set<&Act::m_usesFixedSteps>("uses_fixed_steps");

// A world whose content is one graph, and an inactive object that runs it.
class Graphs : public testing::Test {
protected:
    Graphs() { std::filesystem::create_directories(m_folder + "/graphs"); }
    ~Graphs() override { std::filesystem::remove_all(m_folder); }
    void Write(std::string_view name, std::string_view graph) { std::ofstream(fmt::format("{}/graphs/{}.xml", m_folder, name)) << graph; }
    Graph& Add(SceneObject& object, std::string_view name)
    {
        Graph& graph = object.Add<Graph>();
        const Field& field = *Type::Of<Graph>().FindField("graph");
        EXPECT_TRUE(field.m_read(&graph, name, {}));
        return graph;
    }

    const std::string m_folder = fmt::format("{}/sevenlanes-graphs-{}", std::filesystem::temp_directory_path().string(), getpid());
    const WorldOptions m_options{.content = m_folder};
};

TEST_F(Graphs, ActInTheOrderThatTheirRulesGive)
{
    struct Case {
        const char* m_rule;
        const char* m_graph; // inside <graph start="A">
        const char* m_does;  // "on", "off", "frame", "!EVENT", "=State"
        const char* m_notes;
    };
    static const Case cases[] = {
        {"a state's actions are entered in order and updated from the next frame on",
         R"(<state name="A"><Act as="a" enter="finish"/><Act as="b"/><Act as="c" update="finish"/></state>)", "on frame frame frame",
         "a b c b~ c~ b~"},
        {"all finished: the state is left in the same pass",
         R"(<state name="A"><Act as="a" enter="finish"/><Act as="b" enter="finish"/><on event="FINISHED" to="B"/></state>
            <state name="B"><Act as="c"/></state>)",
         "on frame", "a b a- b- c"},
        {"finished over several frames",
         R"(<state name="A"><Act as="a" update="finish"/><Act as="b" enter="finish"/><on event="FINISHED" to="B"/></state>
            <state name="B"><Act as="c"/></state>)",
         "on frame frame", "a b a~ a- b- c"},
        {"an event, then finishing: one change, and what follows is dropped",
         R"(<state name="A"><Act as="a" enter="send:X finish"/><Act as="b"/><on event="X" to="B"/><on event="FINISHED" to="C"/></state>
            <state name="B"><Act as="c"/><on event="FINISHED" to="C"/></state> <state name="C"><Act as="d"/></state>)",
         "on frame frame", "a a- c c~"},
        {"finishing, then an event: the event wins",
         R"(<state name="A"><Act as="a" enter="finish send:X"/><on event="X" to="B"/><on event="FINISHED" to="C"/></state>
            <state name="B"><Act as="c"/></state> <state name="C"><Act as="d"/></state>)",
         "on frame frame", "a a- c c~"},
        {"the same in an update",
         R"(<state name="A"><Act as="a" update="finish send:X"/><on event="X" to="B"/><on event="FINISHED" to="C"/></state>
            <state name="B"><Act as="c"/></state> <state name="C"><Act as="d"/></state>)",
         "on frame frame", "a a~ a- c"},
        {"an event that leads back: finishing belongs to the visit that is over",
         R"(<state name="A"><Act as="a" enter="1:send:X 1:finish"/><on event="X" to="B"/><on event="FINISHED" to="C"/></state>
            <state name="B"><Act as="b" enter="send:Y"/><on event="Y" to="A"/></state> <state name="C"><Act as="c"/></state>)",
         "on frame frame", "a a- b b- a a~"},
        {"into itself", R"(<state name="A"><Act as="a"/><on event="X" to="A"/></state>)", "on frame !X frame", "a a- a a~"},
        {"the first event in the call that activates comes after the start state",
         R"(<state name="A"><Act as="a"/><on event="X" to="B"/></state> <state name="B"><Act as="b"/></state>)", "on !X frame",
         "a a- b b~"},
        {"a state forced in that call needs no start",
         R"(<state name="A"><Act as="a"/></state> <state name="B" forced="true"><Act as="b"/></state>)", "on =B frame =Nowhere", "b b~"},
        {"an action that deactivates its own object",
         R"(<state name="A"><Act as="a" enter="off finish"/><Act as="b"/><on event="FINISHED" to="B"/></state> <state name="B"><Act as="c"/></state>)",
         "on frame frame !FINISHED", "a a-"},
        {"activated again it starts again",
         R"(<state name="A"><Act as="a"/><on event="X" to="B"/></state> <state name="B"><Act as="b"/></state>)", "on !X off !X on frame",
         "a a- b b- a"},
        {"off and on within an action",
         R"(<state name="A"><Act as="a" enter="finish"/><on event="X" to="B"/></state> <state name="B"><Act as="b" enter="off on"/><Act as="c"/></state>)",
         "on frame !X frame", "a a- b b- a"},
        {"a state's own answer goes before the general one",
         R"(<on event="X" to="B"/> <state name="A"><Act as="a"/><on event="X" to="C"/></state>
            <state name="B"><Act as="b"/></state> <state name="C"><Act as="c"/></state>)",
         "on !X !X", "a a- c c- b"},
        {"an event sent while a state is left belongs to the next one",
         R"(<state name="A"><Act as="a" exit="send:X finish"/><Act as="a2"/><on event="X" to="B"/></state>
            <state name="B"><Act as="b"/><Act as="b2"/><on event="X" to="C"/></state> <state name="C"><Act as="c"/></state>)",
         "on !X frame", "a a2 a- a2- b b2 b- b2- c c~"},
        {"leaving may deactivate the object",
         R"(<state name="A"><Act as="a" exit="off"/><Act as="b"/><on event="X" to="B"/></state> <state name="B"><Act as="c"/></state>)",
         "on !X frame", "a b a- b-"},
        {"switched off and on while a state is left it starts again, without the events of before",
         R"(<state name="A"><Act as="a" exit="send:X off send:X on"/><on event="X" to="B"/></state>
            <state name="B"><Act as="b"/><on event="X" to="A"/></state>)",
         "on !X frame", "a a- a"},
        {"fixed steps come to who asks for them",
         R"(<state name="A"><Act as="a" uses_fixed_steps="true" update="nothing"/><Act as="b" update="finish"/><on event="X" to="B"/></state>
            <state name="B"><Act as="c"/></state>)",
         "on frame frame !X frame", "a b a# a~ b~ a- b- c c~"},
        {"actions see whether others are active",
         R"(<state name="A"><Act as="a" enter="others"/><Act as="b" enter="others finish"/><Act as="c" enter="others" update="others"/></state>)",
         "on frame frame", "a alone b busy c busy a~ c~ busy"},
        {"an action that fails counts as finished",
         R"(<state name="A"><Act as="a" enter="throw"/><on event="FINISHED" to="B"/></state> <state name="B"><Act as="b"/></state>)",
         "on frame", "a a- b"},
        {"a circle ends", R"(<state name="A"><on event="FINISHED" to="B"/></state> <state name="B"><on event="FINISHED" to="A"/></state>)",
         "on frame frame", ""},
    };
    for (const Case& each : cases) {
        Write("Case", fmt::format(R"(<graph start="A">{}</graph>)", each.m_graph));
        World world(m_options);
        world.GetClock().SetFixedStep(0.1);
        SceneObject& object = world.Create("object", nullptr, false);
        Graph& graph = Add(object, "Case");
        std::string_view does = each.m_does;
        for (std::string_view word; NextWord(does, word);) {
            if (word == "on" || word == "off")
                object.SetActive(word == "on");
            else if (word == "frame")
                world.Step(0.1);
            else if (word[0] == '!')
                graph.SendEvent(word.substr(1));
            else
                graph.SetState(word.substr(1));
        }
        EXPECT_EQ(*g_notes, each.m_notes) << each.m_rule;
    }
}

struct Way {
    std::string m_prefix;
    GraphEvent m_event;
    Ref<SceneObject> m_target;
    static const bool g_described;
};
const bool Way::g_described = Describe<Way>("Way").Set<&Way::m_prefix>("prefix").Set<&Way::m_event>("event").Set<&Way::m_target>("target");

class Choose : public GraphAction {
    int m_count = 7;
    std::vector<std::string> m_names;
    std::vector<Way> m_ways;
    Ref<SceneObject> m_object = Owner(), m_given;
    std::string m_result;

    void OnEnter() override
    {
        Note(fmt::format("{} {} {}/{}", m_count++, fmt::join(m_names, ","), m_object->Name(), m_given ? m_given->Name() : "none"));
        for (const Way& way : m_ways) Note(fmt::format("{}:{}", way.m_prefix, way.m_target ? way.m_target->Name() : "none"));
        m_result = "chosen";
        if (!m_ways.empty()) SendEvent(m_ways[0].m_event);
    }
    static const bool g_described;
};
const bool Choose::g_described = Describe<Choose>("Match3.Choose")
                                     .Set<&Choose::m_count>("count")
                                     .Set<&Choose::m_names>("names")
                                     .Set<&Choose::m_ways>("way")
                                     .Set<&Choose::m_object>("object")
                                     .Set<&Choose::m_given>("given")
                                     .Set<&Choose::m_result>("result");

TEST_F(Graphs, FillTheFieldsOfTheirActions)
{
    Write("Fields", R"(
        <graph name="Fields" start="Constant">
            <variable name="count" type="int" value="3"/> <variable name="screen" type="string" value="Home"/>
            <variable name="result" type="string"/> <variable name="object" type="scene_object"/> <variable name="screen" type="bool"/>
            <state name="Constant">
                <Match3.Choose names="A B" given="Face/Icon"/>
                <on event="NEXT" to="Variable"/>
            </state>
            <state name="Variable">
                <Match3.Choose count="$count" names="A $result C" object="$object" result="$result">
                    <way prefix="front_" event="AGAIN" target="Face"/> <way prefix="$result"/>
                </Match3.Choose>
                <on event="AGAIN" to="Constant"/>
            </state>
        </graph>)");
    World world(m_options);
    SceneObject& object = world.Create("car", nullptr, false);
    world.Create("Icon", &world.Create("Face", &object));
    Graph& graph = Add(object, "Fields");
    graph.FindVariable("result")->Set("set asleep");
    graph.FindVariable("object")->Set(&object.Child(0));
    EXPECT_EQ(graph.FindVariable("screen")->Kind(), eVariable::Bool) << "the first kind of that name";
    EXPECT_EQ(graph.FindVariable("screen", eVariable::String)->Get(), "Home");
    EXPECT_FALSE(graph.FindVariable("nothing"));
    EXPECT_EQ(graph.ActiveStateName(), "") << "asleep";
    object.SetActive(true);
    EXPECT_EQ(graph.ActiveStateName(), "Constant");
    EXPECT_EQ(graph.ActiveTransitions()[0].m_event, "NEXT");
    EXPECT_EQ(*g_notes, "") << "not entered yet";
    graph.SendEvent("NEXT");
    EXPECT_EQ(*g_notes, "7 A,B car/Icon 3 A,set asleep,C Face/none front_:Face set asleep:none 8 A,B car/Icon")
        << "fields outlive the state";
    EXPECT_EQ(graph.FindVariable("count")->Get(), 4) << "a field that stands for a variable is the variable";
    EXPECT_EQ(graph.FindVariable("result")->Get(), "chosen");
    EXPECT_THROW(graph.FindVariable("count")->Set("many"), ValueError);
    graph.FindVariable("count")->Set({});
    EXPECT_EQ(graph.FindVariable("count")->Get(), 0);
}

TEST_F(Graphs, NameFileAndLineOfAFault)
{
    struct Case {
        const char *m_inside, *m_fault;
    };
    static const Case cases[] = {
        {R"(<state name="A"/>)", ""},
        {R"(<state name="B"/>)", "1: no state A"},
        {R"(<state name="A"/>
            <state name="B"/>)",
         "2: nothing leads to B"},
        {R"(<state name="A"/> <state name="A"/>)", "1: a second state A"},
        {R"(<state name="A"><on event="X" to="B"/></state>)", "1: no state B"},
        {R"(<state name="A"><on event="X" to="A"/><on event="X" to="A"/></state>)", "1: a second answer to X"},
        {R"(<state name="A" start="true"/>)", "1: state has no start"},
        {R"(<state name="A">
               <Fly/></state>)",
         "2: unknown action Fly"},
        {R"(<state name="A"><Choose/></state>)", "1: unknown action Choose (there is Match3.Choose)"},
        {R"(<state name="A"><Wait minutes="1"/></state>)", "1: Wait has no field minutes, only seconds, event"},
        {R"(<state name="A"><Wait seconds="long"/></state>)", "1: seconds cannot be \"long\""},
        {R"(<state name="A"><Wait seconds="$time"/></state>)", "1: no variable time"},
        {R"(<state name="A"><Wait event="X"/></state>)", "1: nothing answers X"},
        {R"(<ignore event="X"/><state name="A"><Wait event="X"/></state>)", ""},
        {R"(<state name="A"><Match3.Choose><way event="X"/></Match3.Choose></state>)", "1: nothing answers X"},
        {R"(<variable name="a" type="number"/><state name="A"/>)", "1: no type number"},
        {R"(<variable name="a" type="int" value="1.5"/><state name="A"/>)", "1: value cannot be \"1.5\""},
    };
    for (const Case& each : cases) {
        Write("Faulty", fmt::format(R"(<graph start="A">{}</graph>)", each.m_inside));
        World world(m_options);
        const std::string expected = *each.m_fault ? fmt::format("{}/graphs/Faulty.xml:{}\n", m_folder, each.m_fault) : "";
        EXPECT_EQ(GraphAsset::Check("Faulty"), expected);
    }
    World world(m_options);
    Write("Events", R"(<graph start="A"><on event="X" to="A"/><ignore event="Y"/><state name="A"><on event="Z" to="A"/></state></graph>)");
    EXPECT_EQ(GraphAsset::Check("Events", std::array<std::string_view, 4>{"X", "Y", "Z", "W"}), "graph Events: nothing answers W\n");
    EXPECT_EQ(GraphAsset::Check("Nowhere"), "no graph Nowhere\n");
}

TEST_F(Graphs, GoOnWithoutAnActionThatCannotBeMade)
{
    std::filesystem::create_directories(m_folder + "/templates");
    std::ofstream(m_folder + "/templates/Broken.xml") << R"(<object name="Broken"> <Nonsense/> </object>)";
    Write("Lame", R"(<graph start="A"> <state name="A"> <Match3.Choose given="templates/Broken"/> <Act as="a" enter="finish"/>
                     <on event="FINISHED" to="B"/> </state> <state name="B"/> </graph>)");
    World world(m_options);
    Graph& graph = Add(world.Create("car"), "Lame");
    graph.SetState("A");
    EXPECT_EQ(*g_notes, "a a-");
    EXPECT_EQ(graph.ActiveStateName(), "B");
    EXPECT_EQ(world.Errors(), 1);
}

// Sends its graph an event as soon as it is enabled: before the graph has woken.
class Hasty : public Component {
    void OnEnable() override { Get<Graph>()->SendEvent("ON_HASTE"); }
    void OnHurry(int by) { Note(fmt::format("hurry {}", by)); }
    static const bool g_described;
};
const bool Hasty::g_described = Describe<Hasty>("Hasty").On<&Hasty::OnHurry>("OnHurry");

TEST_F(Graphs, HaveActionsForEveryDay)
{
    Write("Stock", R"(
        <graph start="Start">
            <variable name="stars" type="int"/> <variable name="state" type="string"/>
            <state name="Start"> <on event="ON_HASTE" to="Count"/> </state>
            <state name="Count">
                <SetVariable variable="$stars" value="4"/> <Call operation="OnHurry" with="$stars" object="Lamp"/>
                <Compare value="$stars" with="3" less="LESS" more="MORE"/>
                <on event="MORE" to="Wait"/> <on event="LESS" to="Start"/>
            </state>
            <state name="Wait"> <SetActive object="Lamp"/> <Wait seconds="1" event="TIME"/> <Act as="w"/> <on event="TIME" to="Watch"/> </state>
            <state name="Watch">
                <SetActive object="Lamp" active="false"/> <Compare value="$state" with="PASSED" equal="SEEN" every_frame="true"/>
                <on event="SEEN" to="End"/>
            </state>
            <state name="End"> <SendEvent event="ON_HASTE"/> <on event="ON_HASTE" to="Last"/> </state>
            <state name="Last"/>
        </graph>)");
    World world(m_options);
    SceneObject& object = world.Create("object", nullptr, false);
    SceneObject& lamp = world.Create("Lamp", &object, false);
    Graph& graph = Add(object, "Stock");
    object.Add<Hasty>();
    object.SetActive(true);
    EXPECT_EQ(*g_notes, "hurry 4 w");
    EXPECT_EQ(graph.ActiveStateName(), "Wait");
    EXPECT_TRUE(lamp.IsActive());
    for (int i = 0; i < 9; ++i) world.Step(0.1);
    EXPECT_EQ(graph.ActiveStateName(), "Wait");
    for (int i = 0; i < 3; ++i) world.Step(0.1);
    EXPECT_EQ(graph.ActiveStateName(), "Watch");
    EXPECT_FALSE(lamp.IsActive());
    graph.FindVariable("state")->Set("PASSED");
    EXPECT_EQ(graph.ActiveStateName(), "Watch");
    world.Step(0.1);
    EXPECT_EQ(graph.ActiveStateName(), "Last");
    EXPECT_EQ(world.Errors(), 0);
    graph.Restart();
    EXPECT_EQ(graph.ActiveStateName(), "Start");
    EXPECT_EQ(graph.ActiveTransitions()[0].m_event, "ON_HASTE");
}

}
