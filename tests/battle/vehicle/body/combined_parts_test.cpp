/*
 * Checks how scene objects of extra parts, turrets and guns follow the entities they belong to.
 * The tests create entities in a battle world, delete or extend them, run frames and then look at
 * the scene objects through references taken earlier. Destruction shows up after a frame, whereas
 * attachment to the vehicle is expected at once.
 */
#include "battle/vehicle/body/combined_parts.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/world/objects/object_test.h"
#include "model/groups.h"
#include "model/scenes/scene_request.h"
#include "model/vehicle/model_objects.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;

namespace {

using CombinedPartsTest = BattleObjectsTest;

}  // namespace

TEST_F(CombinedPartsTest, ExtraPartsAreAttachedToTheirVehicle) {
  world.LevelGround();
  BattleVehicle vehicle = world.Add({});
  std::vector<Ref<GameObject>> parts;
  for (int i = 0; i < 2; ++i) {
    IEntity& part = Make("Extra part");
    part.JoinGroup<VehicleGroupComponent>(*vehicle.Vehicle);
    part.AddComponentOf<ExtraPartComponent>(SetText(&ExtraPartComponent::Name, "PracticeTurretView"));
    parts.push_back(part.GetComponentOf<PartInstanceComponent>().Instance);
    EXPECT_EQ(parts[i]->GetTransform()->Parent(), vehicle.Body().GetTransform());
    // Only the second part loses its entity, so the first one proves that the vehicle's other
    // parts are left alone.
    if (i == 1) world.Engine().DeleteEntity(part);
  }
  world.Frame();
  EXPECT_TRUE(parts[0]);
  EXPECT_FALSE(parts[1]);
}

TEST_F(CombinedPartsTest, ObjectsOfAKeptVehicleOutliveItsEntities) {
  world.LevelGround();
  Make("Map").AddComponentOf<MapRootComponent>([](auto& scene) { scene.Root = GameObject::Create("Scene"); });
  for (bool isKept : {false, true}) {
    BattleVehicle vehicle = world.Add({});
    if (isKept) vehicle.Vehicle->AddComponentOf<KeepPartsMarker>();
    // The references must be taken before the entities are deleted, because the components that
    // lead to the objects go with them.
    const Ref<GameObject> hull = vehicle.Vehicle->GetComponentOf<SceneObjectComponent>().GameObject,
                          turret = vehicle.Turret();
    world.Engine().DeleteEntity(*vehicle.Weapon);
    world.Engine().DeleteEntity(*vehicle.Vehicle);
    world.Frame();
    EXPECT_EQ(static_cast<bool>(hull), isKept);
    EXPECT_EQ(static_cast<bool>(turret), isKept);
  }
}

TEST_F(CombinedPartsTest, AllGunsAreMountedWhenTheVehicleAppears) {
  world.LevelGround();
  // The second gun is added while the vehicle is being made, next to the one it has anyway. The
  // third comes after the parts are shown, so both ways of mounting are covered.
  BattleVehicle vehicle = world.Add({.Extras = [&](IEntity& made) { world.AddGun(made); }});
  ASSERT_TRUE(vehicle.Vehicle->HasComponentOf<PartsShownMarker>());
  world.AddGun(*vehicle.Vehicle);  // a third gun
  world.Run(0.5f);
  std::vector<IEntity*> members = vehicle.Vehicle->GetComponentOf<VehicleGroupComponent>().Members.ToList();
  int guns = 0;
  for (IEntity* member : members) {
    // The group also has members without weapon parts, which must not count towards the three
    // guns.
    if (!member->HasComponentOf<WeaponPartsComponent>()) continue;
    Ref<GameObject> gun = member->GetComponentOf<SceneObjectComponent>().GameObject;
    EXPECT_TRUE(gun->ActiveInHierarchy());
    EXPECT_EQ(gun->GetComponentInParent<Rigidbody>().Pointer(), &vehicle.Body());
    ++guns;
  }
  EXPECT_EQ(guns, 3);
}
