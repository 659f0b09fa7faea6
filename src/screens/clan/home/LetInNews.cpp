#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "player/clan/PlayerClanData.h"
#include "ui/screens/WhileShown.h"

// Tells who has knocked at a clan's door that it is open now.
class LetInNews : public engine::Component {
    void OnTransitionInFinished()
    {
        ZT::WhileShown(this, PlayerData::GetClanData()->m_clanUpdatedEvents, &LetInNews::OnClanUpdated);
        Tell();
    }
    void OnClanUpdated(const PlayerClanData::ClanPtr&) { Tell(); }
    void Tell()
    {
        PlayerClanData& clan = *PlayerData::GetClanData();
        if (!clan.IsLetIn || !clan.IsPlayerInClan() || engine::Notice::IsShown()) return;
        clan.IsLetIn = false;
        engine::Notice::Show(ZT::Localization::Format("TEXT_Clan_XLetYouIn", clan.GetPlayerClan()->m_name));
    }
    static const bool g_described;
};
const bool LetInNews::g_described =
    engine::Describe<LetInNews>("LetInNews").On<&LetInNews::OnTransitionInFinished>("OnTransitionInFinished");
