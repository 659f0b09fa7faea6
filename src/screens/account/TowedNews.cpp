#include "engine/core/Describe.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "player/Mailbox.h"

using ZT::PerPlayerPrefs;

// Says once to who closed the game in the middle of a battle that a letter tells what became of it.
class TowedNews : public engine::Component {
    void OnTransitionInFinished()
    {
        Mailbox::Mails letters;
        if (const auto mailbox = Mailbox::Instance()) mailbox->AddMailWithTagPrefix(letters, "towed_home", true);
        if (letters.empty() || letters.front()->UID() == PerPlayerPrefs::GetString(LETTER_TOLD, "")) return;
        PerPlayerPrefs::SetString(LETTER_TOLD, letters.front()->UID());
        PerPlayerPrefs::Save();
        engine::Notice::Show(ZT::Localization::Get("TEXT_Letter_Towed_News"));
    }
    static constexpr const char* LETTER_TOLD = "TowedTold";
    static const bool g_described;
};
const bool TowedNews::g_described =
    engine::Describe<TowedNews>("TowedNews").On<&TowedNews::OnTransitionInFinished>("OnTransitionInFinished");
