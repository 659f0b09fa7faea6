#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "player/WhoPlays.h"

using ZT::PerPlayerPrefs;

// Celebrates once that the player's own level has risen.
class LevelNews : public engine::Component {
    void OnTransitionInFinished()
    {
        const int level = PlayerData::GetLevel() + 1;
        if (level <= PerPlayerPrefs::GetInt(LEVEL_TOLD, 1)) return;
        PerPlayerPrefs::SetInt(LEVEL_TOLD, level);
        PerPlayerPrefs::Save();
        engine::Notice::Show(std::to_string(level), "Frontend/Account/NewLevel");
    }
    static constexpr const char* LEVEL_TOLD = "LevelTold";
    static const bool g_described;
};
const bool LevelNews::g_described =
    engine::Describe<LevelNews>("LevelNews").On<&LevelNews::OnTransitionInFinished>("OnTransitionInFinished");
