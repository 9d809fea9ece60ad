/*
 * Checks how a vehicle's body is assembled, kept in place and destroyed. The first test compares
 * mass, inertia, hierarchy and ray positions with worked values. The others replace the map under
 * standing vehicles and delete an entity before its body has been created. Most effects need at
 * least one frame to show.
 */
#include "battle/vehicle/body/vehicle_body.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/combined_parts.h"
#include "battle/vehicle/contacts/entity_link.h"
#include "battle/vehicle/driving/track.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "model/battle/battle.h"
#include "model/scenes/scene_request.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;
using test::BattleWorld;

TEST(VehicleBody, CombinesBodyModelAndTurret) {
  BattleWorld world;
  world.LevelGround();
  BattleVehicle vehicle = world.Add({.Position = {5, 0, 7}, .Heading = 90});
  const Rigidbody& body = vehicle.Body();
  EXPECT_EQ(body.Mass(), 2000);
  EXPECT_EQ(body.CenterOfMass(), Vector3(0, 0.8f, 0));
  // Inertia of a box of 3 x 1.6 x 5 metres.
  EXPECT_NEAR(body.InertiaTensor().X, 2000 / 12.0f * (1.6f * 1.6f + 25), 0.01f);
  // Turning about the vertical axis involves width and length: 2000 / 12 * (3 * 3 + 5 * 5) is
  // about 5667.
  EXPECT_NEAR(body.InertiaTensor().Y, 2000 / 12.0f * (9 + 25), 0.01f);
  EXPECT_NEAR((vehicle.Position() - Vector3(5, 0, 7)).Magnitude(), 0, 0.01f);

  Ref<GameObject> root = vehicle.Vehicle->GetComponentOf<CombinedPartsComponent>().Root;
  EXPECT_TRUE(vehicle.Turret()->GetTransform()->IsChildOf(body.GetTransform()));
  EXPECT_TRUE(body.GetTransform()->IsChildOf(root->GetTransform()));
  EXPECT_TRUE(root->ActiveInHierarchy() && vehicle.Turret()->ActiveInHierarchy());
  EXPECT_EQ(vehicle.Turret()->GetTransform()->Position(), Vector3(5, 1.6f, 7));
  // A heading of 90 degrees points the vehicle along X, so the muzzle lies 4 m further along X
  // than the body at 5, with Z unchanged at 7.
  EXPECT_EQ(vehicle.Weapon->GetComponentOf<MuzzlePoints>().Current()->Position(), Vector3(9, 1.9f, 7));
  EXPECT_EQ(body.GetComponent<EntityLink>()->Entity.get(), vehicle.Vehicle);

  auto& tracks = vehicle.Vehicle->GetComponentOf<TracksComponent>();
  for (int i = 0; i < 5; ++i) {
    // The five rays of a track are 1 m apart from front to back, with Z running from 2 down to -2.
    EXPECT_EQ(tracks.Left.Rays[i].LocalOrigin, Vector3(-1.2f, 1, 2.0f - i));
    EXPECT_EQ(tracks.Right.Rays[i].LocalOrigin, Vector3(1.2f, 1, 2.0f - i));
  }

  world.Engine().DeleteEntity(*vehicle.Vehicle);
  world.Frame();
  EXPECT_FALSE(root);
}

TEST(VehicleBody, VehiclesStayInTheirPlacesUntilTheNextMapIsLoaded) {
  BattleWorld world;
  world.Engine().CreateEntity("Battle").AddComponentOf<BattleComponent>();
  const auto loadMap = [&]() -> IEntity& {
    IEntity& map = world.Engine().CreateEntity("Map");
    // The slab is 2 m thick and its middle is at -1, so its top lies at height 0, where the
    // vehicles stand.
    map.AddComponentOf<MapRootComponent>([&](auto& scene) { scene.Root = world.Ground({0, -1, 0}, {400, 2, 400}); });
    return map;
  };
  IEntity& first = loadMap();
  const BattleVehicle vehicle = world.Add({});
  // From here until the second map there is no ground. Bodies left to gravity for those three
  // seconds would fall more than 40 m and miss the new ground.
  Object::Destroy(first.GetComponentOf<MapRootComponent>().Root);
  world.Engine().DeleteEntity(first);
  // This vehicle appears while no map exists, so it must wait for the next one just like the older
  // vehicle.
  const BattleVehicle newVehicle = world.Add({.Position = {10, 0, 0}});
  world.Run(3);
  loadMap();
  world.Run(2);
  for (const BattleVehicle& each : {vehicle, newVehicle}) {
    EXPECT_NEAR(each.Position().Y, 0, 0.1f);
    EXPECT_FALSE(each.Body().IsKinematic);
  }
}

TEST(VehicleBody, ABodyThatCannotDriveIsDestroyedWithItsEntity) {
  BattleWorld world;
  const Ref<GameObject> prefab =
      GameObject::Prefab("Bunker", [](GameObject& bunker) { bunker.AddComponent<BoxCollider>(); });
  const auto share = [&]() -> IEntity& {
    IEntity& entity = world.Engine().CreateEntity("Bunker");
    entity.AddComponentOf<BodyPrefabComponent>([&](auto& body) { body.Asset = prefab; });
    return entity;
  };
  IEntity& kept = share();
  world.Engine().DeleteEntity(share());  // before its body is created
  world.Run(0.5f);
  EXPECT_TRUE(kept.GetComponentOf<BodyObjectComponent>().GameObject);
  // A body created for the deleted entity would leave a second collider. No ground is added in
  // this test, as its collider would be counted too.
  EXPECT_EQ(Object::FindObjectsOfType<BoxCollider>().size(), 1u);
}
