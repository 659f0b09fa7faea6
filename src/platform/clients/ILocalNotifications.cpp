#include "platform/clients/ILocalNotifications.h"
#include "engine/core/World.h"
#include <fmt/format.h>

namespace {

class DesktopNotifications : public ILocalNotifications {
public:
    int Schedule(const Configuration& configuration) override
    {
        NoteCall("Notifications", fmt::format("\"{}\" would come in {} s", configuration.m_title, configuration.m_delay));
        return ++m_lastId;
    }
    void Cancel(int) override {}
    void ReportReceived() override {}

private:
    int m_lastId = 0;
};

}

std::shared_ptr<ILocalNotifications> ILocalNotifications::MakeForDesktop() { return std::make_shared<DesktopNotifications>(); }
