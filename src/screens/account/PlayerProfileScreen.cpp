#include "screens/account/PlayerProfileScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/InputField.h"
#include "foundation/text/Localization.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/settings/TextureParams.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "player/versus/PlayerRaidData.h"
#include "requests/AccountRequests.h"
#include "screens/account/AvatarManager.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/screens/FEScreen.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value, ZT::Localization;

static constexpr int FIRST_AVATAR = -2; // of those that came with the game; the others follow below it

void PlayerProfileScreen::Awake()
{
    m_screen = Get<ZT::FEScreen>();
    m_dd = Get<ZT::Variables>();
    m_nameEntry->SetFilter(&ZT::StringUtils::ValidateAccountCreationNameAndPassword);
    m_nameEntry->m_onEndEdit.Add({this, [this](const std::string&) { OnNameEntered(); }});
}

void PlayerProfileScreen::ShowLicence()
{
    m_playerAvatar = PlayerData::GetAvatarId();
    if (m_pickAvatarForPlayer && m_playerAvatar == AvatarManager::NO_AVATAR)
        m_playerAvatar = FIRST_AVATAR - engine::World::Current().GetRandom().Range(0, TextureParams::Instance()->m_numDefaultAvatars);
    ShowPlayer();
    ShowDeeds();
    ShowAvatars();
    ShowEditor(false, false);
}

void PlayerProfileScreen::ShowPlayer()
{
    constexpr int PERCENT = 100;
    const PlayerDataRoot& player = *PlayerData::Instance();
    const std::string name = player.HasSetPlayerName() ? player.GetPlayerName() : "";
    m_dd->SetVariable("player_name", name);
    m_dd->SetVariable("licence_name", player.GetPlayerName()); // that of everybody until one is chosen
    m_nameEntry->SetText(name);
    m_dd->SetVariable("avatar_id", m_playerAvatar);
    m_dd->SetVariable("level", PlayerData::GetLevel());
    m_dd->SetVariable("xp_remaining",
                      Localization::Format("TEXT_XpToLevelUp", ZT::StringUtils::GetNiceNumber(PlayerData::GetXpNeededForLevelUp())));
    m_dd->SetVariable("xp_percent", int(PlayerData::GetLevelUpProgress() * PERCENT));
    m_dd->SetVariable("free_renames", 1);
    const auto clan = PlayerData::GetClanData()->GetPlayerClan();
    m_dd->SetVariable("clan_name", clan ? clan->m_name : Localization::Get("TEXT_NoClanYet"));
}

static std::string CampaignProgress()
{
    const MissionParams& missions = *MissionParams::Instance();
    const int mission = std::min(PlayerData::GetNextCampaignLevel(), int(missions.m_missions.size()) - 1);
    const int district = missions.GetDistrict(mission);
    return Localization::Format("TEXT_DistrictXMissionY", district + 1, mission - missions.GetDistrictFirstMissionIndex(district) + 1,
                                Localization::Get(fmt::format("TEXT_District_{}", district)));
}

void PlayerProfileScreen::ShowDeeds()
{
    const PlayerStats& stats = *PlayerData::GetStats();
    const RosterData& roster = *PlayerData::GetRoster();
    m_dd->SetVariable("enemies_killed", stats.EnemiesKilled());
    m_dd->SetVariable("team_power", RosterData::GetTeamPower(roster.GetAttackTeam(RosterData::eAttackTeam::RAID), {}));
    m_dd->SetVariable("raid_wins", stats.RaidsWon());
    m_dd->SetVariable("heists_completed", stats.TitansCompleted());
    m_dd->SetVariable("titans_defeated", stats.TitansDefeated());
    m_dd->SetVariable("campaign_progress", CampaignProgress());
    m_dd->SetVariable("heroes_killed", stats.HeroesKilled());
    m_dd->SetVariable("trophies", PlayerData::GetRaidData()->Score());
    const RosterData::Heroes heroes = roster.GetAllHeroes(RosterData::eSortOrder::NONE);
    const auto best = std::ranges::max_element(heroes, {}, [](const auto& hero) { return hero->GetPower(); });
    m_dd->SetVariable("crew_member", best == heroes.end() ? "" : "TEXT_HeroName_" + (*best)->m_defId);
    m_dd->SetVariable("stronghold_level", PlayerData::GetBase()->StrongholdLevel() + 1);
}

void PlayerProfileScreen::ShowEditor(bool renaming, bool choosingAvatar)
{
    m_dd->SetVariable("is_renaming", renaming);
    m_dd->SetVariable("is_choosing_avatar", choosingAvatar);
}

void PlayerProfileScreen::OnBackButton()
{
    if (m_pickAvatarForPlayer) return; // a new player needs a name
    if (m_dd->GetBool("is_renaming", false) || m_dd->GetBool("is_choosing_avatar", false)) return OnCancelRename();
    ZT::SendFlowEvent("ON_BACK", m_screen->StackName());
}

// The photo

void PlayerProfileScreen::ShowAvatars()
{
    if (!m_avatarPopulator) return;
    const Value avatars = Value::NewList();
    for (int i = 0; i < TextureParams::Instance()->m_numDefaultAvatars; ++i) {
        const int id = FIRST_AVATAR - i;
        avatars.Add(Value::NewObject({{"avatar_id", id}, {"selected", id == m_playerAvatar}}));
    }
    m_avatarPopulator->Populate(avatars);
}

void PlayerProfileScreen::OnAvatarSelect(engine::Ref<ZT::Variables> item)
{
    m_playerAvatar = item->GetInt("avatar_id", AvatarManager::NO_AVATAR);
    m_dd->SetVariable("avatar_id", m_playerAvatar);
}

void PlayerProfileScreen::OnAvatarSet()
{
    ShowEditor(false, false);
    std::make_shared<SetPlayerAvatarLogic>(m_playerAvatar)->Submit();
}

// The name

std::string PlayerProfileScreen::TypedName() const { return std::string(engine::Trimmed(m_nameEntry->Text())); }

void PlayerProfileScreen::OnNameEntered() { m_nameEntry->SetText(TypedName()); }

void PlayerProfileScreen::OnNameSet()
{
    ShowEditor(false, false);
    const std::string name = TypedName();
    if (!name.empty() && name != PlayerData::Instance()->GetPlayerName()) SendName(true);
}

void PlayerProfileScreen::SendName(bool rejectBadWords)
{
    const auto request = std::make_shared<SetPlayerNameLogic>(TypedName(), rejectBadWords);
    request->Submit();
    BusyTransactionDialog::Show(request, {this, &PlayerProfileScreen::OnSetPlayerNameLogicFinished});
}

void PlayerProfileScreen::OnSetPlayerNameLogicFinished(TransactionLogic* logic)
{
    using enum SetPlayerNameLogic::eResult;
    switch (static_cast<SetPlayerNameLogic*>(logic)->GetResult()) {
    case NOT_PERMITTED:
    case NOT_AVAILABLE:
        return ConfirmationDialog::Instance()->Tell("TEXT_ProfileName", "TEXT_ProfileName_Unavailable", m_screen->StackName());
    case NAME_NEEDS_CONFIRM:
        return ConfirmationDialog::Instance()->Ask("TEXT_ProfileName", "TEXT_ProfileName_Confirm", "TEXT_Confirm", "TEXT_Cancel",
                                                   m_screen->StackName(), {this, &PlayerProfileScreen::ConfirmPlayerName});
    case SUCCESS:
        PostSetAction();
        for (const char* shown : {"player_name", "licence_name"}) m_dd->SetVariable(shown, PlayerData::Instance()->GetPlayerName());
        return;
    case INVALID: return;
    }
}

void PlayerProfileScreen::ConfirmPlayerName(bool yes)
{
    if (yes) SendName(false);
}

const bool PlayerProfileScreen::g_described = engine::Describe<PlayerProfileScreen>("PlayerProfileScreen")
                                                  .Set<&PlayerProfileScreen::m_avatarPopulator>("avatars")
                                                  .Set<&PlayerProfileScreen::m_nameEntry>("name")
                                                  .Set<&PlayerProfileScreen::m_pickAvatarForPlayer>("suggests_avatar")
                                                  .On<&PlayerProfileScreen::ShowLicence>("OnTransitionInStarted")
                                                  .On<&PlayerProfileScreen::OnEditName>("OnEditName")
                                                  .On<&PlayerProfileScreen::OnEditAvatar>("OnEditAvatar")
                                                  .On<&PlayerProfileScreen::OnAvatarSelect>("OnAvatarSelect")
                                                  .On<&PlayerProfileScreen::OnAvatarSet>("OnAvatarSet")
                                                  .On<&PlayerProfileScreen::OnNameEntered>("OnNameEntered")
                                                  .On<&PlayerProfileScreen::OnCancelRename>("OnCancelRename")
                                                  .On<&PlayerProfileScreen::OnNameSet>("OnNameSet")
                                                  .On<&PlayerProfileScreen::OnBackButton>("OnBackButton")
                                                  .Requires<ZT::Variables>();
