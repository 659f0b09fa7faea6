// What other screens show of the clan's chat: its last lines, and how many are new.
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/ui/graphics/Label.h"
#include "foundation/text/Localization.h"
#include "player/clan/PlayerClanData.h"
#include "requests/chat/KibChatController.h"
#include "ui/dd/DD_SetLabel.h"
#include "ui/dd/Variables.h"

using engine::Describe, engine::Value;

class ChatWidget : public engine::Component { // hears of every line
    using Messages = KibChatController::Messages;
    void OnMessage(const KibChatController::MessagePtr&, const Messages&) { Refresh(); }
    void OnEnable() override
    {
        if (const auto chat = KibChatController::Instance()) {
            chat->m_messageRecievedEvents.Add(this, &ChatWidget::OnMessage);
            chat->m_joinedChatRoomEvents.Add(this, &ChatWidget::Refresh);
        }
        Refresh();
    }
    void OnDisable() override
    {
        const auto chat = KibChatController::Instance();
        if (!chat) return;
        chat->m_messageRecievedEvents.Remove(this, &ChatWidget::OnMessage);
        chat->m_joinedChatRoomEvents.Remove(this, &ChatWidget::Refresh);
    }

protected:
    virtual void Refresh() = 0;
    static const bool g_described;
};
const bool ChatWidget::g_described = Describe<ChatWidget>("ChatWidget");

class ClanChatHistoryWidget : public ChatWidget {
    void Awake() override
    {
        m_labels = Owner().GetAllBelow<engine::Label>(true);
        for (const auto& label : m_labels) label->SetText("");
    }
    // The newest line comes first; the upper places stay empty while there are few.
    void Refresh() override
    {
        const auto chat = KibChatController::Instance();
        if (!chat) return;
        const KibChatController::Messages& messages = chat->ChatMessages();
        const size_t empty = m_labels.size() - std::min(m_labels.size(), messages.size());
        for (size_t i = 0; i < m_labels.size(); ++i)
            m_labels[i]->SetText(i < empty ? "" : Shorten(Describe(*messages[messages.size() - 1 - (i - empty)]), *m_labels[i]));
    }
    // What is too long for its line ends in dots.
    std::string Shorten(std::string text, const engine::Label& label) const
    {
        const std::string dots = "...";
        engine::TextStyle style = label.Style();
        style.m_isWrapped = true;
        const float room = engine::RectTransform::Of(*this).Size().x;
        if (engine::TextLayout(text, style, {0, 0, room, 0}).Lines().size() < 2) return text;
        const engine::TextLayout layout(text, style, {0, 0, room - label.PreferredSize(dots).x, 0});
        return std::string(engine::Trimmed(text.substr(0, layout.Lines()[1].m_source))) + dots;
    }
    static std::string Describe(const ChatRoom::Message& message)
    {
        const auto text = [&](const char* key, const char* otherKey) {
            const Value& value = message.Data[message.Data.Contains(key) ? key : otherKey];
            return value.IsNull() ? Value("") : Value(ZT::DD_SetLabel::LocaliseVal(value, nullptr));
        };
        const bool wantsIn = message.m_type == "join_request" && PlayerData::GetClanData()->GetInviteData(message.m_playerId);
        return ZT::Localization::Format(wantsIn ? "TEXT_ClanChatHistory_JoinRequest" : "TEXT_ClanChatHistory_Message",
                                        text("hist_name", "name"), text("hist_msg", "message"));
    }
    std::vector<engine::Ref<engine::Label>> m_labels;
    static const bool g_described;
};
const bool ClanChatHistoryWidget::g_described = engine::Describe<ClanChatHistoryWidget>("ClanChatHistoryWidget");

class ClanChatUnseenMessagesWidget : public ChatWidget {
    void Refresh() override
    {
        constexpr int MANY = 50;
        ZT::Variables& dd = *Get<ZT::Variables>();
        const auto chat = KibChatController::Instance();
        const int unseen = chat ? chat->GetNumUnseenMessages(true) : 0;
        dd.SetVariable("num_messages", unseen < MANY ? std::to_string(unseen) : fmt::format("{}+", MANY));
        dd.SetVariable("has_messages", unseen > 0);
    }
    static const bool g_described;
};
const bool ClanChatUnseenMessagesWidget::g_described = Describe<ClanChatUnseenMessagesWidget>("ClanChatUnseenMessagesWidget")
                                                           .On<&ClanChatUnseenMessagesWidget::Refresh>("OnFocus")
                                                           .Requires<ZT::Variables>();
