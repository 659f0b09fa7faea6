#pragma once
// The base of the interfaces to outside services. A world has one client of each: the desktop's, until somebody puts another in its place.
// Whatever is asked of a client is answered, on the world's own thread; never to answer would leave the game waiting.
//
//     IGamesService::Current().SignOut();
#include "engine/core/WorldLocal.h"
#include <memory>
#include <string_view>

template <class Service> class OutsideService {
public:
    virtual ~OutsideService() = default;
    static Service& Current()
    {
        if (!*g_client) *g_client = Service::MakeForDesktop();
        return **g_client;
    }
    static void Use(std::shared_ptr<Service> client) { *g_client = std::move(client); }

private:
    static inline const engine::WorldLocal<std::shared_ptr<Service>> g_client;
};

void NoteCall(std::string_view service, std::string_view call); // in the log of a build that writes all; never with a secret
