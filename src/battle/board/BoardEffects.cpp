#include "battle/board/BoardEffects.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"
#include "ui/motion/UILightningBolt.h"

using engine::CanvasGroup;
using engine::ClipPlayer;
using engine::Picture;
using engine::RectTransform;
using engine::Ref;
using engine::SceneObject;
using engine::World;

static constexpr float FADE_AFTER_HIT = 0.5f, MANA_TIME = 1; // seconds

void BoardEffects::PlaySound(std::string_view id) const
{
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound(id, true);
}

void BoardEffects::Start()
{
    for (size_t i = 0; i < m_looks.size(); ++i) {
        const Object look = m_looksRoot->Find(engine::EnumText(eElement(i)));
        const auto prepare = [&](ZT::SimpleSceneObjectPool& pool, std::string_view name, int count) {
            if (!look) return;
            pool.m_template = look->Find(name);
            pool.Init(m_area, count);
        };
        prepare(m_looks[i].m_shot, "Shot", 12);
        prepare(m_looks[i].m_break, "Break", 12);
        prepare(m_looks[i].m_orb, "Orb", 12);
        prepare(m_looks[i].m_blast, "Blast", 2);
    }
    m_bolt.m_template = m_looksRoot->Find("Bolt");
    m_bolt.Init(m_area, 12);
}

BoardEffects::Vector3 BoardEffects::OnCanvas(Vector2 place) const
{
    const Vector2 screen = Picture::Instance().Size();
    const auto canvas = m_area->GetAbove<engine::Canvas>();
    return RectTransform::Of(*m_area).ScreenToLocal(place * screen, canvas ? canvas->GetCamera() : nullptr).value_or(Vector2());
}

BoardEffects::Object BoardEffects::Show(ZT::SimpleSceneObjectPool& pool, Vector2 place)
{
    const Object effect = pool.GetFreeGO();
    if (!effect) return {};
    effect->GetTransform().SetLocalPosition(OnCanvas(place));
    effect->SetActive(true);
    return effect;
}

engine::Task BoardEffects::SwitchOff(Object effect, float seconds)
{
    co_await engine::Seconds(double(seconds));
    if (effect) effect->SetActive(false);
}

void BoardEffects::PlayMatch(int combo) const { PlaySound(fmt::format("match_{}", std::clamp(combo, 1, 8))); }

static void Tell(const SceneObject& effect, std::string_view variable, const engine::Value& value)
{
    if (const auto dd = effect.Get<ZT::Variables>()) dd->SetVariable(variable, value);
}
static void TellBuff(const Ref<SceneObject>& effect, Cell::eTileBuff buff) { Tell(*effect, "buff", buff); }

BoardEffects::Object BoardEffects::BreakTile(Vector2 place, eElement colour, Cell::eTileBuff buff)
{
    PlaySound("tile_break");
    Look& look = m_looks.at(size_t(colour));
    if (const Object splinters = Show(look.m_break, place)) StartTask(SwitchOff(splinters, 1));
    const Object shot = Show(look.m_shot, place);
    if (!shot) return shot;
    TellBuff(shot, buff);
    Tell(*shot, "state", "Anim");
    Tell(*shot, "color", colour);
    Tell(*shot, "trail_length", 0.f);
    return shot;
}

void BoardEffects::Shoot(Object projectile, Vector2 from, Vector2 target, float seconds, bool hits)
{
    PlaySound("tile_whoosh");
    if (projectile) StartTask(Fly(projectile, from, target, seconds, hits));
}

// Straight up to the height of the enemy. What flies is a child of the projectile that bends towards the enemy's middle.
engine::Task BoardEffects::Fly(Object projectile, Vector2 from, Vector2 target, float seconds, bool hits)
{
    const Vector3 start = OnCanvas(from), rampEnd = OnCanvas(from + Vector2(0, m_tileAttackRampDist)), end = OnCanvas({from.x, target.y});
    const float aside = OnCanvas(target).x - start.x;
    engine::Transform& place = projectile->GetTransform();
    const Object way = projectile->Find("Way"), hit = projectile->Find("Way/Hit");
    const engine::Ref<ClipPlayer> clips = projectile->Get<ClipPlayer>();
    CanvasGroup& group = projectile->GetOrAdd<CanvasGroup>();
    group.SetAlpha(1);
    if (hit) hit->SetActive(false);
    const double begin = World::Current().Time();
    bool isFlying = false;
    for (float t = 0; t < seconds; t = float(World::Current().Time() - begin)) {
        if (!isFlying && clips && !clips->IsPlaying()) isFlying = clips->Play("Fly");
        if (t == 0) Tell(*projectile, "state", "Bullet");
        if (t < m_tileAttackRampTime)
            place.SetLocalPosition(Lerp(start, rampEnd, m_tileAttackRamp.Evaluate(t / m_tileAttackRampTime)));
        else
            place.SetLocalPosition(Lerp(rampEnd, end, std::min((t - m_tileAttackRampTime) / (seconds - m_tileAttackRampTime), 1.f)));
        Tell(*projectile, "trail_length", (place.LocalPosition() - start).Length());
        if (way) way->GetTransform().SetLocalPosition({aside * m_bend.Evaluate(t / seconds), m_drop.Evaluate(t / seconds)});
        if (!hits) group.SetAlpha(std::min(2 - 2 * t / seconds, 1.f)); // it fades on the second half of its way
        co_await engine::NextFrame();
    }
    Tell(*projectile, "state", "");
    if (hits) {
        place.SetLocalPosition(end);
        if (hit) hit->SetActive(true);
        if (clips) {
            clips->Stop();
            clips->Play("Strike");
        }
        const double struck = World::Current().Time();
        for (float t = 0; t < FADE_AFTER_HIT; t = float(World::Current().Time() - struck)) {
            group.SetAlpha(1 - t / FADE_AFTER_HIT);
            co_await engine::NextFrame();
        }
    }
    projectile->SetActive(false);
}

void BoardEffects::SendMana(Vector2 from, float delay, eElement colour, Cell::eTileBuff buff)
{
    for (const auto& hero : m_heroWidgets)
        if (hero && hero->TileColor() == colour && !hero->IsDead()) StartTask(FlyToHero(from, hero, delay, colour, buff));
}

engine::Task BoardEffects::FlyToHero(Vector2 from, engine::Ref<IManaTarget> hero, float delay, eElement colour, Cell::eTileBuff buff)
{
    co_await engine::Seconds(double(delay));
    const Object orb = Show(m_looks.at(size_t(colour)).m_orb, from);
    if (!orb || !hero) co_return;
    TellBuff(orb, buff);
    const Vector3 start = OnCanvas(from), rampEnd = OnCanvas(from - Vector2(0, m_manaRampDist));
    const Vector3 end = OnCanvas(hero->GetRect().ViewportBounds().Centre());
    const double begin = World::Current().Time();
    for (float t = 0; t < MANA_TIME; t = float(World::Current().Time() - begin)) {
        orb->GetTransform().SetLocalPosition(t < m_manaRampTime ? Lerp(start, rampEnd, m_manaRamp.Evaluate(t / m_manaRampTime))
                                                                : Lerp(rampEnd, end, (t - m_manaRampTime) / (MANA_TIME - m_manaRampTime)));
        co_await engine::NextFrame();
    }
    orb->SetActive(false);
}

void BoardEffects::Blast(Vector2 place, eElement colour, float seconds)
{
    PlaySound("bomb");
    if (const Object blast = Show(m_looks.at(size_t(colour)).m_blast, place)) StartTask(SwitchOff(blast, seconds));
}

void BoardEffects::Bolt(Vector2 from, Vector2 to, float seconds)
{
    PlaySound("special");
    const Object bolt = Show(m_bolt, from);
    if (!bolt) return;
    if (const auto line = bolt->Get<UILightningBolt>()) {
        line->m_endPosition = Vector2(OnCanvas(to) - OnCanvas(from));
        line->Trigger();
    }
    StartTask(SwitchOff(bolt, seconds));
}

const bool BoardEffects::g_described = engine::Describe<BoardEffects>("BoardEffects")
                                           .Set<&BoardEffects::m_area>("area")
                                           .Set<&BoardEffects::m_looksRoot>("looks")
                                           .Set<&BoardEffects::m_tileAttackRamp>("attack_ramp")
                                           .Set<&BoardEffects::m_manaRamp>("mana_ramp")
                                           .Set<&BoardEffects::m_drop>("drop")
                                           .Set<&BoardEffects::m_bend>("bend")
                                           .Set<&BoardEffects::m_tileAttackRampTime>("attack_ramp_time")
                                           .Set<&BoardEffects::m_tileAttackRampDist>("attack_ramp_distance")
                                           .Set<&BoardEffects::m_manaRampTime>("mana_ramp_time")
                                           .Set<&BoardEffects::m_manaRampDist>("mana_ramp_distance");
