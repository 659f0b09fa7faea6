#include "player/goals/PlayerEvents.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "gamedata/goals/QuestParams.h"
#include "server/ServerTime.h"

using ZT::Localization, ZT::PerPlayerPrefs;

static constexpr const char* LAST_SCREEN_TIME = "lastQuestScreenTime";
static double Now() { return ServerTime::GetCurrentTimeInSeconds(); }

PlayerEvents::PlayerEvents()
{
    Handle("setQuests", &PlayerEvents::SetQuests);
    Handle("setQuestProgress", &PlayerEvents::SetQuestProgress);
}

void PlayerEvents::Quest::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("def_id", m_defId);
    serialiser.Serialise("start_time", m_startTime);
    serialiser.Serialise("finish_time", m_finishTime);
    serialiser.Serialise("progress", m_progress);
}

void PlayerEvents::SetQuests(ZT::DictReader& reader) { reader.Serialise("quests", m_quests); }

void PlayerEvents::SetQuestProgress(ZT::DictReader& reader)
{
    reader.IterateHashtable<int, int>([this](int id, int progress) {
        if (const auto quest = GetQuest(id))
            quest->m_progress = progress;
        else
            Debug::LogErrorCat("Failed to find quest data id=", id);
    });
}

bool PlayerEvents::Quest::IsNew(double lastQuestScreenTime) const
{
    const double now = Now();
    return m_progress <= 0 && lastQuestScreenTime < m_startTime && m_startTime < now && now < m_finishTime;
}

std::string PlayerEvents::Quest::GetName() const
{
    const std::string key = "TEXT_Quest_" + m_defId, newer = key + "_V2";
    return Localization::Get(Localization::Exists(newer) ? newer : key);
}

std::shared_ptr<PlayerEvents::Quest> PlayerEvents::GetQuest(int id) const { return FindRow(m_quests, &Quest::m_id, id); }

std::vector<std::string> PlayerEvents::GetOpenQuestDefinitions() const
{
    std::vector<std::string> definitions;
    for (const auto& quest : m_quests)
        if (quest->m_finishTime > Now()) definitions.push_back(quest->m_defId);
    return definitions;
}

template <class F> double PlayerEvents::GetNextStart(F matches) const // the first in the server's order, which needs not be the earliest
{
    const double now = Now();
    for (const auto& quest : m_quests)
        if (quest->m_startTime >= now && matches(*quest)) return quest->m_startTime;
    return -1;
}

double PlayerEvents::GetNextQuestTime(const std::string& defId) const
{
    return GetNextStart([&](const Quest& quest) { return quest.m_defId == defId; });
}

double PlayerEvents::GetNextRareQuestTime() const
{
    return GetNextStart([](const Quest& quest) {
        const auto definition = QuestParams::Instance()->GetQuestDef(quest.m_defId);
        return definition && definition->m_rarity == QuestParams::QuestDefinition::eRarity::RARE;
    });
}

int PlayerEvents::GetNewQuestCount() const
{
    const double lastTime = GetLastQuestScreenTime();
    return int(std::ranges::count_if(m_quests, [&](const auto& quest) { return quest->IsNew(lastTime); }));
}

double PlayerEvents::GetLastQuestScreenTime() const { return PerPlayerPrefs::GetDouble(LAST_SCREEN_TIME); }
void PlayerEvents::UpdateQuestScreenTime() { PerPlayerPrefs::SetDouble(LAST_SCREEN_TIME, Now()); }
