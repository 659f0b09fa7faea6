#pragma once
// Where a player without a clan finds one, among those that look for members or by its name, or founds his own.
#include "engine/core/Component.h"
#include "requests/ClanEntryRequests.h"

namespace engine {
class InputField;
}
namespace ZT {
class Variables;
class UIGridPopulator;
}
class ClanRulesForm;

class FindCreateClanScreen : public engine::Component {
public:
    void OnJoinTab();
    void OnCreateTab();
    void OnSearchClicked();
    void OnCreateClicked() { Create(true); }
    void Create(bool rejectBadWords);

    void Awake() override;

private:
    void OnTransitionInStarted();
    void OnPlayerUpdated();
    void ShowRecruitingClans(bool mayAsk);
    void ShowClans(const engine::Value& clans);
    void SendProfile(bool rejectBadWords);
    void CreateClanCallback(TransactionLogic& logic);
    engine::Task TellFailure(CreateClanLogic::eResult result);

    engine::Ref<ZT::UIGridPopulator> m_clanPopulator;
    engine::Ref<engine::InputField> m_searchEntry;
    engine::Ref<ClanRulesForm> m_form;
    engine::Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
