#pragma once
// A hero in a battle, with the car that it drives. In raids and wars the other side's heroes are such actors too.
#include "battle/actors/ActorHealth.h"
#include "battle/actors/BattleActor.h"
#include "engine/core/Vectors.h"

namespace engine {
class Graph;
}

class PlayerHeroActor : public engine::Component, public IPostSpawnHandler, public IDamageHandler {
public:
    enum class eCharacterType { VEHICLE, CHARACTER };

    const engine::Ref<Actor>& GetActor() const { return m_actor; }
    ActorHealth& Health() const { return *m_health; }
    const engine::Ref<BattleActor>& GetBattleActor() const { return m_battleActor; }
    eElement Color() const { return m_battleActor->Color(); }

    void InitData();
    void SetActivateCharacterType(eCharacterType type);
    eCharacterType ActiveCharacterType() const { return m_activeCharacterType; }
    engine::Ref<engine::SceneObject> ActiveRoot() const;
    const engine::Ref<engine::SceneObject>& VehicleRoot() const { return m_vehicleRoot; } // above its car
    void HideModel();
    engine::Vector3 GetSpecialAttackOffset() const;

    void OnSpawn(Actor& actor, ActorSpawnPoint* spawnPoint) override;
    void OnDamaged(ActorHealth& health, float amount, eHitType hitType) override;
    void Awake() override;

private:
    engine::Ref<engine::Graph> CreateModel(const std::string& templatePath, const std::string& fallbackPath, engine::SceneObject& root);

    engine::Vector3 m_vehicleSpecialOffset, m_characterSpecialOffset; // of the camera that shows its special
    engine::Ref<Actor> m_actor;
    engine::Ref<ActorHealth> m_health;
    engine::Ref<BattleActor> m_battleActor;
    engine::Ref<engine::SceneObject> m_vehicleRoot, m_characterRoot;
    eCharacterType m_activeCharacterType = eCharacterType::VEHICLE;
    engine::Ref<ActorSpawnPoint> m_spawnPoint;
    engine::Ref<engine::Graph> m_vehicleFSM;
    static const bool g_described;
};
ENUM_NAMES(PlayerHeroActor::eCharacterType, VEHICLE, CHARACTER)
