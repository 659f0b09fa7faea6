#include "screens/clan/home/JoinClan.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "requests/ClanEntryRequests.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/shared/ConfirmationDialog.h"

void JoinClan(int clanId, engine::Action<> answer)
{
    const auto request = std::make_shared<JoinClanLogic>(clanId);
    request->Submit();
    BusyTransactionDialog::Show(request, [answer](TransactionLogic* logic) {
        using enum JoinClanLogic::eResult;
        const auto result = static_cast<JoinClanLogic*>(logic)->GetResult();
        if (result == SUCCESS) {
            engine::Notice::Show(ZT::Localization::Get("TEXT_Clan_Welcome"));
            return answer();
        }
        ConfirmationDialog::Instance()->Tell("TEXT_JoinClanFailedTitle", result == DISBANDED ? "TEXT_ClanDoesntExist" : "TEXT_ClanNowFull",
                                             "overlay", [answer](bool) { answer(); });
    });
}
