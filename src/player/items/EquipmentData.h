#pragma once
// The equipment that the player owns and that heroes wear.
#include "engine/core/Object.h"
#include <string>

class EquipmentData : public engine::Object {
public:
    void Destroy() {}
    void DeleteSlots(const std::string& heroUid) { (void)heroUid; } // of a hero who has left
};
