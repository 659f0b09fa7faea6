#pragma once
// A list of the player's mail whose tags begin in certain ways, the newest first.
#include "engine/core/Component.h"
#include "player/Mailbox.h"
#include "ui/lists/IGridPopulatorItem.h"
#include <string>
#include <vector>

namespace ZT {

class MailboxList : public engine::Component {
private:
    void OnTransitionInStarted();
    std::vector<std::string> m_tagPrefix;
    bool m_ignoreRead = true; // only what is unread
    static const bool g_described;
};

// One mail of it: shows what its dictionary declares of the mail's screen.
class MailboxListItem : public engine::Component, public IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& mail) override;
    void OnViewMailClicked();
    void SetRead();
    void OnDeleteClicked();

private:
    std::shared_ptr<Mailbox::Mail> m_mail;
    static const bool g_described;
};

}
