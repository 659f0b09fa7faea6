#include "app/LocalNotifications.h"
#include "engine/core/TextNumbers.h"
#include "engine/core/WorldLocal.h"
#include "engine/storage/Preferences.h"
#include "foundation/text/StringUtils.h"
#include <fmt/ranges.h>

using engine::Preferences;

static constexpr const char* IDS = "notification_ids";
static const engine::WorldLocal<std::vector<int>> g_activeIds;

const std::vector<int>& LocalNotifications::ActiveIds() { return *g_activeIds; }

void LocalNotifications::Init()
{
    g_activeIds->clear();
    for (const std::string& text : ZT::StringUtils::Split(Preferences::Current().GetText(IDS), ','))
        if (const auto id = engine::ParseInteger(text)) g_activeIds->push_back(int(*id));
}

void LocalNotifications::SavePrefs()
{
    Preferences::Current().SetText(IDS, fmt::format("{}", fmt::join(*g_activeIds, ",")));
    Preferences::Current().Save();
}

int LocalNotifications::SetupNotification(int, const std::string&, const std::string&, const std::string&, const std::string&, int, bool,
                                          bool)
{
    return -1;
}

void LocalNotifications::CancelAllNotifications(std::span<const int>) {}
