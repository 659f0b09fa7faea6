// Ready-made events of a game's economy: what is bought, earned, spent and reached.
#include "engine/core/Json.h"
#include "engine/core/TextNumbers.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/clients/ICloudSuite.h"
#include "platform/clients/IHelpDesk.h"
#include "platform/clients/IProductAnalytics.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"

using engine::NumberText, engine::Value;

// Event properties are pairs of texts, so whole numbers are turned into text before they are sent.
static std::string Text(int number) { return std::to_string(number); }

// The properties go to the service as an object of texts, while the line is only for the log. The
// caller words it, as its form differs from event to event.
void OrvaneAnalytics::SendProductEvent(const std::string& name, const Texts& properties, std::string_view line)
{
    const Value object = Value::NewObject();
    for (const auto& [key, text] : properties) object.Set(key, text);
    IProductAnalytics::Current().LogEvent(name, object);
    if (m_bProductAnalyticsLogging) OrvaneCore::Log("OrvaneAnalytics[ProductAnalytics] " + std::string(line));
}

void OrvaneAnalytics::LeaveBreadcrumb(std::string_view operation, const std::string& breadcrumb)
{
    // There may be no help desk. The breadcrumb is then dropped, but the log line below is still
    // written if its logging is on.
    if (IHelpDesk* helpDesk = IHelpDesk::Find()) helpDesk->LeaveBreadcrumb(breadcrumb);
    if (m_bHelpDeskLogging) OrvaneCore::Log(fmt::format("OrvaneAnalytics[HelpDesk] - {} {}", operation, breadcrumb));
}

void OrvaneAnalytics::LogPurchaseItem(const std::string& item, const std::string& currency, int cost, int quantity, int providers)
{
    // The result is a mask with a bit for each provider that is to get the event. Get() is used
    // unchecked behind these bits, here and in the methods below, so the mask has to be zero while
    // there is no instance.
    const int served = GetEventProviders(providers);
    if (served & k_eProductAnalytics)
        Get()->SendProductEvent("PurchaseItem",
                                {{"Item", item}, {"Currency", currency}, {"Cost", Text(cost)}, {"Quantity", Text(quantity)}},
                                fmt::format("logged PurchaseItem event:{},{},{},{}", item, currency, cost, quantity));
    // A web event has room for one label and one number, so the item and its cost go there and
    // currency and quantity are left out.
    if (served & k_eWebAnalytics) Get()->WebAnalyticsLogEvent(Get()->m_sWebAnalyticsDefaultEventCategory, "PurchaseItem", item, cost);
    if (served & k_eHelpDesk) Get()->LeaveBreadcrumb("LogPurchaseItem", "PurchaseItem." + item);
}

void OrvaneAnalytics::LogPurchaseAttempt(const std::string&, const std::string& transactionId, const std::string& receipt,
                                         std::span<const uint8_t>, const std::string&, bool, bool, int)
{
    // Only the receipt is kept, under its transaction id; nothing is sent from here. A repeated id
    // keeps its first receipt, because emplace doesn't overwrite.
    if (const auto self = Get()) self->m_transactionReceiptDict.emplace(transactionId, receipt);
}

void OrvaneAnalytics::LogBuyIn(const std::string& paymentProvider, const std::string& rewardCurrency, int rewardAmount, double localCost,
                               const std::string& localCurrency, int providers)
{
    const int served = GetEventProviders(providers);
    // Written once, so that the event, its log line and the breadcrumb show the same text for the
    // cost.
    const std::string cost = NumberText(localCost);
    if (served & k_eProductAnalytics)
        Get()->SendProductEvent(
            "BuyIn",
            {{"PaymentProvider", paymentProvider},
             {"RewardCurrency", rewardCurrency},
             {"RewardAmount", Text(rewardAmount)},
             {"LocalCost", cost},
             {"LocalCurrency", localCurrency}},
            fmt::format("- logged BuyIn event:{},{},{},{},{}", paymentProvider, rewardCurrency, rewardAmount, cost, localCurrency));
    // The web event carries the reward, not the price: an int has no place for the fraction in
    // localCost.
    if (served & k_eWebAnalytics)
        Get()->WebAnalyticsLogEvent(Get()->m_sWebAnalyticsDefaultEventCategory, "BuyIn", rewardCurrency, rewardAmount);
    // With USD, a cost text of 4.99 and 500 Gold, the breadcrumb reads
    // BuyIn.PaidUSD4.99ForGold500.
    if (served & k_eHelpDesk)
        Get()->LeaveBreadcrumb("LogBuyIn", fmt::format("BuyIn.Paid{}{}For{}{}", localCurrency, cost, rewardCurrency, rewardAmount));
}

void OrvaneAnalytics::LogRevenue(double revenue, const std::string& currencyCode, int providers)
{
    if (!(GetEventProviders(providers) & k_eProductAnalytics)) return;
    // The service gets the bare amount. The currency code appears only in the log line, so amounts
    // in different currencies are not converted or told apart here.
    IProductAnalytics::Current().LogRevenue(revenue);
    Get()->LogProductAnalytics("logged revenue " + NumberText(revenue) + " " + currencyCode);
}

void OrvaneAnalytics::LogCurrencyGiven(const std::string& currency, int amount, const std::string& rewardType, float bonus, int providers)
{
    const int served = GetEventProviders(providers);
    // Reward type and bonus go to product analytics alone; the other providers get just the
    // currency and the amount.
    if (served & k_eProductAnalytics)
        Get()->SendProductEvent(
            "CurrencyGiven",
            {{"GivenCurrency", currency}, {"Amount", Text(amount)}, {"RewardType", rewardType}, {"Bonus", NumberText(bonus)}},
            fmt::format("- logged CurrencyGiven event:{},{}", currency, amount));
    if (served & k_eWebAnalytics)
        Get()->WebAnalyticsLogEvent(Get()->m_sWebAnalyticsDefaultEventCategory, "CurrencyGiven", currency, amount);
    if (served & k_eHelpDesk) Get()->LeaveBreadcrumb("LogCurrencyGiven", fmt::format("CurrencyGiven.{}{}", currency, amount));
    // The amount is passed as text here too, not as a number.
    if (served & k_eCloudSuite)
        ICloudSuite::Current().LogEvent(ICloudSuite::EARN_CURRENCY,
                                        Value::NewObject({{ICloudSuite::CURRENCY_NAME, currency}, {ICloudSuite::VALUE, Text(amount)}}));
}

void OrvaneAnalytics::LogCurrencySpent(const std::string& currency, int amount, const std::string& itemType, const std::string& itemName,
                                       float discount, int providers)
{
    const int served = GetEventProviders(providers);
    // Ends here when no provider is left, so that Log isn't called with an empty mask.
    if (!served) return;
    // The general Log takes the event from here, with the mask already narrowed to the served
    // providers rather than the one the caller asked for.
    Log("CurrencySpent",
        Texts{{"SpentCurrency", currency},
              {"Amount", Text(amount)},
              {"ItemType", itemType},
              {"Item", itemName},
              {"Discount", NumberText(discount)}},
        served);
    // The cloud suite also gets its own predefined spending event, with item, currency and amount
    // but without item type and discount.
    if (served & k_eCloudSuite) // from all devices
        ICloudSuite::Current().LogEvent(ICloudSuite::SPEND_CURRENCY, Value::NewObject({{ICloudSuite::ITEM_NAME, itemName},
                                                                                       {ICloudSuite::CURRENCY_NAME, currency},
                                                                                       {ICloudSuite::VALUE, Text(amount)}}));
}

void OrvaneAnalytics::LogCurrencyBalance(const std::string& currency, int balance, int providers)
{
    // A balance goes to no provider but the help desk, as a trail of what the player had: 250 Gold
    // gives CurrencyBalance.Gold250.
    if (GetEventProviders(providers) & k_eHelpDesk)
        Get()->LeaveBreadcrumb("LogCurrencyBalance", fmt::format("CurrencyBalance.{}{}", currency, balance));
}

void OrvaneAnalytics::LogTutorialComplete(int providers)
{
    const int served = GetEventProviders(providers);
    // This part has a method of its own, which checks the active providers once more, so a direct
    // call obeys them as well.
    if (served & k_eAttribution) Get()->LogTutorialComplete_Attribution();
    if (served & k_eCloudSuite) ICloudSuite::Current().LogEvent(ICloudSuite::TUTORIAL_COMPLETE, Value::EmptyObject());
}

void OrvaneAnalytics::LogTutorialComplete_Attribution()
{
    if (!(m_eProvidersActive & k_eAttribution)) return;
    if (m_bAttributionLogging) OrvaneCore::Log("OrvaneAnalytics[Attribution]: logged tutorial complete event.");
    IAttribution::Current().SendEvent("af_tutorial_completion", {{"af_success", "true"}, {"af_content_id", "tutorial"}});
}

void OrvaneAnalytics::LogLevelComplete(int level, int providers)
{
    const int served = GetEventProviders(providers);
    if (served & k_eProductAnalytics) {
        // Built only for the log line, which shows the properties as JSON; SendProductEvent makes
        // its own object from the same pair. The level is a text in both.
        const Value properties = Value::NewObject({{"Level", Text(level)}});
        Get()->SendProductEvent("LevelComplete", {{"Level", Text(level)}},
                                "- logged event:LevelComplete : " + engine::WriteJson(properties));
    }
    if (served & k_eHelpDesk) Get()->LeaveBreadcrumb("LogLevelComplete", fmt::format("LevelComplete.{}", level));
    // Success is fixed to true, since the method reports only levels that were completed.
    if (served & k_eCloudSuite)
        ICloudSuite::Current().LogEvent(ICloudSuite::LEVEL_END,
                                        Value::NewObject({{ICloudSuite::LEVEL_NAME, Text(level)}, {ICloudSuite::SUCCESS, "true"}}));
}

void OrvaneAnalytics::LogGender(EAnalyticsGender gender, int providers)
{
    // The breadcrumb holds the text of the enum value, not its number.
    if (GetEventProviders(providers) & k_eHelpDesk)
        Get()->LeaveBreadcrumb("LogGender", "UserGender." + std::string(engine::EnumText(gender)));
}

void OrvaneAnalytics::LogScreen(const std::string& name, int providers)
{
    // A screen without a name is dropped before any provider is asked for.
    if (name.empty()) return;
    const int served = GetEventProviders(providers);
    if (served & k_eWebAnalytics) Get()->WebAnalyticsLogScreen(name);
    if (served & k_eCloudSuite) ICloudSuite::Current().SetCurrentScreen(name);
}

void OrvaneAnalytics::LogPurchase_Attribution(const std::string& productId, const std::string& price, const std::string& currencyCode)
{
    const auto self = Get();
    // The instance is tested first because the other two conditions read its members. There is no
    // mask from the caller here: the purchase switch and the active providers decide.
    if (!self || !self->m_bLogPurchasesToAttribution || !(self->m_eProvidersActive & k_eAttribution)) return;
    if (self->m_bAttributionLogging)
        OrvaneCore::Log(fmt::format("OrvaneAnalytics[Attribution]: logged purchase event: {} {} {}", productId, currencyCode, price));
    // The quantity is fixed at one, so the price of the product and the revenue are the same text.
    IAttribution::Current().SendEvent(
        "af_purchase",
        {{"af_currency", currencyCode}, {"af_price", price}, {"af_revenue", price}, {"af_quantity", "1"}, {"af_content_id", productId}});
}

void OrvaneAnalytics::LogPurchase_SN(float price, const std::string& currencyCode, const std::optional<Texts>& parameters)
{
    // Without parameters the value stays as constructed, while an empty list becomes an object
    // with no keys. The service can thus tell the two apart.
    Value object;
    if (parameters) object = Value::NewObject();
    for (const auto& [key, text] : parameters.value_or(Texts())) object.Set(key, text);
    // The instance matters only for the log line. The purchase is sent even without one, unlike in
    // LogPurchase_Attribution.
    if (const auto self = Get(); self && self->m_bSocialNetworkLogging)
        OrvaneCore::Log("OrvaneAnalytics[SN]: logged Purchased event: " + currencyCode + " " + NumberText(price));
    ISocialNetwork::Current().LogPurchase(price, currencyCode, object);
}
