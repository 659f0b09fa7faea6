#pragma once
// Notes when each step of the start or of a change of level was reached, and tells the analytics how long each took.
#include <string>
#include <string_view>
#include <vector>

class LoadTimeTracker {
public:
    struct TrackedTime {
        std::string m_id;
        float m_time; // seconds since the program's start
    };
    void Track(std::string_view id);
    void Log(std::string_view logEvent) const; // nothing when the tables say so
    static int StepsSoFar();                   // of all trackers since the program's start

private:
    std::vector<TrackedTime> m_trackedTimes;
};
