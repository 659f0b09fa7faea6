#pragma once
// What the tables ask of the parts of the game that stand on them. Each part fills in its own when it starts; until then a table gets the
// answers given here.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include <functional>
#include <limits>
#include <string>
#include <vector>

class TransactionLogic;

struct TableHooks {
    static TableHooks& Current(); // the world's

    // The transport: registers who handles a pushed command, with its JSON text and the request whose reply brought it, if any.
    using Response = engine::Action<const std::string&, TransactionLogic*>;
    std::function<void(const std::string& command, Response response)> m_registerResponse; // none before there is a transport
    std::function<void(const std::string& bucket, const engine::Value& data)> m_fillDataBucket = [](auto&, auto&) {};

    // The version of the protocol that this game speaks
    std::function<int()> m_serverApiVersion = [] { return std::numeric_limits<int>::max(); };

    // The device: what is little memory and what is much, in megabytes
    std::function<void(int low, int high)> m_setMemoryWatermarks = [](int, int) {};

    // The player
    std::function<int()> m_nextCampaignLevel = [] { return 0; };
    std::function<double()> m_timeSinceInstall = [] { return 0.; }; // seconds
    using Names = std::vector<std::string>;
    std::function<Names()> m_openQuests = [] { return Names(); };               // definitions of those not closed yet
    std::function<std::string()> m_currentTitan = [] { return std::string(); }; // its definition, empty without one

    // Textures
    using TexturesFound = engine::Action<bool>; // whether all of them were
    std::function<void(const std::string& url, const std::vector<std::string>& critical, TexturesFound found)>
        m_initTextures;                                                                          // none before there is a texture manager
    std::function<bool(const std::string& name)> m_isTextureLocal = [](auto&) { return false; }; // built in or downloaded
    std::function<bool(const std::string& name)> m_isTextureLoaded = [](auto&) { return false; };
    std::function<void(const std::string& name)> m_prefetchTexture = [](auto&) {};
    std::function<void(const std::string& name)> m_loadTexture = [](auto&) {};

    // Downloads of scenes and templates; they start when their manager is told to.
    std::function<void(const std::string& key)> m_requestScene = [](auto&) {}, m_requestTemplate = [](auto&) {};
};
