#pragma once
// What makes a clan, to be chosen: its sign, its name and motto, who may join and what language it speaks. Whoever founds one fills it in,
// and its leaders later.
#include "engine/core/Component.h"
#include "requests/ClanEntryRequests.h"

namespace engine {
class InputField;
}
namespace ZT {
class ScrollSnapRect;
}

class ClanRulesForm : public engine::Component {
public:
    void ShowWords(const ClanProfile& profile); // its name and motto
    void ShowChoices(const ClanProfile& profile);
    ClanProfile Read() const;

    void OnNameEntered(); // shows it as it will be sent
    void OnMottoEntered();

    void Awake() override;

private:
    using Picker = engine::Ref<ZT::ScrollSnapRect>;
    static void Fill(const Picker& picker, const engine::Value& pages, int page);
    Picker m_symbolPageSnapper, m_joinCriteriaPageSnapper, m_reqTrophiesPageSnapper, m_languagesPageSnapper;
    engine::Ref<engine::InputField> m_nameEntry, m_mottoEntry;
    static const bool g_described;
};

// Tells the player on the stack "game" why the server has refused his words. Those that it only doubts need an answer, which is his.
void TellRefusedWords(ClanSettingsLogic::eResult result);
