/*
 * Places objects by the ground beneath their given position and checks the spawned result: height,
 * tilt, marker size, and the activation when a vehicle of side 2 appears on one. The entities get
 * a prefab key and a position, in either order, and the tests then find the spawned object through
 * RootOf.
 */
#include <gtest/gtest.h>

#include "battle/world/objects/ground_point.h"
#include "battle/world/objects/keyed_spawning.h"
#include "battle/world/objects/object_test.h"
#include "model/groups.h"
#include "support/battle_world.h"

using namespace game;
using test::BattleVehicle;

namespace {

using GroundPlacementTest = BattleObjectsTest;

}  // namespace

TEST_F(GroundPlacementTest, ObjectsStandOnTheGroundAndExplodeUnderAVehicle) {
  world.Ground({0, 0, 0}, {60, 2, 60}, {0, 0, 20});  // a slope
  BattleVehicle owner = world.Add({.Position = {0, 1.1f, -10}});
  IEntity& mine = Make("Mine");
  mine.JoinGroup<VehicleGroupComponent>(*owner.Vehicle);
  mine.AddComponentOf<ObjectPositionComponent>([](auto& place) { place.Position = {0, 4, 5}; });
  mine.AddComponentOf<ObjectRadiusComponent>([](auto& area) { area.Radius = 1; });
  mine.AddComponentOf<PrefabKeyComponent>(SetText(&PrefabKeyComponent::Key, "mine"));
  world.Frame();

  Ref<Transform> place = RootOf(mine)->GetTransform();
  // The slope is a box 2 high, tilted by 20 degrees about its centre at the origin. Its upper face
  // is 1 away along the normal, which makes 1 / cos 20° = 1.064 straight up at x = 0.
  EXPECT_NEAR(place->Position().Y, 1 / std::cos(20 * Mathf::Deg2Rad), 0.001f);
  EXPECT_NEAR(Vector3::Angle(place->Up(), Vector3::Up), 20, 0.01f);
  Ref<AreaMarkerLink> link = RootOf(mine)->GetComponentInChildren<AreaMarkerLink>();
  EXPECT_EQ(link->Entity.get(), &mine);
  EXPECT_EQ(link->GetTransform()->LocalScale(), Vector3(6, 3, 6)) << "(1 + 0.5) * 2 * 2 wide and deep";

  // Asks for the ground at x = 20, which must not replace the point found at x = 0.
  GroundPointRequest again({20, 0, 0});
  mine.ScheduleEvent(again);
  EXPECT_NEAR(mine.GetComponentOf<GroundPointComponent>().Hit.Point.X, 0, 0.001f) << "the first request counts";

  EXPECT_TRUE(ActivationLogSystem::Activated.empty());
  // Stands at the x and z of the mine; the owner, 15 away, has set nothing off.
  world.Add({.Position = {0, 1.1f, 5}, .Side = 2});
  world.Run(0.1f);
  ASSERT_FALSE(ActivationLogSystem::Activated.empty());
  EXPECT_EQ(ActivationLogSystem::Activated.front(), mine.Id());

  // Fetched before the deletion, while the entity can still be asked for it; a reference to a
  // destroyed object tests as false.
  Ref<GameObject> root = RootOf(mine);
  world.Engine().DeleteEntity(mine);
  world.Frame();
  EXPECT_FALSE(root) << "it does not stay behind";
}

TEST_F(GroundPlacementTest, ObjectsAreCorrectlyPlacedWhenTheirPositionsArriveLate) {
  world.LevelGround();
  BattleVehicle owner = world.Add({.Position = {0, 1.1f, -10}});
  std::vector<IEntity*> mines;
  for (const char* name : {"Late", "Early"}) {
    IEntity& mine = *mines.emplace_back(&Make(name));
    mine.JoinGroup<VehicleGroupComponent>(*owner.Vehicle);
    mine.AddComponentOf<ObjectRadiusComponent>([](auto& area) { area.Radius = 1; });
    mine.AddComponentOf<PrefabKeyComponent>(SetText(&PrefabKeyComponent::Key, "mine"));
  }
  // Index 1 is the early one and gets its position a frame ahead of the other.
  for (int i : {1, 0}) {
    mines[i]->AddComponentOf<ObjectPositionComponent>([=](auto& place) { place.Position = {9.0f * i, 4, 5}; });
    world.Frame();
  }
  // Replacing the component moves this object from z = 5 to -5, and its root has to follow without
  // another frame.
  mines[0]->RemoveComponentOf<ObjectPositionComponent>();
  mines[0]->AddComponentOf<ObjectPositionComponent>([=](auto& place) { place.Position = {0, 4, -5}; });
  for (int i : {1, 0}) {
    Ref<Transform> root = RootOf(*mines[i])->GetTransform();
    EXPECT_LT(Vector3::Distance(root->Position(), {9.0f * i, 0, i ? 5.0f : -5.0f}), 0.001f);
    EXPECT_EQ(root->GetComponentInChildren<AreaMarker>()->GetTransform()->LocalScale(), Vector3(6, 3, 6));
  }
}

TEST_F(GroundPlacementTest, ObjectsStayInTheAirWithoutGround) {
  IEntity& beacon = Make("Beacon");
  beacon.AddComponentOf<ObjectPositionComponent>([](auto& place) { place.Position = {1, 2, 3}; });
  beacon.AddComponentOf<PrefabKeyComponent>(SetText(&PrefabKeyComponent::Key, "beacon"));
  world.Frame();
  EXPECT_EQ(RootOf(beacon)->GetTransform()->Position(), Vector3(1, 2, 3));
  // The component is there even without a hit, and the object keeps its given height of 2.
  EXPECT_FALSE(beacon.GetComponentOf<GroundPointComponent>().HasHit);
}
