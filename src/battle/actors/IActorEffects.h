#pragma once

// Shows the hits on an actor's model.
class IActorEffects {
protected:
    ~IActorEffects() = default;
};
