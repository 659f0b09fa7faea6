#include "platform/clients/INativeDialogs.h"
#include "engine/core/World.h"
#include "engine/device/Browser.h"

namespace {

class DesktopDialogs : public INativeDialogs, public std::enable_shared_from_this<DesktopDialogs> {
public:
    void ShowAlert(const std::string& title, const std::string&, const std::optional<std::string>&,
                   const std::optional<std::string>&) override
    {
        Note("alert " + title);
        engine::World::Current().Post([self = shared_from_this()] { self->AlertCancelled(); });
    }
    void ShowWebView(const std::string& url) override
    {
        if (!engine::OpenInBrowser(url)) Note("can't open " + url);
    }
    void SaveImageToGallery(const std::string& path, const std::string&) override { Note("the picture stays at " + path); }
    void OpenReviewPage() override { Note("review asked for; there is no store here"); }
    void Share(const std::string&, const std::string&) override { Note("sharing asked for; there is nothing to share with here"); }

private:
    static void Note(std::string_view call) { NoteCall("System", call); }
};

}

std::shared_ptr<INativeDialogs> INativeDialogs::MakeForDesktop() { return std::make_shared<DesktopDialogs>(); }
