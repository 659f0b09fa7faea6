#pragma once
// The table of screens that the server can send. It is written for the server; the game never reads it.
#include "gamedata/GameTable.h"
#include "gamedata/settings/GenericScreenDefinition.h"

namespace ZT {

class GenericScreenParams : public GameTable<GenericScreenParams> {
public:
    std::vector<ColorItem> m_colors; // that all screens can name
    std::vector<GenericScreenDefinition> m_screens;

    std::string_view GetGameDataId() const override { return "generic_screens"; }
    void Serialise(DictSerialiser&) override {}
    engine::Value WriteGameData() override;
    void ReadGameData(const engine::Value& data) override;

private:
    static const bool g_described;
};

}
