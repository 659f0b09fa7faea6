#include "platform/social/SocialController.h"

namespace ZT {

void SocialController::Awake()
{
    std::erase(*g_controllers, nullptr); // those that have ended
    g_controllers->push_back(this);
}

void SocialController::OnNewSecretKey(const std::string& secretKey)
{
    if (GetState() == eState::SIGNED_IN && !m_lastLinkedSecretKey.empty() && m_lastLinkedSecretKey != secretKey) SignOut();
}

}
