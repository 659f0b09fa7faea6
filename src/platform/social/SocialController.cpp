/*
 * Signs a controller out when the game's secret key no longer matches its linked one.
 */
#include "platform/social/SocialController.h"

namespace ZT {

void SocialController::OnNewSecretKey(const std::string& secretKey)
{
    // With no linked key there is nothing to compare, so the sign-in stays.
    if (GetState() == eState::SIGNED_IN && !m_lastLinkedSecretKey.empty() && m_lastLinkedSecretKey != secretKey) SignOut();
}

}
