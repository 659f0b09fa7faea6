#pragma once
// The dialogs that help a player who wants to spend more than he has. Their screens are loaded when they are first needed.
#include "engine/core/Event.h"
#include "gamedata/ResourceCollection.h"
#include <string>

class ICannotAffordDialog {
public:
    virtual ~ICannotAffordDialog() = default;
    // The callback gets true once the price can be paid, false when the player declines.
    virtual void Init(const ResourceCollection& resources, engine::Action<bool> callback, bool waitForBusyDialog) = 0;
};

class IStorageFullDialog {
public:
    virtual ~IStorageFullDialog() = default;
    // Full, or else too small for what the player wants. The source is told to the analytics.
    virtual void Init(eResourceType resourceType, bool isStorageFull, const std::string& source) = 0;
    virtual void Open() = 0; // in the flow of the front end, or over a screen that has no place for it there
};
