// Values that the cloud suite sets from afar: read by name, or put onto components of the running scene.
#include "engine/core/SceneObject.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/Type.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "foundation/text/StringUtils.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/core/OrvaneCore.h"

using engine::Value;

// Runs the whole processing twice: at once with the values already fetched, so that the game
// needn't wait for the network, and again when the fetch ends.
void OrvaneAnalytics::FetchConfig()
{
    CloudSuiteProcessLatestData(); // what an earlier start has fetched
    // The fetch can outlast this component, so the callback holds a reference that it tests before
    // use, not a bare this.
    const auto onEnd = [self = engine::Ref<OrvaneAnalytics>(this)] {
        if (self) self->CloudSuiteProcessLatestData();
    };
    // The end of the fetch is handed to the main thread, because processing raises game events and
    // changes members without a lock.
    ICloudSuite::Current().FetchConfig(m_cloudSuiteCacheExpirationHours, [onEnd] { OrvaneCore::ExecuteOnMainThread(onEnd); });
}

void OrvaneAnalytics::CloudSuiteProcessLatestData()
{
    // Without a started cloud suite there is nothing to activate or copy, and the listeners aren't
    // called either.
    if (!(m_eProvidersStarted & k_eCloudSuite)) return;
    // The order matters: activating comes before the copy is taken, and the copy before the
    // events, whose listeners may read it through ABTestData.
    ICloudSuite::Current().ActivateConfig();
    CloudSuiteConvertToStringDict();
    ProcessABTestData();
}

void OrvaneAnalytics::CloudSuiteConvertToStringDict()
{
    if (CloudSuiteApp()) m_cloudSuiteLatestABTestDataStringDict = CloudSuiteApp()->Config();
}

ICloudSuite* OrvaneAnalytics::CloudSuiteApp() const { return m_eProvidersStarted & k_eCloudSuite ? &ICloudSuite::Current() : nullptr; }

// Tells three cases apart: none before the service has started, an empty text for a name that
// isn't set, otherwise the value. GetABTestAttributeString instead gives the caller's fallback for
// a missing or empty value.
std::optional<std::string> OrvaneAnalytics::CloudSuiteGetGameConfigValue(const std::string& attribute) const
{
    if (!CloudSuiteApp()) return {};
    const ICloudSuite::Data config = CloudSuiteApp()->Config();
    const auto found = config.find(attribute);
    return found == config.end() ? "" : found->second;
}

void OrvaneAnalytics::ProcessABTestData()
{
    OrvaneCore::Log("[OrvaneAnalytics] ProcessABTestData");
    try {
        // The present rate is the fallback, so a missing value changes nothing.
        const int rate = GetABTestAttributeInt("EventSamplingRate", m_nEventSamplingRate);
        // The exchange stores the new rate and returns the old one; the device's place in the
        // sample is worked out again when they differ, as from 1 to 10, and it reads the member
        // just stored.
        if (std::exchange(m_nEventSamplingRate, rate) != rate) DetermineEventSampling();
    } catch (const engine::ValueError& error) {
        // Caught here so that one unreadable number doesn't keep the three events below from being
        // raised.
        OrvaneCore::LogError(std::string("OrvaneAnalytics: the sampling rate stays as it was: ") + error.what());
    }
    for (const auto& [event, name] : {std::pair(&ABTestDataPrepare, "Prepare"), std::pair(&ABTestDataReceived, "Received"),
                                      std::pair(&ABTestDataFinished, "Finished")}) {
        if (event->IsEmpty()) continue;
        OrvaneCore::Log(std::string("[OrvaneAnalytics] ProcessABTestData : ABTestData") + name);
        (*event)();
    }
}

// Reading

std::optional<std::string> OrvaneAnalytics::GetABTestAttributeString(const std::string& attribute,
                                                                     const std::optional<std::string>& otherwise, int providers)
{
    // A service that isn't available, a missing name and an empty value all give the fallback, so
    // a caller can't tell them apart.
    if (!(GetConfigProviders(providers) & k_eCloudSuite)) return otherwise;
    const ICloudSuite::Data config = ICloudSuite::Current().Config();
    const auto found = config.find(attribute);
    return found == config.end() || found->second.empty() ? otherwise : found->second;
}

template <class T, class F> static T Parse(const std::string& attribute, T otherwise, int providers, F parse)
{
    // Asks with no fallback, so that "not set" comes back as none and stays distinct from text
    // that can't be read: a missing number gives the caller's value, while "abc" throws.
    const std::optional<std::string> text = OrvaneAnalytics::GetABTestAttributeString(attribute, {}, providers);
    if (!text) return otherwise;
    const std::optional<T> value = parse(*text);
    if (!value) throw engine::ValueError(fmt::format("{} can't be \"{}\"", attribute, *text));
    return *value;
}

static std::optional<int> ParseInt(const std::string& text)
{
    const std::optional<int64_t> number = engine::ParseInteger(text);
    // A number such as 3000000000 fits 64 bits but not an int; it counts as unreadable instead of
    // being cut down to a wrong value.
    return number && std::in_range<int>(*number) ? std::optional(int(*number)) : std::nullopt;
}

static std::optional<bool> ParseBool(const std::string& text)
{
    // Case and surrounding blanks don't matter, but "1" and "yes" are none: the getter then
    // throws, while ApplyAttributeUsingReflection leaves the field alone.
    const std::string word = engine::LowerCase(std::string(engine::Trimmed(text)));
    return word == "true" ? std::optional(true) : word == "false" ? std::optional(false) : std::nullopt;
}

int OrvaneAnalytics::GetABTestAttributeInt(const std::string& attribute, int otherwise, int providers)
{
    return Parse(attribute, otherwise, providers, ParseInt);
}
bool OrvaneAnalytics::GetABTestAttributeBool(const std::string& attribute, bool otherwise, int providers)
{
    return Parse(attribute, otherwise, providers, ParseBool);
}
float OrvaneAnalytics::GetABTestAttributeFloat(const std::string& attribute, float otherwise, int providers)
{
    return Parse(attribute, otherwise, providers, [](const std::string& text) { return engine::ParseFloat(text); });
}

// Putting them onto components: "object.class.field", or less where these are named alike

void OrvaneAnalytics::SplitAttributeName(const std::string& name, std::string& object, std::string& script, std::string& variable)
{
    // "Shop.Panel.size" gives Shop, Panel and size; "Panel.size" gives Panel as both object and
    // class; "size" alone stands for all three. Parts after the third are ignored.
    const std::vector<std::string> parts = ZT::StringUtils::Split(name, '.');
    object = parts[0];
    script = parts.size() > 2 ? parts[1] : parts[0];
    variable = parts[std::min<size_t>(parts.size(), 3) - 1];
}

// Null when the object isn't in the current scene or the class isn't known by that name; both
// appliers then skip the value without a message.
engine::Component* OrvaneAnalytics::FindAttributeTarget(const std::string& object, const std::string& script)
{
    const engine::Type* type = engine::Type::Find(script);
    const auto owner = engine::World::Current().FindObject(object);
    return owner && type ? owner->Get(*type) : nullptr;
}

void OrvaneAnalytics::LogApplied(const std::string& key, const std::string& value) const
{
    if (m_bReserved2Logging || m_bReserved4Logging)
        OrvaneCore::Log("OrvaneAnalytics: Setting object.script.attribute " + key + " to " + value);
}

void OrvaneAnalytics::ApplyAttributeUsingMessage(const std::string& key, const std::string& value)
{
    std::string object, script, variable;
    SplitAttributeName(key, object, script, variable);
    engine::Component* target = FindAttributeTarget(object, script);
    if (!target) return;
    // Field and value travel as one text, such as "size.1.5". The field has no dot, since the name
    // was split at dots, so the receiver must cut at the first dot and keep the rest as the value.
    target->Call("SetAttribute", variable + "." + value);
    Get()->LogApplied(key, value);
}

// Only fields that content may set too, and only numbers and switches.
void OrvaneAnalytics::ApplyAttributeUsingReflection(const std::string& key, const std::string& value)
{
    std::string object, script, variable;
    SplitAttributeName(key, object, script, variable);
    engine::Component* target = FindAttributeTarget(object, script);
    const engine::Field* field = target ? target->GetType().FindField(variable) : nullptr;
    // Both accessors are needed: the getter to learn the field's kind, the setter to change it.
    if (!field || !field->m_get || !field->m_set) return;
    const Value now = field->Get(target);
    // Stays null until a branch below can read the text, and null means that the field is left as
    // it is.
    Value parsed;
    if (now.Kind() == engine::eKind::Bool) {
        if (const auto flag = ParseBool(value)) parsed = *flag;
    } else if (now.Kind() == engine::eKind::Float || now.Kind() == engine::eKind::Double) {
        if (const auto number = engine::ParseDouble(value))
            parsed = now.Kind() == engine::eKind::Float ? Value(float(*number)) : Value(*number);
    } else if (now.IsNumber()) {
        // Whole numbers of every width go through the int range here, so a larger one is skipped
        // even for a 64-bit field.
        if (const auto number = ParseInt(value)) parsed = *number;
    }
    // Reached with null for text fields and for unreadable values; unlike the typed getters this
    // doesn't throw, so the remaining attributes are still applied.
    if (parsed.IsNull()) return;
    field->Set(target, parsed);
    Get()->LogApplied(key, parsed.ToText());
}

void OrvaneAnalytics::ForEachAttribute(const std::string& item, int providers, void (*apply)(const std::string&, const std::string&))
{
    if (!(GetConfigProviders(providers) & k_eCloudSuite)) return;
    // A plain comparison of beginnings: "Shop" also takes "Shopkeeper.size", so pass "Shop." to
    // stop at the object's name. An empty item takes every key.
    for (const auto& [key, value] : ICloudSuite::Current().Config())
        if (key.starts_with(item)) apply(key, value);
}

void OrvaneAnalytics::ApplyABTestAttributes(const std::string& item, int providers)
{
    ForEachAttribute(item, providers, ApplyAttributeUsingMessage);
}
void OrvaneAnalytics::AutoApplyABTestAttributes(const std::string& item, int providers)
{
    ForEachAttribute(item, providers, ApplyAttributeUsingReflection);
}
