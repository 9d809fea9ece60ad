/*
 * Lets a physical companion fly to a point above its owner, then removes the owner and finally the
 * companion's own object. The map provides the prefab, a frame spawns it for the entity, and the
 * steps that follow move it and later exchange its active marker for the released one.
 */
#include "model/vehicle/companion.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/objects/object_test.h"
#include "framework/scene/entity_behaviour.h"
#include "platform/physics/collider.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;

namespace {

using CompanionTest = BattleObjectsTest;

}  // namespace

TEST_F(CompanionTest, CompanionsFollowTheirOwnerUntilItIsRemoved) {
  map->Prefabs.Add(std::string(PrefabKeys::Companion), GameObject::Prefab("Drone", [](GameObject& drone) {
                     drone.AddComponent<EntityBehaviour>();
                     Ref<Rigidbody> body = drone.AddComponent<Rigidbody>();
                     body->UseGravity = false;
                     body->LinearDamping = body->AngularDamping = 2;
                     drone.AddComponent<SphereCollider>();
                     // Starts about 40 units away from the owner, so the distance check below
                     // fails unless the pull works.
                     drone.GetTransform()->SetPosition({0, 8, -40});
                   }));
  world.LevelGround();
  BattleVehicle owner = world.Add({});
  IEntity& companion = Make("Companion");
  companion.AddComponentOf<CompanionSettings>([](CompanionSettings& settings) {
    settings.Offset = {0, 4, 0};
    settings.MaxPullForce = 10;
    settings.PullGain = 1;
  });
  companion.AddComponentOf<OwnerReferenceComponent>(
      [&](auto& reference) { reference.OwnerEntity = owner.Vehicle->Share(); });
  world.Frame();
  // The body can be fetched after the first frame, when the prefab has been spawned.
  Rigidbody& body = *companion.GetComponentOf<RigidbodyComponent>().Rigidbody;
  world.Run(20);
  EXPECT_LT(Vector3::Distance(body.Position(), owner.Position() + Vector3(0, 4, 0)), 2);
  // An up vector with Y above 0.7 leans by less than about 46 degrees.
  EXPECT_GT(body.GetTransform()->Up().Y, 0.7f);
  EXPECT_TRUE(companion.HasComponentOf<CompanionActiveMarker>());

  world.Engine().DeleteEntity(*owner.Vehicle);
  world.Frame();
  world.FixedStep();
  EXPECT_TRUE(companion.HasComponentOf<CompanionReleasedMarker>());
  EXPECT_FALSE(companion.HasComponentOf<CompanionActiveMarker>());

  Object::Destroy(body.GetGameObject());  // a destroyed companion fades before the server removes it
  world.Frame();
  // The entity outlives its body here, so the step must cope with a destroyed rigidbody.
  EXPECT_NO_THROW(world.FixedStep());
}
