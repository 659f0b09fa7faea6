#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/clients/ICloudSuite.h"
#include "platform/clients/IProductAnalytics.h"
#include "platform/core/OrvaneCore.h"
#include "platform/privacy/UserDetails.h"
#include "platform/spare/OrvaneGiftCodes.h"
#include <gtest/gtest.h>

using engine::Value, engine::World;
using Provider = OrvaneAnalytics;

namespace {

struct Calls {
    std::vector<std::string> m_calls;
    std::vector<std::string> Take() { return std::exchange(m_calls, {}); }
};

struct Product : IProductAnalytics, Calls {
    void Initialise(const std::string&, bool) override {}
    void SetUserId(const std::string& id) override { m_calls.push_back("user " + id); }
    void StartSession() override {}
    void EndSession() override {}
    void LogEvent(const std::string& name, const Value& properties) override { m_calls.push_back(name + engine::WriteJson(properties)); }
    void LogRevenue(double amount) override { m_calls.push_back("revenue " + Value(amount).ToText()); }
    void SetUserProperties(const Value& properties) override { m_calls.push_back(engine::WriteJson(properties)); }
};

struct Attribution : IAttribution, Calls {
    void Initialise(const std::string&, const std::string&, engine::Ref<OrvaneAnalyticsAttributionEventBridge>) override {}
    void Start() override {}
    void SetCustomerUserId(const std::string& id) override { m_calls.push_back("user " + id); }
    void SendEvent(const std::string& name, const Texts& parameters) override
    {
        std::string call = name;
        for (const auto& [key, text] : parameters) call += " " + key + "=" + text;
        m_calls.push_back(call);
    }
};

struct Suite : ICloudSuite, Calls {
    void CheckDependencies(engine::Action<DependencyStatus> onAnswer) override { onAnswer(DependencyStatus::Available); }
    void SetVerbose(bool) override {}
    void LogEvent(const std::string& name, const Value& parameters) override { m_calls.push_back(name + engine::WriteJson(parameters)); }
    void SetUserProperty(const std::string& name, const std::string& value) override { m_calls.push_back(name + "=" + value); }
    void SetUserId(const std::string&) override {}
    void SetCurrentScreen(const std::string& name) override { m_calls.push_back("screen " + name); }
    void FetchConfig(double, engine::Action<> onEnd) override
    {
        m_fetched = m_afar;
        onEnd();
    }
    void ActivateConfig() override { m_config = m_fetched; }
    Data Config() const override { return m_config; }
    void RegisterForToken() override {}
    Data m_afar, m_fetched, m_config;
};

// What values from afar may change, and payloads read.
class Gauge : public engine::Component, public OrvaneAnalytics::IAttributeSource {
public:
    int m_level = 3;
    bool m_isOn = false;
    std::string m_text = "t", m_secret = "s", m_told;
    std::optional<std::string> GetAttribute(const std::string& name) const override
    {
        return name == "story" ? std::optional<std::string>("once") : std::nullopt;
    }
    void SetAttribute(const std::string& what) { m_told += what + " "; }
    std::string GetWord() const { return "word"; }
    int GetNumber() const { return 1; }
    std::string Fail() const { throw std::runtime_error("broken"); }

private:
    static const bool g_described;
};
const bool Gauge::g_described = engine::Describe<Gauge>("Gauge")
                                    .Set<&Gauge::m_level>("level")
                                    .Set<&Gauge::m_isOn>("on")
                                    .Set<&Gauge::m_text>("text")
                                    .On<&Gauge::SetAttribute>("SetAttribute");

static const bool g_offered = OrvaneAnalytics::OfferPayloadMethod<&Gauge::GetWord>("Gauge.GetWord") &&
                              OrvaneAnalytics::OfferPayloadMethod<&Gauge::GetNumber>("Gauge.GetNumber") &&
                              OrvaneAnalytics::OfferPayloadMethod<&Gauge::Fail>("Gauge.Fail");

class AnalyticsServices : public testing::Test {
protected:
    AnalyticsServices()
    {
        IProductAnalytics::Use(m_product);
        IAttribution::Use(m_attribution);
        ICloudSuite::Use(m_suite);
    }
    void Step(int frames)
    {
        while (frames-- > 0) m_world.Step(0.1);
    }
    World m_world{{.content = "tests/platform/content"}}; // its template switches all services on
    const std::shared_ptr<Product> m_product = std::make_shared<Product>();
    const std::shared_ptr<Attribution> m_attribution = std::make_shared<Attribution>();
    const std::shared_ptr<Suite> m_suite = std::make_shared<Suite>();
};

using List = std::vector<std::string>;

}

TEST_F(AnalyticsServices, HearOfAnEventInTheirOwnForm)
{
    OrvaneAnalytics::Create();
    OrvaneAnalytics::Log("early", Value::EmptyObject(), Provider::k_eAll);
    EXPECT_EQ(OrvaneAnalytics::GetEventProviders(Provider::k_eNone), Provider::k_eNone) << "nothing has started";
    OrvaneAnalytics::StartSession();
    Step(2); // the cloud suite starts on its own
    EXPECT_EQ(m_product->Take(), List{"StartSession{}"});
    EXPECT_TRUE(OrvaneAnalytics::IsSessionStarted(Provider::k_eCloudSuite | Provider::k_eAttribution));
    EXPECT_FALSE(OrvaneAnalytics::IsSessionStarted(Provider::k_eAll)) << "the reserved ones never do";

    const Value parameters =
        Value::NewObject({{"a b", 5}, {"half", 2.5f}, {"on", true}, {"none", Value()}, {"long", std::string(120, 'x')}});
    OrvaneAnalytics::Log("Mission.Start!", parameters, Provider::k_eAll);
    Step(3);
    const std::string full(120, 'x'), cut(100, 'x');
    EXPECT_EQ(m_product->Take(), List{R"(Mission.Start!{"a b":5,"half":2.5,"on":true,"none":null,"long":")" + full + "\"}"});
    EXPECT_EQ(m_attribution->Take(), List{"Mission.Start! a b=5 half=2.5 on=True none= long=" + full});
    EXPECT_EQ(m_suite->Take(), List{R"(MissionStart{"ab":5,"half":2.5,"on":"True","none":"Null","long":")" + cut + "\"}"});

    const Value many = Value::NewObject();
    for (int i = 0; i < 30; ++i) many.Set("k" + std::to_string(i), i);
    OrvaneAnalytics::Log("many", many, Provider::k_eCloudSuite);
    const List sent = m_suite->Take();
    ASSERT_EQ(sent.size(), 1);
    EXPECT_TRUE(sent[0].ends_with("\"k24\":24}")) << sent[0];
    EXPECT_TRUE(m_product->Take().empty()) << "it wasn't asked for";
}

TEST_F(AnalyticsServices, AttributionGetsOneEventEverySecondFrame)
{
    OrvaneAnalytics::StartSession();
    for (const char* name : {"a", "b", "c"}) OrvaneAnalytics::Log(name, Value::EmptyObject(), Provider::k_eAttribution);
    std::string pattern;
    for (int frame = 0; frame < 6; ++frame) {
        Step(1);
        const List sent = m_attribution->Take();
        pattern += sent.empty() ? "-" : sent[0];
        EXPECT_LT(sent.size(), 2);
    }
    EXPECT_EQ(pattern, "a-b-c-");
}

TEST_F(AnalyticsServices, UserPropertiesAndIds)
{
    OrvanePlatform::UserDetails::SetId("7");
    OrvaneAnalytics::StartSession();
    Step(2);
    EXPECT_EQ(m_attribution->Take(), List{"user 7"}) << "known before";
    OrvanePlatform::UserDetails::SetId("8");
    OrvaneAnalytics::Get()->SetUserID("");
    EXPECT_EQ(m_attribution->Take(), List{"user 8"});
    m_product->Take();
    OrvaneAnalytics::LogUserUpdate(Value::NewObject({{"level", 3}, {"gone", Value()}, {std::string(30, 'n'), std::string(40, 'v')}}));
    EXPECT_EQ(m_suite->Take(), (List{"level=3", std::string(24, 'n') + "=" + std::string(36, 'v')}));
    EXPECT_EQ(m_product->Take().size(), 1);
    EXPECT_EQ(m_world.GetLog().Count(engine::eLog::Error), 1) << "for the property without a value";
}

TEST_F(AnalyticsServices, NamesKeepLettersOfAllScripts)
{
    EXPECT_EQ(OrvaneAnalytics::CloudSuiteFormatEvent("Käse_7 ,車.🚗!"), "Käse_7車");
    EXPECT_EQ(OrvaneAnalytics::CloudSuiteFormatParam(std::string(45, 'a') + "!"), std::string(40, 'a'));
    EXPECT_EQ(OrvaneAnalytics::CloudSuiteFormatUserProp(std::string(24, 'a')), std::string(24, 'a'));
}

TEST_F(AnalyticsServices, WebHits)
{
    EXPECT_EQ(OrvaneAnalytics::SampleNumber("00112233445566778899aabbccddeeff"), 7383445245961249331);
    EXPECT_FALSE(OrvaneAnalytics::SampleNumber(""));
    EXPECT_FALSE(OrvaneAnalytics::SampleNumber("no number, but 32 letters long  "));
    std::string query;
    OrvaneAnalytics::AddUrlParam(query, "cd", "a b&c=é~", true);
    OrvaneAnalytics::AddUrlParam(query, "sr", "540x960", false);
    EXPECT_EQ(query, "&cd=a%20b%26c%3D%C3%A9~&sr=540x960");

    std::vector<std::string> lines;
    OrvaneCore::LogEvent->Add([&](const std::string& line, const OrvaneCore::Channels&, bool) {
        if (line.find("]: LogEvent ") != line.npos) lines.push_back(line.substr(line.find("LogEvent ") + 9));
    });
    OrvaneAnalytics* analytics = OrvaneAnalytics::Get();
    analytics->WebAnalyticsLogEventParameters("Shop.Buy.Gem", OrvaneAnalytics::Texts{{"a", "x"}, {"b", "12"}, {"c", "y"}, {"d", "7"}});
    analytics->WebAnalyticsLogEventParameters("Purchase", OrvaneAnalytics::Texts{{"a", "1"}, {"b", "2"}});
    EXPECT_EQ(lines, (List{"Shop.Buy(x,12)", "Game.Purchase(,1)"}));
}

TEST_F(AnalyticsServices, HearWhatIsBoughtAndSpent)
{
    OrvaneAnalytics::StartSession();
    Step(2);
    m_product->Take();
    OrvaneAnalytics::LogBuyIn("P", "Gems", 500, 4.99, "USD");
    OrvaneAnalytics::LogRevenue(4.99, "USD");
    EXPECT_EQ(m_product->Take(), (List{R"(BuyIn{"PaymentProvider":"P","RewardCurrency":"Gems","RewardAmount":"500","LocalCost":"4.99",)"
                                       R"("LocalCurrency":"USD"})",
                                       "revenue 4.99"}));
    OrvaneAnalytics::LogCurrencySpent("Gems", 20, "hero", "ann", 0.5f, Provider::k_eCloudSuite);
    EXPECT_EQ(m_suite->Take(),
              (List{R"(CurrencySpent{"SpentCurrency":"Gems","Amount":"20","ItemType":"hero","Item":"ann","Discount":"0.5"})",
                    R"(spend_currency{"item_name":"ann","currency_name":"Gems","value":"20"})"}));
    OrvaneAnalytics::LogScreen("");
    OrvaneAnalytics::LogScreen("Shop");
    EXPECT_EQ(m_suite->Take(), List{"screen Shop"});
    m_attribution->Take();
    OrvaneAnalytics::LogPurchase_Attribution("pack1", "0.99", "EUR");
    EXPECT_EQ(m_attribution->Take(), List{"af_purchase af_currency=EUR af_price=0.99 af_revenue=0.99 af_quantity=1 af_content_id=pack1"});
}

TEST_F(AnalyticsServices, ValuesFromAfarReachWhatContentMaySet)
{
    m_suite->m_afar = {{"rate", "1,5"},
                       {"half", "0.5"},
                       {"empty", ""},
                       {"Shop.price", "7"},
                       {"Meter.Gauge.level", "12"},
                       {"Meter.Gauge.on", "True"},
                       {"Meter.Gauge.text", "new"},
                       {"Meter.Gauge.secret", "5"}};
    Gauge& gauge = m_world.Create("Meter").Add<Gauge>();
    OrvaneAnalytics& analytics = *OrvaneAnalytics::Create();
    std::string heard;
    analytics.ABTestDataReceived.Add([&] { heard += OrvaneAnalytics::GetABTestAttributeString("Shop.price", "none").value() + " "; });
    EXPECT_EQ(OrvaneAnalytics::GetABTestAttributeFloat("half", 2), 2) << "nothing has come yet";
    Step(3);
    EXPECT_EQ(heard, "none 7 ") << "with what was known before, and with what was fetched";
    EXPECT_EQ(OrvaneAnalytics::GetABTestAttributeFloat("half", 2), 0.5f);
    EXPECT_EQ(OrvaneAnalytics::GetABTestAttributeInt("empty", 3), 3);
    EXPECT_THROW(OrvaneAnalytics::GetABTestAttributeFloat("rate", 3), engine::ValueError);

    OrvaneAnalytics::ApplyABTestAttributes("Meter.Gauge.l");
    EXPECT_EQ(gauge.m_told, "level.12 ");
    OrvaneAnalytics::AutoApplyABTestAttributes();
    EXPECT_EQ(gauge.m_level, 12);
    EXPECT_TRUE(gauge.m_isOn);
    EXPECT_EQ(gauge.m_text + gauge.m_secret, "ts");
}

TEST_F(AnalyticsServices, GiftCodesFromAfarAreRedeemedOnce)
{
    m_suite->m_afar = {{"GiftCode0_Code", "RACE"},    {"GiftCode0_Gift", "car"},     {"GiftCode3_Code", "race"}, {"GiftCode3_Gift", "gems"},
                       {"GiftCode3_Active", "False"}, {"GiftCode9_Code", "NOTHING"}, {"GiftCode1_Code", "ODD"},  {"GiftCode1_Gift", "cash"},
                       {"GiftCode1_Active", "soon"},  {"GiftCode5_Code", "NEXT"},    {"GiftCode5_Gift", "keys"}};
    OrvaneGiftCodes& codes = *OrvaneGiftCodes::Create();
    Step(3);
    std::string gifts;
    OrvaneGiftCodes::GiftCodeRedeemed->Add([&](const std::string& code, const std::string& gift) {
        gifts += gift;
        EXPECT_FALSE(codes.RedeemGiftCode(code)) << "not even by who hears of it";
    });
    EXPECT_TRUE(codes.RedeemGiftCode("RACE"));
    for (const char* refused : {"RACE", "race", "NOTHING", "unknown", "ODD"}) EXPECT_FALSE(codes.RedeemGiftCode(refused)) << refused;
    EXPECT_TRUE(codes.RedeemGiftCode("NEXT")) << "one that makes no sense keeps none of the others away";
    EXPECT_EQ(gifts, "carkeys");
}

TEST_F(AnalyticsServices, PayloadsAddWhatComponentsTell)
{
    m_world.Create("Meter").Add<Gauge>();
    OrvaneAnalytics& analytics = *OrvaneAnalytics::Create();
    analytics.SetupPayloadConfig(R"({
        "LevelStart": {
            "level": "Meter.Gauge.level",
            "common": "#",
            "gone": "Meter.Gauge.gone",
            "word": "Meter.Gauge.GetWord",
            "number": "Meter.Gauge.GetNumber",
            "broken": "Meter.Gauge.Fail",
        },
        "common": {
            "level": "Meter.Gauge.text",
            "story": "Meter.Gauge.story",
            "LevelStart": "#"
        }
    })");
    using Texts = OrvaneAnalytics::Texts;
    EXPECT_EQ(OrvaneAnalytics::GetPayload("LevelStart", Texts{{"own", "x"}}),
              (Texts{{"own", "x"}, {"level", "3"}, {"story", "once"}, {"word", "word"}}));
    EXPECT_EQ(OrvaneAnalytics::GetPayload("common", Texts{{"level", "9"}}), (Texts{{"level", "9"}, {"story", "once"}, {"word", "word"}}));
    EXPECT_EQ(OrvaneAnalytics::GetPayload("other"), Texts());
    EXPECT_EQ(m_world.GetLog().Count(engine::eLog::Error), 4) << "twice for the one that includes itself, and for what can't be read";
}
