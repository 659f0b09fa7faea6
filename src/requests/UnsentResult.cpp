#include "requests/UnsentResult.h"
#include "engine/core/Json.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "server/GenericServerTransactionLogic.h"

using engine::Value, ZT::PerPlayerPrefs;

static constexpr const char* KEY = "UnsentResult";

static void Store(const std::string& text)
{
    PerPlayerPrefs::SetString(KEY, text);
    PerPlayerPrefs::Save();
}

void UnsentResult::Keep(std::string_view request, const Value& body)
{
    Store(engine::WriteJson(Value::NewObject({{"request", request}, {"body", body}})));
}

void UnsentResult::Forget() { Store({}); }

void UnsentResult::Send()
{
    const std::string text = PerPlayerPrefs::GetString(KEY);
    if (text.empty()) return;
    Forget(); // a server that refuses it is asked no more
    const Value kept = engine::ReadJson(text);
    if (!kept["body"].IsObject()) return;
    kept["body"].Set("resent", true);
    std::make_shared<GenericServerTransactionLogic>(kept["request"].ToText(), kept["body"])->Submit();
}
