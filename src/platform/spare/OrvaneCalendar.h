/*
 * Gives the data shapes of calendar events beside a permission status that is fixed text and an
 * access request that does nothing. An event carries its organizer as a participant by value, so
 * copying the event copies both. Defaults come from the zero value of the enums, which makes the
 * order of the enumerators matter.
 */
#pragma once
// The calendar of the device, which can't be reached here.
#include "engine/core/Event.h"
#include "platform/core/OrvaneSingleton.h"

class OrvaneCalendar : public OrvaneSingleton<OrvaneCalendar> {
public:
    enum class CalendarEventAvailability {
        // Starting at -1 puts Busy at 0, Free at 1, Tentative at 2 and Unavailable at 3.
        k_eventAvailabilityNotSupported = -1,
        k_eventAvailabilityBusy,
        k_eventAvailabilityFree,
        k_eventAvailabilityTentative,
        k_eventAvailabilityUnavailable
    };
    enum class CalendarEventStatus { k_eventStatusNone, k_eventStatusConfirmed, k_eventStatusTentative, k_eventStatusCanceled };
    enum class CalendarParticipantRole {
        k_participantRoleUnknown,
        k_participantRoleRequired,
        k_participantRoleOptional,
        k_participantRoleChair,
        k_participantRoleNonParticipant
    };
    enum class CalendarParticipantStatus {
        k_participantStatusUnknown,
        k_participantStatusPending,
        k_participantStatusAccepted,
        k_participantStatusDeclined,
        k_participantStatusTentative,
        k_participantStatusDelegated,
        k_participantStatusCompleted,
        k_participantStatusInProcess
    };
    enum class CalendarParticipantType {
        k_participantTypeUnknown,
        k_participantTypePerson,
        k_participantTypeRoom,
        k_participantTypeResource,
        k_participantTypeGroup
    };
    struct CalendarParticipant {
        std::string m_name, m_url;
        // The empty braces give zero, which is the Unknown value for role, status and type alike.
        CalendarParticipantRole m_participantRole{};
        CalendarParticipantStatus m_participantStatus{};
        CalendarParticipantType m_participantType{};
    };
    struct CalendarEvent {
        std::string m_eventIdentifier, m_title, m_location;
        // Zero is Busy here, not NotSupported, so an event that nobody filled in reads as busy.
        CalendarEventAvailability m_availability{};
        // The default 0 is itself a moment, the start of 1970, and 86400 is one day later.
        double m_startDate = 0, m_endDate = 0, m_occurrenceDate = 0; // UTC seconds since 1970
        bool m_allDay = false, m_isDetached = false;
        CalendarParticipant m_organizer;
        CalendarEventStatus m_status{};
    };
    // The answer is the same before and after CalendarRequestAccess.
    static std::string CalendarPermissionStatus() { return "UNSUPPORTED"; }
    static void CalendarRequestAccess() {}

private:
    static const bool g_described;
};
