#include "battle/weapons/targeting/target_watch.h"

#include "battle/vehicle/vehicle_body.h"
#include "battle/weapons/body_pose_shot.h"
#include "battle/weapons/team_visuals.h"
#include "battle/weapons/weapon_test.h"
#include "framework/scene/entity_behaviour.h"
#include "model/battle/team.h"
#include "model/groups.h"
#include "model/vehicle/model_objects.h"
#include "platform/animation/testing.h"
#include "ui/animation/animator_switches.h"

using namespace game;
using test::BattleVehicle;

namespace {

using TargetWatchTest = WeaponTest<>;

}  // namespace

TEST_F(TargetWatchTest, RisesWhenSomebodyComesIntoItsLine) {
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
  guard.GetComponentOf<WatchTiming>().LastCheckTime = Time::TimeSinceLevelLoad();
  world.Run(0.9f);
  EXPECT_FALSE(guard.HasComponentOf<AlertStateA>());
  world.Run(0.2f);
  EXPECT_TRUE(guard.HasComponentOf<AlertStateA>());
  EXPECT_TRUE(guard.HasComponentOf<AlertStateB>());
  tank.Body().SetPosition({20, 0, 12});
  world.Run(1.1f);
  EXPECT_FALSE(guard.HasComponentOf<AlertStateA>());
}

TEST_F(TargetWatchTest, ShootsFromItsBodyAtAllEnemiesAround) {
  IEntity* shooter = world.Add({}).Vehicle;
  world.Add({.Position = {0, 0, 20}, .Side = 2});
  world.Add({.Position = {0, 0, -20}, .Side = 2});
  world.Add({.Position = {20, 0, 0}});
  world.Add({.Position = {0, 0, 80}, .Side = 2});
  Give<BodyPoseShotSettings>(shooter, [](auto& settings) { settings.Range = 40; });
  shooter->AddComponent(std::make_shared<RayTargeting>(*shooter));
  const TargetingData& data = Target(shooter);
  ASSERT_EQ(data.Results.size(), 2u);
  EXPECT_NEAR(data.Results[0]->AngleFromAxis, 0, 0.1f);
  EXPECT_NEAR(data.Results[1]->AngleFromAxis, Mathf::Pi, 0.1f);
  EXPECT_TRUE(data.Results[0]->HasTargetHits() && data.Results[1]->HasTargetHits());
}

TEST_F(TargetWatchTest, VehiclesWearTheColourOfTheirSide) {
  auto prefab = [](std::string name) {
    return GameObject::Prefab(name, [](GameObject& object) { object.AddComponent<EntityLink>(); });
  };
  for (auto [team, name] : {std::pair{1, "First"}, {2, "Second"}, {7, "Second"}}) {
    IEntity* vehicle = world.Add({}).Vehicle;
    Give<TeamComponent>(vehicle, [&](auto& side) { side.Team = team; });
    Ref<TeamVisualPrefabs> prefabs = GameObject::Create("Hull")->AddComponent<TeamVisualPrefabs>();
    prefabs->Main = {prefab("First"), prefab("Second")};
    prefabs->Child = {prefab("FirstChild"), prefab("SecondChild")};
    vehicle->AddComponent(prefabs);
    const TeamVisuals look = vehicle->GetComponentOf<TeamVisuals>();
    EXPECT_TRUE(look.Main->Name().starts_with(name)) << look.Main->Name();
    EXPECT_EQ(look.Main->GetComponent<EntityLink>()->OwnerEntity.get(), vehicle);
    EXPECT_EQ(look.Child->GetTransform()->Parent(), look.Main->GetTransform());
    vehicle->RemoveComponentOf<TeamVisualPrefabs>();
    world.Frame();
    EXPECT_FALSE(look.Main);
  }
}
