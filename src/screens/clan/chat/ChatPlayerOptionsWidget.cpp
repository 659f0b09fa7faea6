#include "screens/clan/chat/ChatPlayerOptionsWidget.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/RectTransform.h"
#include "screens/account/GamerCard.h"
#include "screens/account/PlayerReportScreen.h"
#include "screens/clan/chat/ChatSender.h"
#include "ui/shared/PopupDescriptionWidget.h"

using engine::RectTransform, engine::Vector2;

void ChatPlayerOptionsWidget::Show(MessagePtr message, const RectTransform& source)
{
    m_message = std::move(message);
    PlaceAt(source);
    if (const auto popup = Get<PopupDescriptionWidget>())
        popup->OnShow();
    else
        Owner().SetActive(true);
}

// Below what was tapped; above it where there is no room left.
void ChatPlayerOptionsWidget::PlaceAt(const RectTransform& source)
{
    constexpr Vector2 SHIFT{0.45f, -1.05f}; // in its own sizes
    RectTransform& rect = RectTransform::Of(*this);
    const RectTransform::Corners corners = source.WorldCorners();
    rect.SetPosition(corners[1]);
    rect.SetAnchoredPosition(rect.AnchoredPosition() + SHIFT * rect.Size());
    if (rect.WorldCorners()[0].y >= rect.ParentRect()->WorldCorners()[0].y) return;
    rect.SetPosition(corners[1]);
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector2{SHIFT.x, 0.55f} * rect.Size());
}

void ChatPlayerOptionsWidget::Hide() { Owner().SetActive(false); }

void ChatPlayerOptionsWidget::OnViewProfile()
{
    const ChatSender sender = ChatSender::Of(*m_message);
    GamerCard::OpenOn("overlay", m_message->m_playerId, sender.m_name, sender.m_avatar, sender.m_level);
    Hide();
}

void ChatPlayerOptionsWidget::OnReport()
{
    PlayerReportScreen::Open(m_message);
    Hide();
}

const bool ChatPlayerOptionsWidget::g_described = engine::Describe<ChatPlayerOptionsWidget>("ChatPlayerOptionsWidget")
                                                      .On<&ChatPlayerOptionsWidget::OnViewProfile>("OnViewProfile")
                                                      .On<&ChatPlayerOptionsWidget::OnReport>("OnReport");
