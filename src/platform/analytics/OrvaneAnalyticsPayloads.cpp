// Payloads: lists of further parameters for events, whose values are read from components of the running scene.
#include "engine/content/TextFile.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Type.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/core/OrvaneCore.h"

static constexpr std::string_view INCLUDE = "#"; // in place of a value: the payload that is named like the key

void OrvaneAnalytics::LoadPayloadConfigDefault()
{
    // When only the script is configured, it is looked for on a scene object of the same name.
    if (m_sPayloadDataSourceSceneObject.empty()) m_sPayloadDataSourceSceneObject = m_sPayloadDataSourceScript;
    const char* usual = "OrvaneAnalytics_PayloadConfig";
    // m_payloadConfig wins, and the asset with the usual name is loaded only without it. If there
    // is neither, the null file is ignored and m_config stays as it was.
    LoadPayloadConfigTextAsset(m_payloadConfig ? m_payloadConfig : engine::Assets::Load<engine::TextFile>(usual));
    // Without the early pass, a parameter is resolved at its first read, in ReadPayloadValue.
    if (!m_bPreCacheReflection) return;
    for (const PayloadConfig& payload : m_config)
        for (const PayloadParameter& parameter : payload.m_params) CachePayloadParameterReflection(parameter);
}

void OrvaneAnalytics::LoadPayloadConfigTextAsset(const std::shared_ptr<engine::TextFile>& file)
{
    if (file) SetupPayloadConfig(file->Text());
}

void OrvaneAnalytics::LoadPayloadConfigFile(const std::string& path)
{
    if (engine::FileExists(path)) SetupPayloadConfig(engine::ReadFile(path));
}

// An entry on each line: a quoted name opens a payload, within one it is a key with its value behind the colon, and "}" ends it.
void OrvaneAnalytics::SetupPayloadConfig(std::string_view text)
{
    // The new text replaces the old payloads. The loaders get here only with a file in hand, so a
    // missing one leaves the old payloads in place.
    m_config.clear();
    bool isOpen = false;
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        const std::string line(engine::Trimmed(text.substr(0, end)));
        // The last line may lack a newline. Then end is the size of the text, and the minimum
        // keeps the cut within it, so the loop ends.
        text.remove_prefix(std::min(end + 1, text.size()));
        if (line.starts_with('}')) isOpen = false;
        const size_t close = line.starts_with('"') ? line.find('"', 1) : line.npos;
        if (close == line.npos) continue;
        const std::string key = line.substr(1, close - 1);
        // The flag tells a payload's name from a key: after "Shop": { opens a payload, "Gold":
        // "Wallet.Coins" becomes a parameter of it, until a line with "}" resets the flag.
        if (!std::exchange(isOpen, true)) {
            m_config.push_back({key, {}});
            continue;
        }
        constexpr const char* AROUND = " \t\",[]";
        const size_t colon = line.find(':', close), first = colon == line.npos ? colon : line.find_first_not_of(AROUND, colon + 1);
        // From "Gold": "Wallet.Coins", this cuts Wallet.Coins, without quotes and comma. With no
        // colon, or only such signs behind it, the value is empty.
        const std::string value = first == line.npos ? "" : line.substr(first, line.find_last_not_of(AROUND) + 1 - first);
        m_config.back().m_params.push_back({.m_sKey = key, .m_sValue = value});
    }
}

using PayloadMethods = std::map<std::string, std::optional<std::string> (*)(const engine::Component&), std::less<>>;

static PayloadMethods& Methods() // complete before the first world, like the type table
{
    // Being local, the map is created at the first call, so methods can be registered during
    // static initialisation in any order of the source files.
    static PayloadMethods g_methods;
    return g_methods;
}

// The name must be the type's name, a point and the member, as ReadPayloadValue joins them. For a
// duplicate the first method stays and the result is false.
bool OrvaneAnalytics::AddPayloadMethod(const char* name, PayloadMethod method) { return Methods().emplace(name, method).second; }

void OrvaneAnalytics::CachePayloadParameterReflection(const PayloadParameter& parameter) const
{
    parameter.m_scriptInstance = nullptr;
    if (parameter.m_sValue == INCLUDE) return;
    std::string object, script;
    SplitAttributeName(parameter.m_sValue, object, script, parameter.m_member);
    // When the split gives the same text for script and member, the value is taken as a member of
    // the default data source.
    if (script == parameter.m_member) object = m_sPayloadDataSourceSceneObject, script = m_sPayloadDataSourceScript;
    parameter.m_scriptInstance = FindAttributeTarget(object, script);
}

// None when it isn't there: its component may have gone with its scene.
std::optional<std::string> OrvaneAnalytics::ReadPayloadValue(const PayloadParameter& parameter) const
try {
    // A target that wasn't found stays null and is sought again at the next read, so it may turn
    // up once its scene is there.
    if (!parameter.m_scriptInstance) CachePayloadParameterReflection(parameter);
    const engine::Component* source = parameter.m_scriptInstance;
    if (!source) return {};
    const std::string& member = parameter.m_member;
    const engine::Field* field = source->GetType().FindField(member);
    if (field && field->m_get) return field->Get(source).ToText();
    // A readable field comes first, then a registered method, and last the component's own
    // IAttributeSource.
    const auto method = Methods().find(source->GetType().Name() + "." + member);
    if (method != Methods().end()) return method->second(*source);
    const auto other = source->Get<IAttributeSource>();
    return other ? other->GetAttribute(member) : std::nullopt;
} catch (const std::exception& fault) {
    OrvaneCore::LogError("ERROR invoking reflected payload parameter " + parameter.m_sValue + " threw an exception: " + fault.what());
    return {};
}

void OrvaneAnalytics::PayloadLog(const std::string& message) const
{
    if (m_bPayloadLogging) OrvaneCore::Log("OrvaneAnalytics[Payloads]: " + message);
}

void OrvaneAnalytics::AddPayloadParameters(const std::string& payload, Texts& parameters, std::vector<std::string>& opened) const
{
    const auto found = std::ranges::find(m_config, payload, &PayloadConfig::m_sName);
    if (!m_bUsePayloads || found == m_config.end()) return;
    // The list holds only the payloads on the way down to this one. If A includes B and B includes
    // A, it is [A, B] at the second A, and the recursion stops there.
    if (std::ranges::count(opened, payload)) return OrvaneCore::LogError("OrvaneAnalytics[Payloads]: " + payload + " includes itself");
    opened.push_back(payload);
    for (const PayloadParameter& parameter : found->m_params) {
        if (parameter.m_sValue == INCLUDE) {
            // An include shares the same list of parameters, so a key set earlier, by the caller
            // or an outer payload, keeps its value.
            AddPayloadParameters(parameter.m_sKey, parameters, opened);
        } else if (std::ranges::find(parameters, parameter.m_sKey, &Texts::value_type::first) == parameters.end()) {
            // A value that can't be read adds no key, which leaves a later payload free to supply
            // it.
            if (auto text = ReadPayloadValue(parameter)) parameters.emplace_back(parameter.m_sKey, std::move(*text));
        }
    }
    // Taken off again so that two payloads side by side may both include a third without being
    // reported as a loop.
    opened.pop_back();
}

OrvaneAnalytics::Texts OrvaneAnalytics::GetPayload(const std::string& name, const std::optional<Texts>& parameters)
{
    Texts all = parameters.value_or(Texts());
    std::vector<std::string> opened;
    // With no instance the caller's own parameters come back unchanged.
    if (const auto self = Get()) self->AddPayloadParameters(name, all, opened);
    return all;
}

void OrvaneAnalytics::LogWithPayload(const std::string& name, const std::optional<Texts>& parameters, int providers)
{
    Log(name, GetPayload(name, parameters), providers);
}
