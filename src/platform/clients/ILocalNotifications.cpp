#include "platform/clients/ILocalNotifications.h"
#include "engine/core/World.h"
#include "engine/device/Notices.h"
#include <fmt/format.h>

using engine::Notices;

namespace {

class DesktopNotifications : public ILocalNotifications {
public:
    DesktopNotifications() { IsAvailable(); } // asks the desktop, so that the answer is there in time
    bool IsAvailable() const override
    {
        const bool hasWindow = engine::World::Current().Options().picture == engine::ePicture::Window; // else nobody is there to be told
        return hasWindow && Notices::Current().CanBeShown();
    }
    int Schedule(const Configuration& configuration) override
    {
        constexpr int NONE = -1;
        if (!IsAvailable()) return NONE;
        NoteCall("Notifications", fmt::format("\"{}\" comes in {} s", configuration.m_subtitle, configuration.m_delay));
        return Notices::Current().Plan(double(configuration.m_delay), configuration.m_title, configuration.m_subtitle);
    }
    void Cancel(int id) override { Notices::Cancel(id); }
    void ReportReceived() override {} // they carry nothing
};

}

std::shared_ptr<ILocalNotifications> ILocalNotifications::MakeForDesktop() { return std::make_shared<DesktopNotifications>(); }
