#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "player/PlayerData.h"

// Tells the player, once, on the first of its screens that comes after it, that the player's own level has risen.
class LevelNews : public engine::Component {
    void OnTransitionInFinished()
    {
        const int level = PlayerData::GetLevel() + 1, told = ZT::PerPlayerPrefs::GetInt(TOLD, 1);
        if (level <= told) return;
        ZT::PerPlayerPrefs::SetInt(TOLD, level);
        ZT::PerPlayerPrefs::Save();
        engine::Notice::Show(ZT::Localization::Format("TEXT_YouReachedLevel", level));
    }
    static constexpr const char* TOLD = "LevelTold";
    static const bool g_described;
};
const bool LevelNews::g_described =
    engine::Describe<LevelNews>("LevelNews").On<&LevelNews::OnTransitionInFinished>("OnTransitionInFinished");
