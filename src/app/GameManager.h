#pragma once
// Leads the game from one level to the next. So far there are no levels to load.

class GameManager {
public:
    static float GetLastLoadTime() { return 0; } // seconds that the last change of level took
    static void CreateNewAccount();              // asks the server for one
    static void LoadUpdateClient();              // tells the player of a newer version
};
