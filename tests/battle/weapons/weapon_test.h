#pragma once

#include <gtest/gtest.h>

#include "battle/teams/hostility.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/weapons/targeting/ray_targeting.h"
#include "battle/weapons/weapon_settings.h"
#include "framework/engine/engine.h"
#include "model/vehicle/weapon_state.h"
#include "support/battle_world.h"

namespace game {

/// Keeps all events of a class, for any receiver.
template <class Event>
struct Heard : EntityLookup {
  Heard() {
    On<&Heard::Keep>();
    Events.clear();
  }
  void Keep(Event& event, NodeList<Node>) { Events.push_back(event); }

  static inline std::vector<Event> Events;
};

template <class T, class Fill>
T& Give(IEntity* entity, Fill fill) {
  return entity->AddComponentOf<T>(fill);
}

/// A battle on level ground that keeps the events of these classes.
template <class... Events>
class WeaponTest : public testing::Test {
 protected:
  WeaponTest() { world.LevelGround(); }

  template <class Event>
  void Send(IEntity* entity, Event&& event = {}) {
    world.Engine().ScheduleEvent(event, *entity);
  }
  /// Runs a complete targeting pass of a weapon.
  TargetingData& Target(IEntity* weapon) {
    TargetingData& data = TargetingEngine::Pools->TakeData();
    Send(weapon, TargetingRequestEvent(data));
    return data;
  }

  test::BattleWorld world{[](IEngineService& engine) { (engine.RegisterSystem<Heard<Events>>(), ...); }};
};

/// Creates a solid block that rays hit.
inline Ref<GameObject> Block(const Vector3& centre, const Vector3& size, int layer = 23) {
  return GameObject::Create("Block", [&](GameObject& block) {
    block.Layer = layer;
    block.GetTransform()->SetPosition(centre);
    block.AddComponent<BoxCollider>()->Size = size;
  });
}

/// Creates a fixed body that belongs to an entity.
template <class Link = EntityLink>
Ref<GameObject> LinkedBlock(IEntity& entity, const Vector3& centre, const Vector3& size) {
  Ref<GameObject> block = Block(centre, size, 18);
  block->AddComponent<Rigidbody>()->IsKinematic = true;
  block->AddComponent<Link>()->Bind(entity);
  return block;
}

}  // namespace game
