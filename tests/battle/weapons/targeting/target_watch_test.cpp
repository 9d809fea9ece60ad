/*
 * Checks that a guard raises its alert when a vehicle stands in its line of fire and ends it when
 * the vehicle is gone. The guard is put together by hand from a model and an entity, and the test
 * then steps time to just before and just after a check is due.
 */
#include "battle/weapons/targeting/target_watch.h"

#include "battle/vehicle/body/vehicle_body.h"
#include "battle/vehicle/turret/muzzle_points.h"
#include "battle/weapons/weapon_test.h"
#include "framework/scene/entity_behaviour.h"
#include "model/vehicle/model_objects.h"
#include "ui/animation/animator_switches.h"

using namespace game;
using test::BattleVehicle;

namespace {

using TargetWatchTest = WeaponTest<>;

}  // namespace

TEST_F(TargetWatchTest, RaisesTheAlertWhenATargetIsInItsLineOfFire) {
  Ref<GameObject> model = GameObject::Create("Guard", [](GameObject& guard) {
    guard.GetTransform()->SetPosition({0, 1, 0});
    guard.Child("Body", [&](GameObject& body) {
      body.AddComponent<EntityBehaviour>();
      body.AddComponent<WatcherBody>();
      body.AddComponent<Animator>();
      body.AddComponent<AnimatorTriggerPair>();
      body.AddComponent<MuzzlePoints>()->Points = {body.Child("Muzzle")->GetTransform()};
    });
  });
  IEntity& guard = world.Engine().CreateEntity("Guard");
  Give<BarrelShotSettings>(&guard, [](auto& aim) { aim.Range = 30; });
  Give<WatchTiming>(&guard, [](auto& timing) { timing.LastCheckTime = Time::TimeSinceLevelLoad(); });
  Give<SceneObjectComponent>(&guard, [&](auto& object) { object.GameObject = model; });
  BattleVehicle tank = world.Add({.Position = {0, 0, 12}});
  // The interval is counted from here, after the tank has been added. A run of 0.9 s ends before
  // the check, and 0.9 + 0.2 = 1.1 s is past it, which places the interval at about a second.
  guard.GetComponentOf<WatchTiming>().LastCheckTime = Time::TimeSinceLevelLoad();
  world.Run(0.9f);
  EXPECT_FALSE(guard.HasComponentOf<AlertStateA>());
  world.Run(0.2f);
  EXPECT_TRUE(guard.HasComponentOf<AlertStateA>());
  EXPECT_TRUE(guard.HasComponentOf<AlertStateB>());
  tank.Body().SetPosition({20, 0, 12});
  // The tank is now far to the side, but the guard notices at its next check, so the run has to
  // cover a whole interval.
  world.Run(1.1f);
  EXPECT_FALSE(guard.HasComponentOf<AlertStateA>());
}
