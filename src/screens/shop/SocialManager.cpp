#include "screens/shop/SocialManager.h"
#include "engine/core/Describe.h"

void SocialManager::LogIn(eSignInMode, const LogInCallback& callback) { callback(false); }
void SocialManager::LinkAccount(bool, const LinkCallback& callback) { callback(false); }
void SocialManager::RestoreAccount(const RestoreCallback& callback) { callback(""); }
void SocialManager::ResolveAccountConflicts(const engine::Action<>& callback) { callback(); }

const bool SocialManager::g_described = engine::Describe<SocialManager>("SocialManager");
