#include "screens/goals/InboxItem.h"
#include "engine/core/Describe.h"
#include "report/Analytics.h"
#include "ui/dd/Variables.h"
#include "ui/lists/UIGridPopulator.h"

using engine::Ref, engine::Value, ZT::Variables;

void InboxItem::OnInitItem(const Value& mail)
{
    Mail = mail.AsRecord<Mailbox::Mail>();
    if (!Mail) return;
    const Value& variables = Mail->GetScreenData().m_variables;
    m_dd = Get<Variables>();
    m_dd->SetVariable("is_new", !Mail->IsRead());
    m_dd->SetVariable("expire_ts", Mail->GetExpireTime());
    m_dd->SetVariable("type", "DEFAULT");
    m_dd->SetVariable("icon", "default_link");
    m_dd->SetVariables(variables);
    m_dd->SetVariable("shown_icon", Mail->IsRead() ? "letter_open" : m_dd->GetString("icon"));
    m_dd->SetVariable("is_gift", Mail->HasRewards() && !Mail->IsRead());
    m_dd->SetVariable("has_link", variables["url"].IsText());
    InitSurvey(variables["type"].AsText() == "SURVEY" ? variables : Value());
}

void InboxItem::InitSurvey(const Value& variables)
{
    m_surveyId = variables["survey_id"].ToText();
    m_allowMultipleAnswers = variables["multi_options"].ToBool();
    m_surveyAnswers.assign(variables["options"].Size(), false);
    if (variables.IsNull()) return;
    const Value options = Value::NewList();
    for (const Value& text : variables["options"].Items())
        options.Add(Value::NewObject({{"text", text}, {"index", int(options.Size())}, {"selected", false}}));
    m_dd->SetVariable("option_data", options);
    m_dd->SetVariable("is_option_selected", false);
}

void InboxItem::OptionClicked(Ref<Variables> option)
{
    const size_t chosen = size_t(option->GetInt("index", 0));
    if (chosen >= m_surveyAnswers.size()) return;
    for (size_t i = 0; i < m_surveyAnswers.size(); ++i)
        if (m_allowMultipleAnswers)
            m_surveyAnswers[i] = m_surveyAnswers[i] != (i == chosen);
        else
            m_surveyAnswers[i] = i == chosen;
    m_options->IterateActiveItems([this](int, const engine::RectTransform& row) {
        const auto shown = row.Get<Variables>();
        shown->SetVariable("selected", bool(m_surveyAnswers.at(size_t(shown->GetInt("index", 0)))));
    });
    m_dd->SetVariable("is_option_selected", IsSurveyOptionSelected());
}

bool InboxItem::IsSurveyOptionSelected() const { return std::ranges::count(m_surveyAnswers, true) > 0; }

std::string InboxItem::GetSurveyAnswers() const
{
    std::string answers;
    for (size_t i = 0; i < m_surveyAnswers.size(); ++i)
        if (m_surveyAnswers[i]) answers += (answers.empty() ? "" : ",") + std::to_string(i);
    return answers;
}

void InboxItem::SendSurveyResults()
{
    const auto last = std::find(m_surveyAnswers.rbegin(), m_surveyAnswers.rend(), true);
    const int index = last == m_surveyAnswers.rend() ? 0 : int(m_surveyAnswers.rend() - last) - 1;
    Analytics::Log("survey_result", Value::NewObject({{"survey_id", m_surveyId}, {"answers", GetSurveyAnswers()}, {"index", index}}));
}

const bool InboxItem::g_described = engine::Describe<InboxItem>("InboxItem")
                                        .Set<&InboxItem::m_options>("options")
                                        .On<&InboxItem::OptionClicked>("OptionClicked")
                                        .Requires<Variables>();
