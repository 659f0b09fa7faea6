// What a stack of six screens with a thousand listeners costs a frame: while nothing happens, and when every listener gets a value.
#include "../tests/battle/CountedAllocations.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/Label.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"
#include <benchmark/benchmark.h>

using namespace engine;

// Builds a world of six pushed screens with a thousand labels that listen to ten variable names,
// and times its frames. The constructor of Stack sets everything up and lets it settle, so the
// timed loops hold nothing but a step, with or without SetAll before it. The last benchmark does
// without screens: it times SetVariable on a single card and counts what that allocates. The
// listener declared here writes the value's text to the label on its own object.
class ShowNumber : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override { Get<Label>()->SetText(value.ToText()); }
    static const bool g_described;
};
// Initialised when the program starts, so the type is described before a benchmark adds it to an
// object.
const bool ShowNumber::g_described = Describe<ShowNumber>("ShowNumber");

struct Stack {
    static constexpr int SCREENS = 6, LISTENERS = 1000;
    World m_world{{.content = "content", .builtContent = "bench/content"}};
    std::vector<Ref<ZT::Variables>> m_values;

    Stack()
    {
        m_world.Instantiate("Bench/Screens");
        m_world.Step(0.01);
        ZT::FEScreenManager& manager = *ZT::FEScreenManager::Instance();
        for (int i = 0; i < SCREENS; ++i) manager.PushScreen(std::to_string(i));
        m_world.Step(0.01);
        for (int i = 0; i < SCREENS; ++i) {
            m_values.push_back(manager.FindScreen(std::to_string(i))->Get<ZT::Variables>());
            // Starting at i and going on in sixes gives each number to exactly one layer: layer 0
            // takes 0, 6, 12 up to 996, which is 167 listeners, and layer 5 takes 5 to 995, which
            // is 166.
            for (int j = i; j < LISTENERS; j += SCREENS) AddListener(manager.FindLayer("Layer" + std::to_string(i))->Owner(), j);
        }
        // The first values go out here, so the step after them pays for that and not the first
        // timed frame.
        SetAll(1);
        m_world.Step(0.01);
    }
    void AddListener(SceneObject& layer, int number)
    {
        SceneObject& object = m_world.Create("Number", &layer, false);
        object.Add<Label>();
        object.Add<ShowNumber>().m_variableName = "value" + std::to_string(number % 10);
        // Switched on last, when the label and the variable's name are in place.
        object.SetActive(true);
    }
    // Each variable gets its own number, and raising the argument by one changes all ten: from 1
    // to 2, value3 goes from 4 to 5.
    void SetAll(int number)
    {
        for (const auto& values : m_values)
            for (int i = 0; i < 10; ++i) values->SetVariable("value" + std::to_string(i), number + i);
    }
};

static void QuietFrame(benchmark::State& state)
{
    Stack stack;
    for (auto _ : state) stack.m_world.Step(0.01);
}
BENCHMARK(QuietFrame)->Unit(benchmark::kMicrosecond);

static void EveryValueChanges(benchmark::State& state)
{
    Stack stack;
    int number = 0;
    for (auto _ : state) {
        stack.SetAll(++number);
        stack.m_world.Step(0.01);
    }
}
BENCHMARK(EveryValueChanges)->Unit(benchmark::kMicrosecond);

// One variable with 50 labels. A number and a short text need no memory; the counter says whether that still holds.
static void SetOneVariable(benchmark::State& state, Value (*valueFor)(int number))
{
    World world;
    SceneObject& card = world.Create("Card", *Type::Find("RectTransform"));
    ZT::Variables& values = card.Add<ZT::Variables>();
    for (int i = 0; i < 50; ++i) {
        SceneObject& object = world.Create("Label", &card, false);
        object.Add<Label>();
        // The type is found by its name, so the cast holds only as long as that type derives from
        // the listener class.
        static_cast<ZT::UIDataDictionaryListener&>(object.Add(*Type::Find("ZT.DD_SetLabel"))).m_variableName = "cash";
        object.SetActive(true);
    }
    values.SetVariable("cash", valueFor(0));
    int number = 0;
    // Zeroed after the first value was set, so what building the labels and that first call
    // allocated isn't counted.
    g_allocations = 0;
    for (auto _ : state) values.SetVariable("cash", valueFor(++number));
    state.counters["allocations"] = benchmark::Counter(double(g_allocations), benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(SetOneVariable, number, [](int number) { return Value(number); })->Unit(benchmark::kMicrosecond);
// The two texts take turns, and the one for 0 is set beforehand, so each timed call brings a text
// that differs from the last. Both have 14 characters.
BENCHMARK_CAPTURE(SetOneVariable, text, [](int number) {
    return Value(number % 2 ? "fourteen chars" : "14 other chars");
})->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
