#pragma once

// Wants to know when the lasting connection comes and goes.
class ISocketHandler {
public:
    virtual ~ISocketHandler() = default;
    virtual void OnConnected() = 0;
    virtual void OnDisconnected() = 0;
};
