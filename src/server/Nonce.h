#pragma once

// Numbers the messages of a run: no two get the same.
class Nonce {
public:
    static int GetNonce(); // from 1
};
