#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "player/PlayerData.h"
#include "screens/team/EditTeamScreen.h"
#include "server/ServerTime.h"

using ZT::Localization, ZT::PerPlayerPrefs;

// Tells the player, once, what happened without a word: the own level has risen, or the game ended in the middle of a battle. A screen that
// doesn't tell only notes that the battle is over.
class PlayerNews : public engine::Component {
    void OnTransitionInFinished()
    {
        const bool brokeOff = HasBrokenOff(), hasRisen = m_tells && HasRisen();
        if (brokeOff && m_tells)
            engine::Notice::Show(Localization::Get("TEXT_BattleBrokeOff"));
        else if (hasRisen)
            engine::Notice::Show(std::to_string(PlayerData::GetLevel() + 1), "Frontend/Account/NewLevel");
    }
    // A battle that began before the game did.
    static bool HasBrokenOff()
    {
        const int began = PerPlayerPrefs::GetInt(EditTeamScreen::BATTLE_BEGAN);
        if (began == 0) return false;
        Note(EditTeamScreen::BATTLE_BEGAN, 0);
        return began < int(ServerTime::GetCurrentTimeInSeconds() - engine::World::Current().GetClock().RealTime());
    }
    static bool HasRisen()
    {
        const int level = PlayerData::GetLevel() + 1;
        if (level <= PerPlayerPrefs::GetInt(LEVEL_TOLD, 1)) return false;
        Note(LEVEL_TOLD, level);
        return true;
    }
    static void Note(const char* key, int value)
    {
        PerPlayerPrefs::SetInt(key, value);
        PerPlayerPrefs::Save();
    }
    static constexpr const char* LEVEL_TOLD = "LevelTold";
    bool m_tells = true;
    static const bool g_described;
};
const bool PlayerNews::g_described = engine::Describe<PlayerNews>("PlayerNews")
                                         .Set<&PlayerNews::m_tells>("tells")
                                         .On<&PlayerNews::OnTransitionInFinished>("OnTransitionInFinished");
