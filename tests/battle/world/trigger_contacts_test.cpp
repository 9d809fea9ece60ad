/*
 * Checks that a trigger bound to an entity reports a visitor only if the visitor leads to an
 * entity too. A stone, an object with an attached entity and a whole vehicle meet the trigger in
 * turn, with physics steps in between, and VisitLogSystem counts the events that arrive.
 */
#include "battle/world/trigger_contacts.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_colliders.h"
#include "extras/battle/weapons/firing/shot_counter.h"
#include "extras/ui/text/duration_text.h"
#include "framework/scene/entity_behaviour.h"
#include "framework/system.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

namespace {

struct VisitLogSystem : EntityLookup {
  struct TriggerNode : Node {
    // This component and ShotCounter below serve as mere labels: an event is counted only if the
    // trigger's entity has the one and the visitor's entity has the other.
    Has<DurationText> Text;
  };
  struct VisitorNode : Node {
    Has<ShotCounter> Counter;
  };
  VisitLogSystem() {
    On<&VisitLogSystem::Entered>();
    // The count is static and would otherwise start with the visits of an earlier world.
    Visits = 0;
  }
  void Entered(TriggerEnteredEvent&, TriggerNode&, VisitorNode&) { ++Visits; }
  static inline int Visits;
};

}  // namespace

TEST(TriggerContacts, TriggersOfTheMapReportWhatEnters) {
  BattleWorld world([](IEngineService& engine) { engine.RegisterSystem<VisitLogSystem>(); });
  IEntity& place = world.Engine().CreateEntity("Thing");
  place.AddComponentOf<DurationText>();
  IEntity& visitor = world.Engine().CreateEntity("Thing");
  visitor.AddComponentOf<ShotCounter>();
  Ref<TriggerRelay> relay = GameObject::Create("Gate", [](GameObject& gate) {
                              gate.AddComponent<BoxCollider>()->IsTrigger = true;
                              gate.AddComponent<TriggerRelay>();
                            })->GetComponent<TriggerRelay>();
  // Tells the relay which entity it speaks for, before the first physics step can bring a contact.
  relay->Bind(place);
  GameObject::Create("Stone", [](GameObject& stone) {
    stone.AddComponent<SphereCollider>();
    stone.AddComponent<Rigidbody>();
  });
  world.FixedStep();
  EXPECT_EQ(VisitLogSystem::Visits, 0) << "a stone is no vehicle";
  Ref<GameObject> object = GameObject::Create("Visitor", [](GameObject& object) {
    object.AddComponent<SphereCollider>();
    object.AddComponent<Rigidbody>();
    object.AddComponent<EntityBehaviour>();
  });
  // The entity is attached before the physics step, so it can be found when the contact is
  // reported.
  object->GetComponent<EntityBehaviour>()->AttachEntity(visitor);
  world.FixedStep();
  EXPECT_EQ(VisitLogSystem::Visits, 1);
  const BattleVehicle vehicle = world.Add({.Position = {50, 0, 0}});
  vehicle.Vehicle->AddComponentOf<ShotCounter>();
  // Layers decide which colliders can meet, so the gate takes the layer of the vehicle's main
  // collider before it is moved there.
  relay->GetGameObject()->Layer =
      vehicle.Vehicle->GetComponentOf<BodyCollidersComponent>().MainPartCollider->GetGameObject()->Layer;
  relay->GetTransform()->SetPosition(vehicle.Position() + Vector3::Up);
  world.Run(0.1f);
  // One vehicle may cause more than one contact, so this asks only for a rise from 1.
  EXPECT_GE(VisitLogSystem::Visits, 2) << "vehicles are known by their link";
}
