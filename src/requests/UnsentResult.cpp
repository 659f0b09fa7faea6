/*
 * Keeps one battle result in the player's prefs from the time BattleResultLogic builds its request
 * until a response has come, and Send submits again what is still there. It all goes through a
 * single key, so a newer result replaces an older one.
 */
#include "requests/UnsentResult.h"
#include "engine/core/Json.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "server/GenericServerTransactionLogic.h"

using engine::Value, ZT::PerPlayerPrefs;

static constexpr const char* KEY = "UnsentResult";

static constexpr int BAD_REQUEST = 400;

void UnsentResult::Keep(std::string_view request, const Value& body)
{
    PerPlayerPrefs::SetString(KEY, engine::WriteJson(Value::NewObject({{"request", request}, {"body", body}})));
    PerPlayerPrefs::SaveNow();
}

void UnsentResult::Forget()
{
    PerPlayerPrefs::SetString(KEY, {});
    PerPlayerPrefs::Save();
}

namespace {
class ResentResult : public GenericServerTransactionLogic {
public:
    using GenericServerTransactionLogic::GenericServerTransactionLogic;
    void Failed(int code) override
    {
        GenericServerTransactionLogic::Failed(code);
        // Other failures leave the result in place for the next Send.
        if (code == BAD_REQUEST) UnsentResult::Forget(); // a server that refuses it is asked no more
    }

protected:
    bool HandleResponse(const std::string& json) override
    {
        UnsentResult::Forget();
        return GenericServerTransactionLogic::HandleResponse(json);
    }
};
}

void UnsentResult::Send()
{
    const std::string text = PerPlayerPrefs::GetString(KEY);
    if (text.empty()) return;
    const Value kept = engine::ReadJson(text);
    // Text without a body object can't be submitted, so it is dropped rather than read again at
    // the next Send.
    if (!kept["body"].IsObject()) return Forget();
    // The mark goes into this submission only, as the stored text isn't written again.
    kept["body"].Set("resent", true);
    std::make_shared<ResentResult>(kept["request"].ToText(), kept["body"])->Submit();
}

void BattleResultLogic::GetData(ZT::DictWriter& writer) { UnsentResult::Keep(GetHandlerID(), writer.GetHashtable()); }

bool BattleResultLogic::HandleResponse(const std::string&)
{
    UnsentResult::Forget();
    return true;
}
