// What somebody agrees to before he writes in the chat for the first time.
#include "engine/core/Describe.h"
#include "foundation/text/Localization.h"
#include "player/PlayerData.h"
#include "server/http/HttpUtils.h"
#include "ui/flow/FEFlowController.h"

class ChatTermsOfServiceDialog : public engine::Component {
    void ShowTermsOfService() { HttpUtils::OpenWebPage(ZT::Localization::Get("TEXT_TermsOfService_URL")); }
    void ConfirmClicked()
    {
        PlayerData::ChatTermsOfServiceConfirmed();
        ZT::SendFlowEvent("ON_CONFIRM");
    }
    static const bool g_described;
};
const bool ChatTermsOfServiceDialog::g_described = engine::Describe<ChatTermsOfServiceDialog>("ChatTermsOfServiceDialog")
                                                       .On<&ChatTermsOfServiceDialog::ShowTermsOfService>("ShowTermsOfService")
                                                       .On<&ChatTermsOfServiceDialog::ConfirmClicked>("ConfirmClicked");
