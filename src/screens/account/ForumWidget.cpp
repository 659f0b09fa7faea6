#include "engine/core/Describe.h"
#include "engine/device/Browser.h"
#include "engine/ui/pointer/Handlers.h"
#include "gamedata/settings/ClientTweakParams.h"

// A click opens the players' forum. Without one it hides.
class ForumWidget : public engine::Component, public engine::IPointerClickHandler {
    static std::string Address() { return ClientTweakParams::Instance() ? ClientTweakParams::Instance()->m_forumUrl : ""; }
    void Start() override { Owner().SetActive(!Address().empty()); }
    void OnPointerClick(engine::PointerEventData&) override { engine::OpenInBrowser(Address()); }
    static const bool g_described;
};
const bool ForumWidget::g_described = engine::Describe<ForumWidget>("ForumWidget");
