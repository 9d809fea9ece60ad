/*
 * Fires vehicles' weapons and follows the pieces they throw out: their speed at the start, their
 * return after a delay, the limit on their number and their fall to the ground. The pieces are
 * found by the name of the prefab's copies. Quality levels and the distance to the camera decide
 * how many there are and whether a shot makes one.
 */
#include "fx/weapons/ejected_pieces.h"

#include "battle/camera/camera_component.h"
#include "battle/camera/distance_check.h"
#include "fx/effect_world.h"
#include "model/options/game_settings.h"
#include "platform/graphics/camera.h"

using namespace game;
using test::BattleVehicle;
using test::EffectWorld;
using test::Named;

namespace {

// Without gravity the speed after the shot can be compared exactly. The collider starts as a
// trigger and must be solid once ejected.
Ref<GameObject> Shell() {
  return GameObject::Prefab("Shell", [](GameObject& object) {
    object.AddComponent<Rigidbody>()->UseGravity = false;
    object.AddComponent<BoxCollider>()->IsTrigger = true;
    object.AddComponent<EjectedPiece>()->ReleaseDelay = 2;
  });
}
// Replaces the whole settings object, so nothing from an earlier test remains in it.
void SetLevels(int quality, int effects) {
  *GameSettings::Instance = std::make_shared<GameSettings>();
  (*GameSettings::Instance)->QualityLevelIndex = quality;
  (*GameSettings::Instance)->EffectLimitLevel = effects;
}

}  // namespace

TEST(EjectedPieces, InheritTheVehiclesVelocityAndReturnToTheirPool) {
  EffectWorld world;
  world.AddMap();
  world.LevelGround();
  BattleVehicle tank = world.Add({.IsOwn = true});
  EjectionPoint& point = world.AddBehaviour<EjectionPoint>(*tank.Weapon);
  point.Prefab = Shell();
  point.PushSpeed = 2;
  point.SpinSpeed = 3;
  point.GetTransform()->SetPosition(tank.Body().Position() + Vector3(0, 2, 1));
  tank.Body().SetVelocity({5, 0, 0});
  tank.Body().SetAngularVelocity({0, 1, 0});
  world.Shoot(*tank.Weapon);
  Ref<GameObject> shell = Named("Shell (copy)").at(0);
  // The point lies 1 ahead of the body, which turns at 1 around Y and so adds 1 along X to the 5
  // of the drive; the push adds 2 forwards. The spin is 1 + 3 = 4.
  EXPECT_EQ(shell->GetComponent<Rigidbody>()->Velocity(), Vector3(6, 0, 2));
  EXPECT_EQ(shell->GetComponent<Rigidbody>()->AngularVelocity(), Vector3(0, 4, 0));
  EXPECT_FALSE(shell->GetComponent<Collider>()->IsTrigger);
  world.Run(1.9f);
  EXPECT_TRUE(shell->ActiveSelf());
  world.Run(0.2f);
  EXPECT_FALSE(shell->ActiveSelf());
}

TEST(EjectedPieces, OldestPieceIsRemovedWhenThereAreTooMany) {
  EffectWorld world;
  SetLevels(0, 1);
  world.AddMap();
  world.LevelGround();
  BattleVehicle tank = world.Add({});
  world.AddBehaviour<EjectionPoint>(*tank.Weapon).Prefab = Shell();
  world.Shoot(*tank.Weapon);
  Ref<GameObject> first = Named("Shell (copy)").at(0);
  // With the shot before, this makes 30 pieces, which is the limit at these levels; the next shot
  // costs the oldest its place.
  for (int i = 0; i < 29; ++i) world.Shoot(*tank.Weapon);
  EXPECT_EQ(Named("Shell (copy)").size(), 30u);
  first->GetTransform()->SetPosition({0, 50, 0});
  world.Shoot(*tank.Weapon);
  EXPECT_EQ(Named("Shell (copy)").size(), 30u);
  EXPECT_FALSE(first->ActiveSelf());

  DistanceCheck& check = tank.Vehicle->GetComponentOf<DistanceCheck>();
  world.Engine().CreateEntity("Camera").AddComponentOf<CameraComponent>(
      [](auto& viewer) { viewer.Camera = GameObject::Create("Viewer")->AddComponent<Camera>(); });
  // At 40 from the camera the shot takes no piece, while at 20 the one put away first is used
  // again.
  check.Target->SetPosition({0, 0, 40});
  world.Shoot(*tank.Weapon);
  EXPECT_FALSE(first->ActiveSelf()) << "too far away to be seen: no piece is used again";
  check.Target->SetPosition({0, 0, 20});
  world.Shoot(*tank.Weapon);
  EXPECT_TRUE(first->ActiveSelf());
}

TEST(EjectedPieces, CartridgesOfTheGameLandOnTheGround) {
  for (int effects : {0, 2}) {
    EffectWorld world;
    SetLevels(0, effects);
    world.AddMap();
    world.LevelGround();
    world.Shoot(*world.Add({}).Weapon);
    Ref<GameObject> shell = Named("ShellCase (copy)").at(0);
    world.Run(2.5f);
    EXPECT_NEAR(shell->GetTransform()->Position().Y, 0.05f, 0.03f) << effects;
  }
}
