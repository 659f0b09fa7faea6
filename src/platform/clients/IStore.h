#pragma once
// The store where the game's products are for sale. On the desktop it has all of them, for lane keys, which the game server takes.
#include "engine/core/Event.h"
#include "platform/clients/OutsideService.h"
#include <string>

class IStore : public OutsideService<IStore> {
public:
    static std::shared_ptr<IStore> MakeForDesktop();

    struct Price {
        std::string m_text; // as the player reads it; empty for what the store doesn't have
        double m_amount = 0;
        std::string m_currency;
    };
    virtual void FindPrice(const std::string& productId, float referencePrice, engine::Action<const Price&> onAnswer) = 0;
};
