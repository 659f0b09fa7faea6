#include "screens/base/quests/QuestSelectScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "gamedata/goals/QuestParams.h"
#include "mission/MissionController.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/scrolling/UIZoomImage.h"
#include "ui/shared/TopBar.h"

using engine::SceneObject, ZT::Localization, ZT::Variables;

static constexpr int FIRST_BUTTONS = 3;

// A photograph

void QuestButton::Init(std::shared_ptr<PlayerEvents::Quest> quest, bool isNew)
{
    m_quest = std::move(quest);
    Owner().SetActive(true);
    const auto definition = QuestParams::Instance()->GetQuestDef(m_quest->m_defId);
    Variables& dd = *Get<Variables>();
    dd.SetVariable("id", m_quest->m_defId);
    dd.SetVariable("name", m_quest->GetName());
    dd.SetVariable("rarity", definition->m_rarity);
    dd.SetVariable("type", definition->m_type);
    dd.SetVariable("is_completed", m_quest->m_progress >= int(definition->m_missions.size()));
    dd.SetVariable("start_time", m_quest->m_startTime);
    dd.SetVariable("finish_time", m_quest->m_finishTime);
    dd.SetVariable("is_new", isNew);
    dd.SetVariable("is_available", true);
    dd.SetVariable("has_started", ServerTime::GetCurrentTimeInSeconds() >= m_quest->m_startTime);
}

void QuestButton::OnSelect()
{
    const double wait = m_quest->m_startTime - ServerTime::GetCurrentTimeInSeconds();
    if (wait > 0) return engine::Notice::Show(Localization::Format("TEXT_QuestStartsIn", ZT::TimeString::FormatSecondsAsTime(wait)));
    MissionController::Instance()->DistrictIndex = m_quest->m_id;
    ZT::SendFlowEvent("ON_SELECT_QUEST");
}

void QuestButton::Hide() { Owner().SetActive(false); }

const bool QuestButton::g_described =
    engine::Describe<QuestButton>("QuestButton").On<&QuestButton::OnSelect>("OnSelect").Requires<Variables>();

// The map

void QuestSelectScreen::Awake()
{
    m_dd = Get<Variables>();
    m_zoom = GetBelow<UIZoomImage>(true);
    m_defaultButtonPool.Init(m_buttonLocations.at(0)->Owner().Parent(), FIRST_BUTTONS);
}

SceneObject& QuestSelectScreen::GetButton(const std::string& questId, const engine::Transform& place)
{
    const auto own = std::ranges::find(m_customButtons, questId, &QuestButtonType::m_questId);
    if (own == m_customButtons.end()) return *m_defaultButtonPool.GetFreeGO();
    if (!own->m_instance)
        own->m_instance =
            &engine::World::Current().Instantiate(*own->m_template, place.Position(), place.Rotation(), place.Owner().Parent());
    return *own->m_instance;
}

void QuestSelectScreen::OnTransitionInStarted()
{
    m_defaultButtonPool.ReturnAll();
    for (const QuestButtonType& button : m_customButtons)
        if (button.m_instance) button.m_instance->SetActive(false);
    if (m_zoom && m_dd->GetString("direction", "home") == "home") {
        m_zoom->ApplyScale({1, 1, 1});
        m_zoom->GetTransform().SetLocalPosition({});
    }

    const double now = ServerTime::GetCurrentTimeInSeconds();
    PlayerEvents& events = *PlayerData::GetEvents();
    const double lastVisit = events.GetLastQuestScreenTime();
    size_t shown = 0;
    for (const auto& quest : events.GetQuests()) {
        if (quest->m_finishTime <= now || shown == m_buttonLocations.size()) continue;
        const auto definition = QuestParams::Instance()->GetQuestDef(quest->m_defId);
        if (!definition || (now < quest->m_startTime && !definition->m_showEarly)) continue;
        const engine::Transform& place = *m_buttonLocations[shown++];
        SceneObject& button = GetButton(quest->m_defId, place);
        button.GetTransform().SetPosition(place.Position());
        button.GetTransform().SetRotation(place.Rotation());
        button.Get<QuestButton>()->Init(quest, quest->IsNew(lastVisit));
    }
    m_dd->SetVariable("num_quests", shown);
    events.UpdateQuestScreenTime();
    if (const auto bar = TopBar::Instance()) bar->SetBackAction([] { ZT::SendFlowEvent("ON_BACK"); });
}

void QuestSelectScreen::TestPreview()
{
    for (const auto& place : m_buttonLocations) engine::World::Current().Instantiate(*m_defaultButtonPool.m_template, &place->Owner());
}

void QuestSelectScreen::TestClear()
{
    for (const auto& place : m_buttonLocations)
        if (!place->Owner().Children().empty()) engine::World::Current().DestroyNow(*place->Owner().Children().front());
}

const bool QuestSelectScreen::QuestButtonType::g_described = engine::Describe<QuestButtonType>("QuestSelectScreen.QuestButtonType")
                                                                 .Set<&QuestButtonType::m_questId>("quest")
                                                                 .Set<&QuestButtonType::m_template>("template");
const bool QuestSelectScreen::g_described = engine::Describe<QuestSelectScreen>("QuestSelectScreen")
                                                .Set<&QuestSelectScreen::m_buttonLocations>("places")
                                                .Set<&QuestSelectScreen::m_customButtons>("own_button")
                                                .Set<&QuestSelectScreen::m_defaultButtonPool>("button")
                                                .On<&QuestSelectScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                                .On<&QuestSelectScreen::TestPreview>("TestPreview")
                                                .On<&QuestSelectScreen::TestClear>("TestClear")
                                                .Requires<Variables>();
