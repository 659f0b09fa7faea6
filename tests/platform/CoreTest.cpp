/*
 * Runs the platform core and a few small services inside a World and checks what callers can count
 * on: how singletons come and go, when an error is logged, when queued actions run, and that
 * screenshots, dialogs and web requests answer even on failure. Every test gets its own Core
 * fixture and with it a new World, which the test moves on by calling Step; destruction, queued
 * actions and screenshots take effect in such a step. Service and Scores are registered by name
 * before the tests start.
 */
#include "engine/core/Describe.h"
#include "engine/net/HttpClient.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "platform/clients/INativeDialogs.h"
#include "platform/core/OrvaneCore.h"
#include "platform/spare/CrossPromo.h"
#include "platform/spare/OrvaneCloudServices.h"
#include "platform/spare/OrvaneEmail.h"
#include "platform/spare/OrvaneOBBDownloader.h"
#include "platform/spare/OrvaneSystem.h"
#include <gtest/gtest.h>

using engine::eLog, engine::World;

namespace {

// Finds itself, and another one, while it wakes.
class Service : public OrvaneSingleton<Service> {
public:
    // Becomes true only if Get already returns this instance while it is still waking, and if
    // OrvaneCore can be had from there as well.
    bool m_hasFoundItself = false;
    void Awake() override { m_hasFoundItself = Service::Get() == this && OrvaneCore::Get(); }
    // Initialised for its effect: Describe ties the type to the text that Name() shows and
    // FindType looks up.
    static const bool g_described;
};
const bool Service::g_described = engine::Describe<Service>("CoreTest.Service");

class Scores : public OrvaneCloudServices<Scores> {
    std::string GetProductionServerBaseAddress() const override { return "http://127.0.0.1:9"; } // nobody is there
    static const bool g_described;
};
const bool Scores::g_described = engine::Describe<Scores>("CoreTest.Scores");

class Core : public testing::Test {
protected:
    // The screenshot test depends on this size: twice 54 by 96 is 108 by 192, and one halving
    // leads back to it.
    World m_world{{.content = "tests/platform/content", .width = 54, .height = 96}};
};

}

TEST_F(Core, SingletonsAreFoundOrMadeAndStayThroughLoads)
{
    EXPECT_FALSE(Service::Exists());
    Service* made = Service::Get();
    ASSERT_TRUE(made);
    EXPECT_TRUE(made->m_hasFoundItself);
    EXPECT_EQ(made->Name(), "CoreTest.Service");
    int started = 0;
    OrvaneOBBDownloader::StartGameEvent->Add([&] { ++started; });
    m_world.LoadScene("First"); // which leads on to the next
    m_world.Step(0.1);
    EXPECT_EQ(started, 1);
    EXPECT_TRUE(m_world.IsSceneLoaded("Next"));
    EXPECT_FALSE(m_world.IsSceneLoaded("First"));
    EXPECT_EQ(Service::Get(), made);

    // Get stops giving the instance at once, but the object lasts until the frame ends, so a Step
    // is needed before the next one is made.
    Service::Destroy();
    EXPECT_FALSE(Service::Get()) << "although it ends only with the frame";
    m_world.Step(0.1);
    EXPECT_FALSE(Service::Get());
    EXPECT_TRUE(Service::Create());
    Service::Destroy();
    m_world.Step(0.1);

    // A component added by hand becomes the instance too, and its object then bears the described
    // name instead of "by hand".
    Service& placed = m_world.Create("by hand").Add<Service>();
    EXPECT_EQ(Service::Get(), &placed);
    EXPECT_EQ(placed.Name(), "CoreTest.Service");
}

TEST_F(Core, ErrorsAreWrittenUnlessAllTheirChannelsAreOff)
{
    const auto isWritten = [&](const OrvaneCore::Channels& channels) {
        const int before = m_world.GetLog().Count(eLog::Error);
        OrvaneCore::LogError("test", channels);
        return m_world.GetLog().Count(eLog::Error) > before;
    };
    OrvaneCore::SetLogChannelStatus("A", false); // nobody keeps that yet
    EXPECT_TRUE(isWritten({"A"}));
    // Makes the instance that keeps channel states, so the same call as above now has an effect.
    OrvaneCore::Get();
    OrvaneCore::SetLogChannelStatus("A", false);
    OrvaneCore::SetLogChannelStatus("B", false);
    EXPECT_FALSE(isWritten({"A"}));
    EXPECT_FALSE(isWritten({"A", "B"}));
    // One channel that isn't off is enough, and a name not mentioned before counts as on.
    EXPECT_TRUE(isWritten({"A", "new"}));
    EXPECT_TRUE(isWritten({}));
    // An empty list stands for the default channel, so {} is written until that one is off.
    OrvaneCore::SetLogChannelStatus(OrvaneCore::k_sDefaultChannel, false);
    EXPECT_FALSE(isWritten({}));
}

TEST_F(Core, ActionsReachTheMainThreadInOrderAndFailAlone)
{
    std::string done;
    const auto main = std::this_thread::get_id();
    std::atomic<bool> isSent = false;
    OrvaneCore::Get();
    m_world.StartThread([&](std::stop_token) {
        OrvaneCore::ExecuteOnMainThread([&] { done += std::this_thread::get_id() == main ? '1' : 'x'; });
        OrvaneCore::ExecuteOnMainThread([] { throw std::runtime_error("fails"); });
        // The inner action is queued while the queue is being run and so waits for the next Step:
        // "12" after the first, "123" after the second.
        OrvaneCore::ExecuteOnMainThread([&] {
            done += '2';
            OrvaneCore::ExecuteOnMainThread([&] { done += '3'; });
        });
        OrvaneCore::LogError("from a thread");
        isSent = true;
        isSent.notify_one();
    });
    // Blocks only while the value is still false, so it also returns if the thread was quicker.
    isSent.wait(false);
    EXPECT_EQ(done, "");
    m_world.Step(0.1);
    EXPECT_EQ(done, "12");
    m_world.Step(0.1);
    EXPECT_EQ(done, "123");
    // One error comes from the action that throws, the other from LogError on the second thread.
    EXPECT_EQ(m_world.GetLog().Count(eLog::Error), 2);
}

TEST_F(Core, KnowsTheDevice)
{
    // The first number counts, with major and minor only: "8.1.0" gives 8.1, a lone 9 gives 9.0,
    // and text without a number gives 0.
    for (const auto& [text, version] :
         {std::pair("Linux 6.1 / Debian GNU/Linux 12 (bookworm)", 6.1f), std::pair("OS 8.1.0 / API-27 (x1)", 8.1f),
          std::pair("OS 9 / API-28 (4.5)", 9.f), std::pair("unknown", 0.f), std::pair("", 0.f)})
        EXPECT_EQ(OrvaneCore::ParseOSVersion(text), version) << text;
    // The weaker of the two decides: 8 cores with 3071 stay at 1, because 2 needs 3072, and 1 core
    // with 4096 stays at 0.
    for (const auto& [cores, memory, index] :
         {std::tuple(4, 3072, 2), std::tuple(8, 3071, 1), std::tuple(2, 2048, 1), std::tuple(1, 4096, 0), std::tuple(8, 2047, 0)})
        EXPECT_EQ(OrvaneCore::PowerIndexOf(cores, memory), index);
    EXPECT_EQ(OrvaneCore::DeviceIdentifier().size(), 32);
    EXPECT_EQ(OrvaneCore::AdvertisingIdentifierWithFallback(), OrvaneCore::DeviceIdentifier());
    EXPECT_GT(OrvaneCore::GetTotalStorageBytes(), OrvaneCore::GetFreeStorageBytes());
}

TEST_F(Core, TakesScreenshots)
{
    const std::string folder = OrvaneCore::GetGameStorageDirectory();
    EXPECT_EQ(OrvaneCore::CreateNumberedFilenameInPhotoStorage("shot.png"), "shot0001.png");
    // Empty files will do, because the next number comes from the names: after 1 and 7 it is 8,
    // and the gap between them isn't filled.
    engine::WriteFile(folder + "shot0001.png", "");
    engine::WriteFile(folder + "shot0007.png", "");
    int done = 0;
    OrvaneCore::SaveScreenshotToPhotoAlbum("shot.png", 0, [&] { ++done; });
    m_world.Step(0.1);
    EXPECT_EQ(done, 1);
    const auto size = [&](const std::string& file) {
        const std::vector<uint8_t> bytes = OrvaneSystem::FileReadAllBytes(folder + file);
        const engine::Pixels pixels = engine::Pixels::Decode(bytes);
        return std::pair(pixels.m_width, pixels.m_height);
    };
    EXPECT_EQ(size("shot0008.png"), std::pair(108, 192)) << "twice the screen";
    // The picture is over the limit of 1, but one call halves each side just once, however far
    // that still is from the limit.
    OrvaneCore::RestrictImageFileSize(folder + "shot0008.png", 1);
    EXPECT_EQ(size("shot0008.png"), std::pair(54, 96)) << "halved once";
    EXPECT_EQ(OrvaneCore::RestrictImageFileSize(folder + "none.png", 1), 0);

    OrvaneCore::TakeScreenshot("../outside.png", 0, [&] { ++done; });
    m_world.Step(1);
    EXPECT_EQ(done, 2);
    OrvaneCore::TakeScreenshot("no/such/folder.png", 0, [&] { ++done; });
    for (int second = 0; second < 25; ++second) m_world.Step(1);
    EXPECT_EQ(done, 3) << "the answer comes although nothing could be written";
    EXPECT_FALSE(engine::FileExists(folder + "../outside.png"));
}

namespace {
struct Alerts : INativeDialogs {
    std::vector<std::optional<std::string>> m_buttons;
    std::string m_address;
    void ShowAlert(const std::string&, const std::string&, const std::optional<std::string>& first,
                   const std::optional<std::string>& second) override
    {
        m_buttons = {first, second};
    }
    void ShowWebView(const std::string& url) override { m_address = url; }
    void SaveImageToGallery(const std::string&, const std::string&) override {}
    void OpenReviewPage() override {}
    void Share(const std::string&, const std::string&) override {}
};
}

TEST_F(Core, OneDialogIsAnsweredAtATime)
{
    const auto alerts = std::make_shared<Alerts>();
    INativeDialogs::Use(alerts);
    std::string answers;
    const auto note = [&](bool answer) { answers += answer ? 'y' : 'n'; };
    const auto ask = [&](std::optional<std::string> yes, std::optional<std::string> no) {
        OrvaneCore::ShowSystemDialog("", "", yes, no, note);
    };
    ask("Yes", "No");
    ask("Other", "No"); // dropped
    // The text for no goes to the first button and the text for yes to the second. The labels are
    // still those of the first question.
    EXPECT_EQ(alerts->m_buttons, (std::vector<std::optional<std::string>>{"No", "Yes"}));
    alerts->AlertButtonClicked("Yes");
    alerts->AlertButtonClicked("Yes"); // nobody asked
    EXPECT_EQ(answers, "y");
    ask("Yes", "No");
    alerts->AlertButtonClicked("No");
    // A cancel means no if there was a text for yes, but yes if the dialog had no button texts at
    // all; hence the last two letters, n and y.
    ask("Yes", {});
    alerts->AlertCancelled();
    ask({}, {});
    alerts->AlertCancelled();
    EXPECT_EQ(answers, "ynny");
}

TEST_F(Core, ACloudServiceThatIsAwayAnswersToo)
{
    Scores& scores = *Scores::Create();
    std::string answers;
    scores.GetRequest(engine::Value::NewObject({{"name", "a&b"}}), "best",
                      [&](const engine::Value& best) { answers += best.IsNull() ? "none " : "some "; });
    scores.Post(engine::Value::NewObject({{"score", 5}}), "best",
                [&](const RestService::ServerResponse& response) { answers += response.Success ? "sent" : "lost"; });
    // "sent" and "lost" both end with t, so the loop stops once Post has answered either way, or
    // after 50 rounds.
    for (int i = 0; i < 50 && !answers.ends_with("t"); ++i) {
        m_world.Step(0.1);
        engine::HttpClient::Current().Wait(0.1);
    }
    EXPECT_EQ(answers, "none lost");
    EXPECT_EQ(RestService::FormatQueryParametersString(engine::Value::NewObject({{"name", "a&b"}, {"n", 2}})), "?name=a%26b&n=2");
}

TEST_F(Core, SmallServices)
{
    using OrvanePlatform::Plugins::OrvanePromo::CrossPromoExtension::StringExtensions;
    for (const auto& [link, isImage] : {std::pair("http://a/b.PNG", true), std::pair("b.jpg", true), std::pair("a.png.html", false),
                                        std::pair("http://a/b", false), std::pair("", false)})
        EXPECT_EQ(StringExtensions::IsImageURL(link), isImage) << link;
    EXPECT_EQ(OrvaneEmail::Send("a@b", "subject", "text", true), OrvaneEmail::EmailStatus::kEmailClientUnavailble);
    EXPECT_TRUE(OrvaneCore::LanguageStringCompare("pt-BR", "pt_BR"));
    EXPECT_FALSE(OrvaneCore::LanguageStringCompare("pt", "pt-BR"));
    EXPECT_EQ(OrvaneCore::LanguageScriptToCountry("zh", "Hant"), "TW");
    // What follows the comma is left out of the search; an unknown name throws instead of giving
    // null.
    EXPECT_EQ(OrvaneSystem::FindType("CoreTest.Service, Version=1.0"), &engine::Type::Of<Service>());
    EXPECT_THROW(OrvaneSystem::FindType("Nothing"), std::runtime_error);
}
