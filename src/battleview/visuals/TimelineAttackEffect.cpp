#include "battleview/visuals/TimelineAttackEffect.h"
#include "battle/actors/BattleActor.h"
#include "battleview/visuals/AttackVisualEffectPlayer.h"
#include "engine/core/Describe.h"
#include "engine/motion/TimelinePlayer.h"
#include "foundation/Debug.h"

void TimelineAttackEffect::Play(BattleActor* owner, const BattleActors& targets)
{
    m_source = owner;
    m_targets = targets;
    if (Owner().IsActive()) StartTask(Run());
}

engine::Task TimelineAttackEffect::Run()
{
    if (!m_director) m_director = Get<engine::TimelinePlayer>();
    if (!m_player) m_player = Get<AttackVisuals::AttackVisualEffectPlayer>();
    if (m_player) m_player->m_duration = m_player->m_autoDisableTimeOnceFinished = -1; // from now on the timeline tells of both
    m_director->Play();
    if (!m_director->GetTimeline()) {
        Debug::LogErrorFormat("The timeline player of {} has no timeline", Name());
        TargetContact();
        co_await engine::NextFrame();
    }
    co_await engine::Until([this] { return !m_director->IsPlaying(); });
    Owner().SetActive(false);
}

void TimelineAttackEffect::TargetContact()
{
    if (m_player) m_player->ReportContact(m_targets);
}

const bool TimelineAttackEffect::g_described = engine::Describe<TimelineAttackEffect>("TimelineAttackEffect");
