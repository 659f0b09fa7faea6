#pragma once
// Where a clan's leaders change what makes it.
#include "engine/core/Component.h"
#include "requests/ClanEntryRequests.h"

class ClanRulesForm;

class ClanSettingsScreen : public engine::Component {
public:
    void OnSaveClicked();

    void Awake() override;

private:
    void OnTransitionInStarted();
    void ClanSettingsCallback(TransactionLogic& logic);
    engine::Task TellFailure(ClanSettingsLogic::eResult result);
    engine::Ref<ClanRulesForm> m_form;
    static const bool g_described;
};
