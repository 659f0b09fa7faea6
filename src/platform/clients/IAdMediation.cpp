/*
 * Answers for advert mediation on a device without adverts: no unit is available, every placement
 * counts as capped, and several calls only leave a note.
 */
#include "platform/clients/IAdMediation.h"

namespace {

class DesktopAdMediation : public IAdMediation {
public:
    void SetMetaData(const std::string& key, const std::string& value) override { Note(key + " is " + value); }
    void SetConsent(bool) override {}
    void Initialise(const std::string&) override { Note("started"); }
    void SetPaused(bool) override {}
    bool IsAvailable(eUnit) const override { return false; }
    bool IsCapped(eUnit, const std::string&) const override { return true; }
    void Load(eUnit) override { Note("none to load"); }
    void Show(eUnit, const std::string&) override
    {
        constexpr int NO_ADS = 509;
        // Reports the failure through the event, so a listener waiting for the advert gets an
        // answer, though Opened and Closed are not raised.
        Failed(NO_ADS, "not available on this device");
    }
    void HideBanner() override {}

private:
    static void Note(std::string_view call) { NoteCall("Adverts", call); }
};

}

std::shared_ptr<IAdMediation> IAdMediation::MakeForDesktop() { return std::make_shared<DesktopAdMediation>(); }
