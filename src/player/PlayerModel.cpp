/*
 * Registers a part's handlers with the transport and remembers each of them, so that Destroy can
 * unregister exactly those.
 */
#include "player/PlayerModel.h"
#include "engine/core/Json.h"
#include "foundation/serialiser/DictReader.h"
#include "server/ServerTransactionController.h"

void PlayerModel::Add(const char* command, Handler handler)
{
    // Registered before the move into the list, which may leave the handler empty.
    ServerTransactionController::RegisterResponse(command, handler);
    m_handlers.emplace_back(command, std::move(handler));
}

void PlayerModel::AddReader(const char* command, engine::Action<ZT::DictReader&> read)
{
    Add(command, {this, [command, read](const std::string& json, TransactionLogic*) {
                      const engine::Value data = engine::ReadJson(json);
                      // Thrown before the part's method runs, so its state stays as it was.
                      if (!data.IsObject()) throw engine::ValueError(fmt::format("{} came without an object", command));
                      ZT::DictReader reader(data);
                      read(reader);
                  }});
}

void PlayerModel::Destroy()
{
    for (const auto& [command, handler] : m_handlers) ServerTransactionController::UnregisterResponse(command, handler);
    // Makes a second call harmless.
    m_handlers.clear();
}
