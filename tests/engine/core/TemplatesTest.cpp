#include "engine/content/TemplateLoader.h"
#include "engine/core/Describe.h"
#include "Probe.h"
#include <gtest/gtest.h>

namespace engine {

// Components as game code would write them.

class Clickable {
public:
    virtual ~Clickable() = default;
    virtual int Click() = 0;
};

class Text : public Component {
    std::string m_text;
    static const bool g_described;

public:
    const std::string& Shown() const { return m_text; }
};
const bool Text::g_described = Describe<Text>("Text").Set<&Text::m_text>("text");

class Press : public Component, public Clickable {
public:
    int Click() override { return ++m_clicks; }
    std::string m_event;
    Ref<Text> m_text;
    int m_clicks = 0;
    static const bool g_described;
};
const bool Press::g_described = Describe<Press>("Press").Set<&Press::m_event>("event").Set<&Press::m_text>("text");

class Screen : public Component {
public:
    std::string m_title;
    int m_focus = 0;
    void OnFocus() { ++m_focus; }
    static const bool g_described;
};

struct Stack {
    std::string m_id;
    Ref<Press> m_button;
    static const bool g_described;
};
const bool Stack::g_described = Describe<Stack>("Stack").Set<&Stack::m_id>("id").Set<&Stack::m_button>("button");

class HomeScreen : public Screen {
public:
    float m_speed = 0;
    std::vector<int> m_levels;
    Ref<Press> m_campaign;
    std::vector<Ref<Press>> m_all;
    std::vector<Stack> m_stacks;
    int m_layer = 0, m_steps = 0;
    Press* m_pressed = nullptr;

private:
    void Awake() override
    {
        Note("home.awake");
        EXPECT_TRUE(m_campaign && m_campaign->m_text && Owner().Find("Layer/Campaign")->Get<Press>() == m_campaign);
    }
    void OnEnable() override { Note("home.enable"); }
    void Update() override { Note("home.update"); }
    void Update(float) {} // an overload must not hide the override
    void OnLayer(int layer) { m_layer = layer; }
    void OnPressed(Press* button) { m_pressed = button; }
    Task OnOpen()
    {
        ++m_steps;
        co_await NextFrame();
        ++m_steps;
    }
    static const bool g_described;
};
const bool HomeScreen::g_described = Describe<HomeScreen>("HomeScreen")
                                         .Set<&HomeScreen::m_speed>("speed")
                                         .Set<&HomeScreen::m_levels>("levels")
                                         .Set<&HomeScreen::m_campaign>("campaign")
                                         .Set<&HomeScreen::m_all>("all")
                                         .Set<&HomeScreen::m_stacks>("stacks")
                                         .On<&HomeScreen::OnLayer>("OnLayer")
                                         .On<&HomeScreen::OnPressed>("OnPressed")
                                         .On<&HomeScreen::OnOpen>("OnOpen");
const bool Screen::g_described = Describe<Screen>("Screen").Set<&Screen::m_title>("title").On<&Screen::OnFocus>("OnFocus");

NAMED_ENUM(eDream, Sweet, Bad)
class Sleeper : public Probe {
public:
    Ref<Early> m_friend;
    eDream m_dream = eDream::Sweet;
    bool m_isDeep = false;
    static const bool g_described;
};
const bool Sleeper::g_described = Describe<Sleeper>("Sleeper")
                                      .Set<&Sleeper::m_friend>("friend")
                                      .Set<&Sleeper::m_dream>("dream")
                                      .Set<&Sleeper::m_isDeep>("deep")
                                      .Requires<Text>();

static WorldOptions WithContent() { return {.content = "tests/engine/core/content"}; }

TEST(Types, KnowWhichCallsAndFieldsAClassHas)
{
    World world;
    const Type& home = *Type::Find("HomeScreen");
    EXPECT_EQ(home.m_calls, uint32_t(CALL_AWAKE | CALL_ENABLE | CALL_UPDATE)) << "private and overloaded ones seen";
    EXPECT_EQ(Type::Find("Press")->m_calls, 0u);
    EXPECT_TRUE(home.FindField("title")) << "a base's field, though described later";
    EXPECT_EQ(Type::Of<Clickable>().Name(), "engine.Clickable");
    EXPECT_THROW(Type::Of<Clickable>().Make<Clickable>(), std::logic_error);
}

TEST(Templates, AreCopiedWithTheirReferences)
{
    World world(WithContent());
    SceneObject& home = world.Instantiate("Screen");
    EXPECT_EQ(TakeNotes(), "home.awake home.enable");
    HomeScreen& screen = *home.Get<HomeScreen>();
    EXPECT_EQ(screen.m_title, "Home");
    EXPECT_EQ(screen.m_speed, 1.5f);
    EXPECT_EQ(screen.m_levels, (std::vector{1, 2, 3}));
    EXPECT_EQ(screen.m_campaign->m_event, "ON_CAMPAIGN");
    EXPECT_EQ(screen.m_campaign->m_text->Shown(), "TEXT_Campaign");
    EXPECT_EQ(home.Find("Layer/Shop")->Get<Press>()->m_text->Shown(), "TEXT_OK");
    ASSERT_EQ(screen.m_all.size(), 2u);
    EXPECT_EQ(screen.m_all[1]->m_event, "ON_SHOP");
    ASSERT_EQ(screen.m_stacks.size(), 2u);
    EXPECT_EQ(screen.m_stacks[1].m_id, "loading");
    EXPECT_EQ(screen.m_stacks[0].m_button, screen.m_all[1]) << "references inside records point into the copy too";
    EXPECT_EQ(home.Find("Layer/Shop")->GetTransform().Position(), Vector3(1, 7, 3));
    EXPECT_TRUE(home.Find("Layer/Shop/Badge"));

    SceneObject& second = world.Instantiate(home); // a live object as template
    EXPECT_NE(second.Get<HomeScreen>()->m_campaign, screen.m_campaign);
    EXPECT_EQ(second.Get<HomeScreen>()->m_campaign, second.Find("Layer/Campaign")->Get<Press>());
    EXPECT_EQ(home.GetBelow<Clickable>()->Click(), 1);
    EXPECT_EQ(screen.m_campaign->m_clicks, 1);

    const Ref<Clickable> clickable = static_cast<Clickable*>(screen.m_campaign.Get());
    const Ref<Press> button = screen.m_campaign;
    world.Destroy(home);
    EXPECT_TRUE(clickable && button);
    world.Step(0.1);
    EXPECT_FALSE(clickable || button);
    EXPECT_THROW(button->Click(), std::logic_error);
    EXPECT_THROW(world.Destroy(*button), std::logic_error);
}

TEST(Templates, MayBeAnotherWithMoreInIt)
{
    World world(WithContent());
    const SceneObject& shop = world.Instantiate("ShopButton");
    EXPECT_EQ(shop.Name(), "Shop");
    EXPECT_EQ(shop.GetTransform().Position(), Vector3(1, 0, 0));
    EXPECT_EQ(shop.Get<Press>()->m_event, "ON_SHOP");
    EXPECT_EQ(shop.Get<Press>()->m_text->Shown(), "TEXT_OK");
    EXPECT_EQ(shop.Get<Sleeper>()->m_friend, shop.GetBelow<Early>());

    const Ref<SceneObject> sale = world.Instantiate("Sale").Find("Sale");
    EXPECT_EQ(sale->Get<Press>()->m_event, "ON_SALE");
    EXPECT_EQ(sale->Find("Badge/Price")->Get<Text>()->Shown(), "ON_SALE");
    EXPECT_EQ(sale->Get<Press>()->m_text->Shown(), "TEXT_Sale") << "a parameter of the first template only";
    EXPECT_TRUE(sale->Find("Face/Text")->Get<Early>()) << "added to a part of it";
    EXPECT_EQ(sale->GetTransform().Position(), Vector3(0, 2, 0));
}

TEST(Templates, NameFileAndLineOfAFault)
{
    World world(WithContent());
    struct Case {
        const char *m_template, *m_expected;
    };
    for (const Case& each :
         {Case{"Wrong", "content/templates/Wrong.xml:3: Text has no field colour, only text"},
          Case{"WrongUse", "content/templates/WrongUse.xml:2: UI/Button has no parameter txet, only event, text"},
          Case{"WrongPart", "content/templates/WrongPart.xml:2: Button has no Face/Icon"},
          Case{"WrongPath", "WrongPath.xml:2: friend cannot be \"Bed\", only the path from the file's first element to Early"},
          Case{"WrongName", "WrongName.xml:2: dream cannot be \"sweet\", only Sweet, Bad"},
          Case{"WrongFlag", "WrongFlag.xml:2: deep cannot be \"yes\", only true, false"},
          Case{"Endless", "content/templates/Endless.xml:1: templates use each other without end"},
          Case{"../scenes/Street", "no template"}}) {
        try {
            world.Instantiate(each.m_template);
            ADD_FAILURE() << each.m_template;
        } catch (const std::exception& error) {
            EXPECT_NE(std::string(error.what()).find(each.m_expected), std::string::npos) << error.what();
        }
        EXPECT_TRUE(world.ActiveScene().Roots().empty()) << "nothing half-built is left";
    }
}

TEST(Templates, MayReferToEachOther)
{
    World world(WithContent());
    SceneObject& first = world.Instantiate("First");
    Sleeper& sleeper = *first.Get<Sleeper>();
    EXPECT_EQ(sleeper.m_friend, world.FindTemplate("x/..\\second")->Get<Early>()) << "however the path is written";
    EXPECT_EQ(sleeper.m_friend->Get<Sleeper>()->m_friend, world.FindTemplate("First")->Get<Early>());
    EXPECT_EQ(first.GetAll<Text>().size(), 1u) << "the required companion is the one that the file describes";
    EXPECT_EQ(first.Get<Text>()->Shown(), "$5");
}

TEST(Templates, AreReleasedByFolder)
{
    World world(WithContent());
    const Ref<SceneObject> button = world.FindTemplate("UI/Button"), screen = world.FindTemplate("Screen");
    SceneObject& copy = world.Instantiate("UI/Button");
    TemplateLoader::ReleaseFolder("ui");
    EXPECT_FALSE(button);
    EXPECT_TRUE(screen);
    world.Step(0.01);
    EXPECT_TRUE(copy.IsActive());
    EXPECT_TRUE(world.FindTemplate("UI/Button"));
}

TEST(Messages, ReachEveryHandlerWhateverItTakes)
{
    World world(WithContent());
    SceneObject& home = world.Instantiate("Screen");
    HomeScreen& screen = *home.Get<HomeScreen>();
    home.Send("OnFocus", 5);
    home.Broadcast("OnLayer", 7);
    home.Send("OnPressed", screen.m_campaign.Get());
    home.Send("OnOpen");
    home.Send("Nobody");
    EXPECT_TRUE(screen.Call("OnFocus", {}));
    EXPECT_FALSE(screen.Call("Nobody", {}));
    EXPECT_EQ(screen.m_focus, 2);
    EXPECT_EQ(screen.m_layer, 7);
    EXPECT_EQ(screen.m_pressed, screen.m_campaign);
    EXPECT_EQ(screen.m_steps, 1);
    world.Step(0.1);
    EXPECT_EQ(screen.m_steps, 2);
    home.SetActive(false);
    home.Send("OnFocus");
    EXPECT_EQ(screen.m_focus, 2) << "inactive objects are skipped";
}

TEST(Scenes, LoadBesideEachOtherAndWakeInOneOrder)
{
    World world(WithContent());
    world.Create("before");
    const auto change = world.StartLoadingScene("Street");
    EXPECT_FALSE(change->IsDone());
    world.Step(0.01);
    EXPECT_TRUE(change->IsDone());
    EXPECT_EQ(TakeNotes(), "House.awake House.enable Lamp.awake Lamp.enable House.start Lamp.start House.update Lamp.update");
    Sleeper& lamp = *world.Find<Sleeper>();
    EXPECT_EQ(lamp.m_friend->Name(), "House");
    EXPECT_TRUE(lamp.Get<Text>()) << "a required companion";
    EXPECT_TRUE(world.FindObject("before"));
    world.KeepThroughLoads(lamp.Owner());
    world.StartUnloadingScene("Street");
    world.Step(0.01);
    EXPECT_TRUE(world.FindObject("Lamp"));
    EXPECT_FALSE(world.FindObject("House"));
    EXPECT_FALSE(world.IsSceneLoaded("Street"));
    world.LoadScene("Street");
    EXPECT_FALSE(world.FindObject("before")) << "instead of the current one";
    EXPECT_EQ(world.Scenes().size(), 1u);
}

TEST(Scenes, MayChangeWhileTheyComeAndGo)
{
    auto world = std::make_unique<World>(WithContent());
    world->LoadScene("Street");
    const auto unload = [&](std::string_view call) {
        if (call != "destroy") return;
        world->UnloadScene("Street");
        world->Create("heir").Add<Early>().m_reaction = [&](std::string_view last) {
            if (last == "destroy") world->Create("heir").Add<Early>(); // even when the world ends
        };
    };
    world->Find<Sleeper>()->m_reaction = unload;
    world->StartUnloadingScene("Street");
    EXPECT_TRUE(world->IsChangingScenes());
    world->Step(0.01);
    EXPECT_FALSE(world->IsChangingScenes());
    EXPECT_FALSE(world->IsSceneLoaded("Street"));
    EXPECT_TRUE(world->FindObject("heir")) << "what an ending scene makes belongs to the next one";
    world->LoadScene("Street", eLoad::Additive);
    world->Find<Sleeper>()->m_reaction = [&](std::string_view) { world->LoadScene("Street"); };
    world->Find<Sleeper>()->SetEnabled(false);
    EXPECT_EQ(world->Scenes().size(), 1u);
    TakeNotes();
}

}
