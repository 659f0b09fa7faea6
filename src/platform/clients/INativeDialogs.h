#pragma once
// Dialogs and other services of the system that the game runs on. The desktop opens web pages; its alerts count as cancelled.
#include "engine/core/Event.h"
#include "platform/clients/OutsideService.h"
#include <optional>
#include <string>

class INativeDialogs : public OutsideService<INativeDialogs> {
public:
    static std::shared_ptr<INativeDialogs> MakeForDesktop();

    // None of these waits; the events tell how an alert ended.
    virtual void ShowAlert(const std::string& title, const std::string& message, const std::optional<std::string>& firstButton,
                           const std::optional<std::string>& secondButton = {}) = 0;
    virtual void ShowWebView(const std::string& url) = 0;
    virtual void SaveImageToGallery(const std::string& path, const std::string& title) = 0;
    virtual void OpenReviewPage() = 0;
    virtual void Share(const std::string& text, const std::string& imagePath) = 0; // the player chooses where to
    engine::Event<const std::optional<std::string>&> AlertButtonClicked;           // its label
    engine::Event<> AlertCancelled;
};
