#pragma once
// Requests that change the player's equipment. Each shows its effect at once.
#include "player/items/EquipmentData.h"
#include "server/TransactionLogic.h"

class LevelUpEquipmentLogic : public TransactionLogic { // by feeding other pieces to it
public:
    LevelUpEquipmentLogic(EquipmentData::Item& item, const EquipmentData::Items& feeders);
    std::string_view GetHandlerID() const override { return "levelUpEquipment"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class AscendEquipmentLogic : public TransactionLogic {
public:
    explicit AscendEquipmentLogic(EquipmentData::Item& item);
    std::string_view GetHandlerID() const override { return "ascendEquipment"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};

class EditHeroEquipmentLogic : public TransactionLogic { // what a hero wears
public:
    EditHeroEquipmentLogic(const std::string& heroUid, const EquipmentData::Uids& itemUids);
    std::string_view GetHandlerID() const override { return "editHeroEquipment"; }

protected:
    bool HandleResponse(const std::string&) override { return true; }
};
