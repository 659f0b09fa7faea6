#pragma once
// When a clan war does what, by the moment at which its fighting starts. Times are those of the server.

namespace WarClock {

double GetPreparationTs(double start); // from here on members say whether they take part
double GetMatchmakingTs(double start); // who hasn't, doesn't
double GetEndTs(double start);
int GetMaxFuel(double start, double now,
               double& refreshTime); // attacks that each may have made by now, and when there will be more; 0 for never

}
