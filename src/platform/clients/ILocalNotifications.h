#pragma once
// Notices that the system shows later, also while the game is closed.
#include "engine/core/Event.h"
#include "platform/clients/OutsideService.h"
#include <string>

class ILocalNotifications : public OutsideService<ILocalNotifications> {
public:
    struct Configuration {
        int64_t m_delay = 0; // seconds
        std::string m_title, m_subtitle, m_ticker, m_smallIcon, m_largeIcon;
        int m_color = 0;
    };
    static std::shared_ptr<ILocalNotifications> MakeForDesktop();

    virtual bool IsAvailable() const { return true; }             // somebody shows them
    virtual int Schedule(const Configuration& configuration) = 0; // its id
    virtual void Cancel(int id) = 0;                              // also one that was shown or cancelled already
    virtual void ReportReceived() = 0;                            // those that came while the game was away, through the event
    engine::Event<const std::string&> NotificationReceived;       // what it carries, as JSON
};
