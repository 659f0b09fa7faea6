#pragma once
// The player's own licence: who he is and what he has done. Here he changes his name and his photo. The same class stands on
// "InitialPlayerProfileScreen", where a new player says his name.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <string>
#include <vector>

class TransactionLogic;
namespace engine {
class InputField;
}
namespace ZT {
class FEScreen;
class Variables;
class UIGridPopulator;
}

class PlayerProfileScreen : public engine::Component {
public:
    engine::Action<> PostSetAction; // after the name was changed; whoever sets it takes it back

    void OnEditName() { ShowEditor(true, false); }
    void OnEditAvatar() { ShowEditor(false, true); }
    void OnAvatarSelect(engine::Ref<ZT::Variables> item);
    void OnAvatarSet();
    void OnNameEntered(); // shows it as it will be sent
    void OnCancelRename() { ShowLicence(); }
    void OnNameSet();
    void OnBackButton(); // first back to the licence

    void Awake() override;

private:
    void ShowLicence(); // as it is, whatever was typed or chosen
    void ShowPlayer();
    void ShowDeeds();
    void ShowAvatars();
    void ShowEditor(bool renaming, bool choosingAvatar);
    std::string TypedName() const;
    void SendName(bool rejectBadWords);
    void OnSetPlayerNameLogicFinished(TransactionLogic* logic);
    void ConfirmPlayerName(bool yes);

    engine::Ref<ZT::UIGridPopulator> m_avatarPopulator;
    engine::Ref<engine::InputField> m_nameEntry;
    bool m_pickAvatarForPlayer = false; // suggests one to a player without
    engine::Ref<ZT::FEScreen> m_screen;
    engine::Ref<ZT::Variables> m_dd;
    int m_playerAvatar = -1; // the one that is chosen here
    static const bool g_described;
};
