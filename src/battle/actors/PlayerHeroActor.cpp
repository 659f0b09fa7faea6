#include "battle/actors/PlayerHeroActor.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorSpawnPoint.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3StageControl.h"
#include "engine/core/Describe.h"
#include "engine/core/Layers.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "player/roster/RosterCar.h"
#include "player/roster/RosterHero.h"
#include "ui/dd/Variables.h"
#include "ui/textures/TextureManager.h"

using engine::Ref;
using engine::SceneObject;
using engine::World;
using engine::Layers::Find;

void PlayerHeroActor::Awake()
{
    m_vehicleRoot = Owner().Find("ModelRoot");
    m_characterRoot = Owner().Find("CharacterRoot");
}

void PlayerHeroActor::OnSpawn(Actor& actor, ActorSpawnPoint* spawnPoint)
{
    m_actor = &actor;
    m_health = actor.Health;
    m_spawnPoint = spawnPoint;
    m_battleActor = actor.Get<BattleActor>();
    m_health->RegisterDamagable(*this);
    m_battleActor->RegisterPostInitCallback({this, &PlayerHeroActor::InitData});
}

void PlayerHeroActor::InitData()
{
    const auto& data = dynamic_cast<const BattleHeroData&>(*m_battleActor->Data());
    const HeroDefinition& definition = *data.HeroDef;
    const auto stage = M3StageControl::Instance();
    if (!stage || stage->m_spawnPlayerVehicles) {
        m_vehicleFSM = CreateModel(data.Hero->GetAssetBundle(data.Car.get()), "Actors/HeroVehicles/DefaultVehicle", *m_vehicleRoot);
        m_vehicleRoot->SetActive(true);
        if (const auto dd = m_vehicleRoot->GetBelow<ZT::Variables>(true)) dd->SetVariable("livery", definition.m_id);
    }
    if (!definition.m_characterTemplate.empty()) m_characterRoot->SetActive(false);
    SetActivateCharacterType(eCharacterType::VEHICLE);
    if (const auto textures = TextureManager::Instance()) textures->Load("HerosCropped/" + definition.m_id); // his portrait is shown soon
    if (m_actor->ActorType() != eActorType::ENEMY) return;
    ZT::SceneObjectUtils::ReplaceLayersRecursive(Owner(), Find("PlayerHeroes"), Find("Enemy"));
    const Ref<EnemyActor> enemy = GetBelow<EnemyActor>(true); // sleeps while the hero is the player's
    if (!enemy || enemy->GetActor()) return;
    enemy->Owner().SetActive(true);
    enemy->OnSpawn(*m_actor, m_spawnPoint);
}

Ref<engine::Graph> PlayerHeroActor::CreateModel(const std::string& templatePath, const std::string& fallbackPath, SceneObject& root)
{
    World& world = World::Current();
    SceneObject* original = world.FindTemplate(templatePath);
    ZT::Assert::TestFormat(original, this, "Couldn't find {}", templatePath);
    if (!original) {
        Debug::LogErrorFormat("{} is shown instead of {}", fallbackPath, templatePath);
        original = world.FindTemplate(fallbackPath);
        if (!original) return {};
    }
    return world.Instantiate(*original, &root).GetAbove<engine::Graph>();
}

void PlayerHeroActor::SetActivateCharacterType(eCharacterType type)
{
    m_activeCharacterType = type;
    if (type == eCharacterType::CHARACTER) {
        Debug::LogError("Character models are not enabled on heroes!");
        return;
    }
    m_actor->ControlFSM = m_vehicleFSM;
    m_characterRoot->SetActive(false);
    engine::Transform& model = m_vehicleRoot->GetTransform(); // the actor goes where it stands
    const engine::Vector3 position = model.Position();
    GetTransform().SetRotation(model.Rotation());
    GetTransform().SetPosition(position);
    model.SetLocalPosition({});
    model.SetLocalRotation({});
}

Ref<SceneObject> PlayerHeroActor::ActiveRoot() const
{
    return m_activeCharacterType == eCharacterType::CHARACTER ? m_characterRoot : m_vehicleRoot;
}

void PlayerHeroActor::HideModel()
{
    m_vehicleRoot->SetActive(false);
    m_characterRoot->SetActive(false);
}

engine::Vector3 PlayerHeroActor::GetSpecialAttackOffset() const
{
    return m_activeCharacterType == eCharacterType::CHARACTER ? m_characterSpecialOffset : m_vehicleSpecialOffset;
}

void PlayerHeroActor::OnDamaged(ActorHealth& health, float, eHitType)
{
    if (m_actor->ActorType() == eActorType::PLAYER) Owner().SetActive(health.IsAlive());
}

const bool PlayerHeroActor::g_described = engine::Describe<PlayerHeroActor>("PlayerHeroActor")
                                              .Set<&PlayerHeroActor::m_vehicleSpecialOffset>("vehicle_special_offset")
                                              .Set<&PlayerHeroActor::m_characterSpecialOffset>("character_special_offset");
