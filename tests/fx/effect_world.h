#pragma once

#include <gtest/gtest.h>

#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/firing/fire_events.h"
#include "framework/system.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "platform/core/testing.h"
#include "support/battle_world.h"

namespace test {

/// A battle with all effects.
class EffectWorld : public BattleWorld {
 public:
  EffectWorld() : BattleWorld(&InstallEffects) {}

  /// Adds a map. From then on, effects come from pools.
  game::IEntity& AddMap() {
    game::IEntity& map = Engine().CreateEntity("Map");
    root = platform::GameObject::Create("Map");
    map.AddComponentOf<game::SceneObjectComponent>([&](auto& scene) { scene.GameObject = root; });
    map.AddComponentOf<game::MapRootComponent>([&](auto& component) { component.Root = root; });
    return map;
  }
  const platform::Ref<platform::GameObject>& MapRoot() const { return root; }

  /// Creates an entity with this object as its model.
  game::IEntity& AddModel(const platform::Ref<platform::GameObject>& model) {
    game::IEntity& entity = Engine().CreateEntity("Object");
    entity.AddComponentOf<game::SceneObjectComponent>([&](auto& scene) { scene.GameObject = model; });
    return entity;
  }

  /// Creates a weapon without a vehicle. Its muzzle is at this position and points along the z axis.
  game::IEntity& AddWeapon(const platform::Vector3& muzzle = {}) {
    game::IEntity& weapon = Engine().CreateEntity("Weapon");
    weapon.AddOwnGroup<game::VehicleGroupComponent>();
    auto place = platform::GameObject::Create("Barrel")->Child("Muzzle")->GetTransform();
    place->SetPosition(muzzle);
    AddBehaviour<game::MuzzlePoints>(weapon).Points = {place};
    return weapon;
  }
  void Shoot(game::IEntity& weapon, const platform::Vector3& direction = platform::Vector3::Forward) {
    game::BarrelDirectionEvent shot;
    shot.Direction = direction;
    Engine().ScheduleEvent(shot, weapon);
  }

  /// Adds a behaviour of this class to an entity, as its prefab would.
  template <class T>
  T& AddBehaviour(game::IEntity& entity) {
    auto behaviour = platform::GameObject::Create("Part")->AddComponent<T>();
    entity.RemoveComponentIfPresent<T>();  // replaces the component of the prefab
    entity.AddComponent(behaviour);
    return *behaviour;
  }

 private:
  static void InstallEffects(game::IEngineService& engine) {
    // The systems that `BattleWorld` has already installed.
    static const std::set<std::string_view> ofEveryBattle{
        "ModelSpawnSystem", "MountedPartSystem", "EffectSpawnSystem",     "DistanceCheckSystem",
        "TrackMarkSystem",  "TrackVisualSystem", "TrackWheelsSetupSystem"};
    for (const game::Installers::Entry& entry : game::Installers::ListOf("EffectsInstaller.Install")) {
      if (!ofEveryBattle.contains(entry.Name)) entry.Install(engine);
    }
    for (std::string_view list : {"GameSceneSetup.RegisterTemplates", "GameSceneSetup.RegisterSystems"}) {
      game::Installers::Run(list, engine);
    }
  }

  platform::Ref<platform::GameObject> root;
};

/// Returns all objects with this name. By default, only active objects.
inline std::vector<platform::Ref<platform::GameObject>> Named(std::string_view name, bool activeOnly = true) {
  std::vector<platform::Ref<platform::GameObject>> found;
  for (auto& place : platform::Object::FindObjectsOfType<platform::Transform>(!activeOnly)) {
    if (place->Name() == name) found.push_back(place->GetGameObject());
  }
  return found;
}

}  // namespace test
