/*
 * Checks whether the gems can be afforded, then asks for a yes, and only then calls pay.
 */
#include "screens/base/SkipWait.h"
#include "gamedata/ResourceCollection.h"
#include "ui/shared/ConfirmationDialog.h"

void SkipWait::Ask(GameManager::eCantAffordReasons reason, int gems, engine::Action<int> pay, int otherGems)
{
    const auto answer = [gems, pay](bool yes) {
        if (yes) pay(gems);
    };
    // With 20 gems and 5 others, 25 must be affordable, but the dialog names 20 and pay gets 20.
    GameManager::CanAffordFlow(reason, {{{eResourceType::gems, gems + otherGems}}}, [gems, answer](bool canAfford) {
        if (canAfford)
            ConfirmationDialog::Instance()->InitGems("TEXT_GemsSpendConfirmTitle", "TEXT_GemsSpendConfirmMessage", gems, "overlay", answer);
    });
}
