/*
 * Gives tests of battle objects a world whose map holds a prefab for each of five keys, and a log
 * of the entities that were activated. The constructor empties the log, fills the library and then
 * hangs it on a map entity. Tests add entities with Make, run frames on the world and read what
 * was spawned through RootOf.
 */
#pragma once

#include <gtest/gtest.h>

#include "battle/weapons/firing/module_activation.h"
#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/trigger_contacts.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "model/vehicle/model_objects.h"
#include "platform/physics/collider.h"
#include "support/battle_world.h"

namespace game {

/// Keeps the entities that were activated.
struct ActivationLogSystem : EntityLookup {
  ActivationLogSystem() { On<&ActivationLogSystem::Note>(); }
  void Note(ActivationSignal&, Node& node) { Activated.push_back(node.Entity->Id()); }
  // Static, so a test can read it without the system at hand. It outlives a test, which is why the
  // fixture clears it first.
  static inline std::vector<EntityId> Activated;
};

inline Ref<GameObject> ObjectPrefab(std::string_view key) {
  return GameObject::Prefab(std::string(key), [](GameObject& object) {
    object.AddComponent<EntityBehaviour>();
    object.Child("Area", [](GameObject& area) {
      // The three factors differ, so a mixed-up axis changes the result.
      area.GetTransform()->SetLocalScale({2, 3, 7});
      area.AddComponent<AreaMarker>();
      area.AddComponent<AreaMarkerVisual>();
    });
    object.Child("Trigger", [](GameObject& trigger) {
      trigger.Layer = 14;
      Ref<BoxCollider> box = trigger.AddComponent<BoxCollider>();
      box->Size = Vector3(2, 2, 2);
      box->IsTrigger = true;
      trigger.AddComponent<AbilityContactRelay>();
    });
  });
}

/// A map with the prefabs of battle objects.
class BattleObjectsTest : public testing::Test {
 protected:
  BattleObjectsTest() {
    ActivationLogSystem::Activated.clear();
    map = GameObject::Create("Map")->AddComponent<PrefabLibraryComponent>();
    for (std::string_view key : {PrefabKeys::Mine, PrefabKeys::MineVariant, PrefabKeys::MineStyle, PrefabKeys::Beacon,
                                 PrefabKeys::BeaconVariant}) {
      map->Prefabs.Add(std::string(key), ObjectPrefab(key));
    }
    Make("Map").AddComponent(map);
  }

  IEntity& Make(std::string_view name) { return world.Engine().CreateEntity(name); }
  // Reads SpawnedRootComponent, so the object must have been spawned by a frame before this call.
  static Ref<GameObject> RootOf(IEntity& entity) { return entity.GetComponentOf<SpawnedRootComponent>().Root; }

  // Built before the constructor body runs, so the world is ready when the body creates game
  // objects and entities.
  test::BattleWorld world{[](IEngineService& engine) { engine.RegisterSystem<ActivationLogSystem>(); }};
  Ref<PrefabLibraryComponent> map;
};

template <class T>
auto SetText(std::string T::* field, std::string_view text) {
  // Keeps a view of the text, not a copy: the characters must live until the returned function has
  // run.
  return [=](T& component) { component.*field = text; };
}

}  // namespace game
