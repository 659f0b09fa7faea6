#pragma once
// A mail, in the list of the inbox or in full. A survey takes its answers here.
#include "engine/core/Component.h"
#include "player/Mailbox.h"
#include "ui/lists/IGridPopulatorItem.h"

namespace ZT {
class Variables;
class UIGridPopulator;
}

class InboxItem : public engine::Component, public ZT::IGridPopulatorItem {
public:
    std::shared_ptr<Mailbox::Mail> Mail;

    void OnInitItem(const engine::Value& mail) override;
    void OptionClicked(engine::Ref<ZT::Variables> option);
    bool IsSurveyOptionSelected() const;
    std::string GetSurveyAnswers() const; // places from 0: "1,3"
    void SendSurveyResults();

private:
    void InitSurvey(const engine::Value& variables);
    engine::Ref<ZT::UIGridPopulator> m_options;
    engine::Ref<ZT::Variables> m_dd;
    std::string m_surveyId; // empty: it is none
    bool m_allowMultipleAnswers = false;
    std::vector<bool> m_surveyAnswers; // whether each is chosen
    static const bool g_described;
};
