#include "platform/clients/IStore.h"
#include "engine/core/World.h"
#include <cmath>
#include <fmt/format.h>

namespace {

class DesktopStore : public IStore {
    void FindPrice(const std::string&, float referencePrice, engine::Action<const Price&> onAnswer) override
    {
        const double keys = std::ceil(double(referencePrice));
        const Price price = {.m_text = fmt::format("{} keys", keys), .m_amount = keys, .m_currency = "keys"};
        engine::World::Current().Post([onAnswer, price] { onAnswer(price); });
    }
};

}

std::shared_ptr<IStore> IStore::MakeForDesktop() { return std::make_shared<DesktopStore>(); }
