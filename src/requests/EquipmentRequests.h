#pragma once
// Requests that change the player's equipment. Each shows its effect at once.
#include "player/items/EquipmentData.h"
#include "server/TransactionLogic.h"

class LevelUpEquipmentLogic : public Request<"levelUpEquipment"> { // by feeding other pieces to it
public:
    LevelUpEquipmentLogic(EquipmentData::Item& item, const EquipmentData::Items& feeders);
};

class AscendEquipmentLogic : public Request<"ascendEquipment"> {
public:
    explicit AscendEquipmentLogic(EquipmentData::Item& item);
};

class EditHeroEquipmentLogic : public Request<"editHeroEquipment"> { // what a hero wears
public:
    EditHeroEquipmentLogic(const std::string& heroUid, const EquipmentData::Uids& itemUids);
};
