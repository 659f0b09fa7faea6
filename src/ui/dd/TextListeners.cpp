// Listeners that write texts: labels and input fields.
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/widgets/InputField.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "foundation/text/TimeString.h"
#include "ui/dd/DD_SetLabel.h"
#include "ui/dd/Listeners.h"
#include "ui/dd/Variables.h"

using engine::Describe, engine::Label, engine::Value, ZT::Localization, ZT::StringUtils;

// <DD_SetFormattedLabel variable="rank" text="TEXT_Rank" others="league"> <param suffix="true"/> <param prefix="TEXT_League_"/> </...>
class DD_SetFormattedLabel : public ZT::UIDataDictionaryListener {
    struct ConvertParams { // for the value at the same place
        std::string m_prefix;
        bool m_addNumberSuffix = false, m_useNiceNumber = false;
        int m_offsetNumber = 0;
        static const bool g_described;
    };
    void OnVariableUpdated(const Value& value) override
    {
        std::vector<Value> texts;
        if (value.IsList())
            for (const Value& item : value.Items()) texts.emplace_back(ConvertValue(texts.size(), item));
        else
            texts.emplace_back(ConvertValue(0, value));
        texts.resize(std::max(texts.size(), m_additionalVariableNames.size() + 1));
        for (size_t i = 0; i < m_additionalVariableNames.size(); ++i)
            texts[i + 1] = Value(ConvertValue(i + 1, m_dataDictionary->GetVariable(m_additionalVariableNames[i], "")));
        Get<Label>()->SetText(Localization::Format(m_key, texts));
    }
    engine::BriefText ConvertValue(size_t index, const Value& value) const
    {
        if (index >= m_convertParams.size()) return value.IsNull() ? "" : ZT::DD_SetLabel::LocaliseVal(value, this);
        const ConvertParams& params = m_convertParams[index];
        if (!params.m_addNumberSuffix && !params.m_useNiceNumber && params.m_offsetNumber == 0)
            return ZT::DD_SetLabel::LocaliseVal(value, this, params.m_prefix);
        std::string text = value.ToText();
        if (const std::optional<double> number = engine::ParseDouble(text); number && std::abs(*number) < 1e15) {
            const int64_t whole = int64_t(*number) + params.m_offsetNumber;
            text = params.m_useNiceNumber ? StringUtils::GetNiceNumber(whole) : std::to_string(whole);
            if (params.m_addNumberSuffix) text += StringUtils::GetSuffixForNumber(whole);
        }
        return ZT::DD_SetLabel::LocaliseVal(text, this, params.m_prefix);
    }
    std::string m_key = "TEXT_";
    std::vector<ConvertParams> m_convertParams;
    static const bool g_described;
};
const bool DD_SetFormattedLabel::ConvertParams::g_described = Describe<ConvertParams>("DD_SetFormattedLabel.ConvertParams")
                                                                  .Set<&ConvertParams::m_prefix>("prefix")
                                                                  .Set<&ConvertParams::m_addNumberSuffix>("suffix")
                                                                  .Set<&ConvertParams::m_useNiceNumber>("nice")
                                                                  .Set<&ConvertParams::m_offsetNumber>("offset");
const bool DD_SetFormattedLabel::g_described = Describe<DD_SetFormattedLabel>("DD_SetFormattedLabel")
                                                   .Set<&DD_SetFormattedLabel::m_key>("text")
                                                   .Set<&DD_SetFormattedLabel::m_additionalVariableNames>("others")
                                                   .Set<&DD_SetFormattedLabel::m_convertParams>("param");

class DD_SetNameLabel : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        const std::string_view name = value.AsText();
        Get<Label>()->SetText(name.empty() ? Localization::Get("TEXT_DefaultPlayerName") : std::string(name));
    }
    static const bool g_described;
};
const bool DD_SetNameLabel::g_described = Describe<DD_SetNameLabel>("DD_SetNameLabel");

// 125 seconds are "2 : 05".
class DD_FormatSecondsAsGameTime : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        const int seconds = value.ToInt32();
        Get<Label>()->SetText(fmt::format("{} : {:02}", seconds / 60, std::abs(seconds % 60)));
    }
    static const bool g_described;
};
const bool DD_FormatSecondsAsGameTime::g_described = Describe<DD_FormatSecondsAsGameTime>("DD_FormatSecondsAsGameTime");

namespace ZT {

class DD_SetLabelByState : public ByStateListener<std::string> {
    void Show(const std::string& key) override { Get<Label>()->SetText(Localization::Get(key)); }
    static const bool g_described;
};
const bool DD_SetLabelByState::g_described = Describe<DD_SetLabelByState>("ZT.DD_SetLabelByState");

class DD_SetNiceNumberLabel : public UIDataDictionaryListener {
public:
    void OnVariableUpdated(const Value& value) override
    {
        if (!value.IsText()) return ShowNumber(value.ToInt64());
        const std::string_view text = value.AsText();
        if (const std::optional<int64_t> number = engine::ParseInteger(text)) return ShowNumber(*number);
        Debug::LogError(fmt::format("Unparsable string value {} passed to DD_SetNiceNumberLabel {}", text, Name()), this);
        Show(std::string(text));
    }

protected:
    void ShowNumber(int64_t number)
    {
        number += m_offset;
        std::string text = StringUtils::GetNiceNumber(number, m_metricConversion, m_forceMetricConversion);
        if (m_addSuffix) text += StringUtils::GetSuffixForNumber(number);
        Show(text);
    }

private:
    void Show(const std::string& text) { Get<Label>()->SetText(m_prefix + text + m_postfix); }
    std::string m_prefix, m_postfix;
    int m_offset = 0;
    bool m_addSuffix = false, m_metricConversion = false, m_forceMetricConversion = false;
    static const bool g_described;
};
const bool DD_SetNiceNumberLabel::g_described = Describe<DD_SetNiceNumberLabel>("ZT.DD_SetNiceNumberLabel")
                                                    .Set<&DD_SetNiceNumberLabel::m_prefix>("prefix")
                                                    .Set<&DD_SetNiceNumberLabel::m_postfix>("postfix")
                                                    .Set<&DD_SetNiceNumberLabel::m_offset>("offset")
                                                    .Set<&DD_SetNiceNumberLabel::m_addSuffix>("suffix")
                                                    .Set<&DD_SetNiceNumberLabel::m_metricConversion>("metric")
                                                    .Set<&DD_SetNiceNumberLabel::m_forceMetricConversion>("force_metric");

// Counts from the number that it shows to the new one. After null, the next one shows at once.
class DD_InterpNiceNumber : public DD_SetNiceNumberLabel, public MovingNumber {
    void OnVariableUpdated(const Value& value) override
    {
        Stop(m_count);
        if (value.IsNull()) {
            m_hasStarted = false;
            return;
        }
        m_target = double(value.ToInt64());
        if (m_hasStarted && IsRunning())
            StartTask(m_count, Count());
        else
            ShowTarget();
    }
    engine::Task Count()
    {
        const double speed = Speed();
        while (Step(speed)) {
            ShowNumber(int64_t(std::nearbyint(m_current)));
            co_await engine::NextFrame();
        }
        ShowTarget();
    }
    void ShowTarget()
    {
        m_hasStarted = true;
        m_current = m_target;
        ShowNumber(int64_t(m_target));
    }
    void OnEnable() override { m_hasStarted = false; }
    void OnDisable() override
    {
        Stop(m_count);
        if (m_hasStarted) ShowTarget();
    }
    engine::TaskHandle m_count;
    static const bool g_described;
};
const bool DD_InterpNiceNumber::g_described = Describe<DD_InterpNiceNumber>("ZT.DD_InterpNiceNumber")
                                                  .Set<&DD_InterpNiceNumber::m_increaseTime>("increase_time")
                                                  .Set<&DD_InterpNiceNumber::m_decreaseTime>("decrease_time");

class DD_SetPercentageLabel : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        Get<Label>()->SetText(fmt::format("{}{}{}", m_prefix, int64_t(std::nearbyint(value.ToFloat() * 100)), m_suffix));
    }
    std::string m_prefix, m_suffix = "%";
    static const bool g_described;
};
const bool DD_SetPercentageLabel::g_described = Describe<DD_SetPercentageLabel>("ZT.DD_SetPercentageLabel")
                                                    .Set<&DD_SetPercentageLabel::m_prefix>("prefix")
                                                    .Set<&DD_SetPercentageLabel::m_suffix>("suffix");

// A countdown to a moment of the server's time, or a duration.
class DD_SetTimeLabel : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        m_time = value.ToDouble();
        UpdateLabel();
    }
    void Update() override
    {
        if (m_update) UpdateLabel();
    }
    void UpdateLabel()
    {
        const double remaining = m_isTimestamp ? m_time - ServerNow() : m_time;
        if (remaining <= 0 && !m_negativeText.empty()) {
            if (std::exchange(m_lastTimeRemaining, NEGATIVE) != NEGATIVE) Get<Label>()->SetText(Localization::Get(m_negativeText));
            return;
        }
        const double seconds = std::ceil(std::max(remaining, 0.0));
        if (std::exchange(m_lastTimeRemaining, seconds) == seconds) return;
        std::string text = TimeString::FormatSecondsAsTime(seconds, Markup(m_numberColor), Markup(m_postfixColour));
        if (!m_containingString.empty()) text = Localization::Format(m_containingString, text);
        Get<Label>()->SetText(std::move(text));
    }
    static std::string Markup(engine::Color color)
    {
        const auto channel = [](float part) { return int(std::clamp(part, 0.0f, 1.0f) * 255); };
        return fmt::format("<color=#{:02X}{:02X}{:02X}>", channel(color.r), channel(color.g), channel(color.b));
    }
    static constexpr double UNKNOWN = -1, NEGATIVE = -2;
    std::string m_containingString, m_negativeText;
    engine::Color m_numberColor = engine::Color::White(), m_postfixColour{1, 0.75f, 0, 1};
    bool m_update = true, m_isTimestamp = true;
    double m_time = -1, m_lastTimeRemaining = UNKNOWN; // as it shows
    static const bool g_described;
};
const bool DD_SetTimeLabel::g_described = Describe<DD_SetTimeLabel>("ZT.DD_SetTimeLabel")
                                              .Set<&DD_SetTimeLabel::m_containingString>("text")
                                              .Set<&DD_SetTimeLabel::m_negativeText>("over")
                                              .Set<&DD_SetTimeLabel::m_numberColor>("number_color")
                                              .Set<&DD_SetTimeLabel::m_postfixColour>("unit_color")
                                              .Set<&DD_SetTimeLabel::m_update>("updates")
                                              .Set<&DD_SetTimeLabel::m_isTimestamp>("timestamp");

class DD_SetInputField : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override { Get<engine::InputField>()->SetText(value.ToText()); }
    static const bool g_described;
};
const bool DD_SetInputField::g_described = Describe<DD_SetInputField>("ZT.DD_SetInputField");

}
