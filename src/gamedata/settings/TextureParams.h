#pragma once
// The table of where pictures come from. Reading it starts the texture manager.
#include "gamedata/GameTable.h"
#include <vector>

class TextureParams : public GameTable<TextureParams> {
public:
    std::string m_serverUrl;
    int m_numDefaultAvatars = 42;
    int m_numDefaultClanSymbols = 5;
    std::vector<std::string> m_criticalTextures; // that must be found at the start

    std::string_view GetGameDataId() const override { return "textures"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;
    void ReadGameData(const engine::Value& data) override;

private:
    engine::Task InitTextureManager();
    void OnCriticalTexturesFound(bool found);

    engine::TaskHandle m_init;
    static const bool g_described;
};
