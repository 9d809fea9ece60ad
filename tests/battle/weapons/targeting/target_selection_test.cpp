#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/vehicle/driving/upright_check.h"
#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/hits/hit_weights.h"
#include "battle/weapons/targeting/line_of_sight.h"
#include "battle/weapons/targeting/target_exclusions.h"
#include "battle/weapons/weapon_test.h"

using namespace game;
using test::BattleVehicle;

namespace {

struct TargetSelectionTest : WeaponTest<TargetUpdateEvent> {
  TargetSelectionTest() {
    own = world.Add({.IsOwn = true});
    enemy = world.Add({.Position = {0, 0, 12}, .Side = 2});
    Give<BarrelShotSettings>(own.Weapon, [](auto& aim) { aim.Range = 50; });
    Give<TwoSidedFanSettings>(own.Weapon, [](auto& fan) { fan.FirstAngle = 6, fan.FirstCount = 3; });
  }
  void Select(float interval, bool selectsSurface = false) {
    Give<TargetSelectionSettings>(own.Weapon,
                                  [=](auto& s) { s.Interval = interval, s.SelectsSurface = selectsSurface; });
  }
  void Move(const Vector3& way) { enemy.Body().SetPosition(enemy.Position() + way); }
  bool HasTarget() const { return own.Weapon->HasComponentOf<CurrentTarget>(); }

  BattleVehicle own, enemy;
};

}  // namespace

TEST_F(TargetSelectionTest, TheBestRayHasTheWorthiestValidTargets) {
  TargetingData& data = TargetingEngine::Pools->TakeData();
  auto add = [&](float score, std::vector<float> weights, bool isValid = true) {
    RayTargetingResult& ray = TargetingEngine::Pools->TakeRay().Reset();
    ray.Score = score;
    for (int i = 0; i < static_cast<int>(weights.size()); ++i) {
      TargetHit& hit = TargetingEngine::Pools->TakeHit().Init(enemy.Vehicle->Share(), nullptr);
      hit.Weight = weights[i];
      hit.PierceIndex = i;
      hit.IsValid = isValid;
      ray.TargetHits.push_back(&hit);
    }
    data.Results.push_back(&ray);
  };
  IEntity& weapon = world.Engine().CreateEntity("Weapon");
  Give<PierceFalloff>(&weapon, [](auto& falloff) { falloff.Percent = 50; });
  add(100, {});
  add(100, {100}, false);
  add(0, {17.5f});
  add(0, {10, 10, 10});
  Send(&weapon, ResolveHitsEvent(data));
  EXPECT_EQ(data.Results[3]->Score, 17.5f) << "10 + 5 + 2.5";
  EXPECT_EQ(data.BestIndex, 2) << "of equal ones the first";

  data.Reset();
  add(1, {});
  add(2, {5}, false);
  Send(&weapon, ResolveHitsEvent(data));
  EXPECT_EQ(data.BestIndex, 0) << "nothing valid";
}

TEST_F(TargetSelectionTest, TellsOfATargetWhenItMovesAndForgetsItWhenItIsGone) {
  Select(0.3f);
  world.Run(0.5f);
  ASSERT_TRUE(HasTarget());
  EXPECT_EQ(own.Weapon->GetComponentOf<CurrentTarget>().Target->Entity.get(), enemy.Vehicle);
  EXPECT_TRUE(Heard<TargetUpdateEvent>::Events.empty());

  // The hit point is told in the space of what was hit.
  auto turnBy = [&](float degrees) {
    const Transform& gun = *own.Turret()->GetTransform();
    own.Weapon->GetComponentOf<TurretState>().Angle = degrees;
    world.Run(0.5f);
    return gun.LocalEulerAngles().Y;
  };
  turnBy(0.5f);
  EXPECT_TRUE(Heard<TargetUpdateEvent>::Events.empty()) << "0.1 m on 10 m";
  turnBy(3);
  EXPECT_FALSE(Heard<TargetUpdateEvent>::Events.empty()) << "0.5 m";

  Move({30, 0, 0});
  world.Run(0.3f);  // a weapon that lost its target is no error
  EXPECT_FALSE(HasTarget());
  Move({-30, 0, 0});
  world.Run(0.5f);
  EXPECT_TRUE(HasTarget());
}

TEST_F(TargetSelectionTest, SurfacesCountOnlyForWeaponsThatSelectThem) {
  Move({30, 0, 0});
  Block({0, 2, 10}, {10, 4, 1});
  Select(0.3f);
  world.Run(0.5f);
  EXPECT_FALSE(HasTarget());
  own.Weapon->RemoveComponentOf<TargetSelectionSettings>();
  Select(0.3f, true);
  world.Run(0.5f);
  ASSERT_TRUE(HasTarget());
  EXPECT_TRUE(own.Weapon->GetComponentOf<CurrentTarget>().Surface);
}

TEST_F(TargetSelectionTest, OnlyTargetsThatAskForItWeighMore) {
  BattleVehicle other = world.Add({.Position = {0, 0, 25}, .Side = 2});
  Give<TargetPriorityValue>(other.Vehicle, [](auto& priority) { priority.Value = 50; });
  Move({0, -0.9f, 0});  // the first rays pass above it to the other one
  enemy.Body().IsKinematic = true;
  std::map<const IEntity*, float> weights;
  for (const RayTargetingResult* ray : Target(own.Weapon).Results) {
    for (const TargetHit* hit : ray->TargetHits) weights[hit->Entity.get()] = hit->Weight;
  }
  ASSERT_EQ(weights.size(), 2u);
  EXPECT_EQ(weights[other.Vehicle] - weights[enemy.Vehicle], 50);
}

TEST_F(TargetSelectionTest, ThePreviousRayAndTargetKeepAnAdvantage) {
  auto& tracked = own.Weapon->GetComponentOf<TrackedResult>();
  const int best = Target(own.Weapon).BestIndex;
  EXPECT_EQ(tracked.BestIndex, best);
  EXPECT_GE(Target(own.Weapon).Best->Score, 10);
  tracked.BestIndex = 40;  // the pass before had more rays
  EXPECT_EQ(Target(own.Weapon).BestIndex, best);

  Give<CurrentTarget>(own.Weapon, [&](auto& target) { target.Target = HitSnapshot{.Entity = enemy.Vehicle->Share()}; });
  EXPECT_GE(Target(own.Weapon).Best->TargetHits[0]->Weight, 100);
  own.Weapon->RemoveComponentOf<CurrentTarget>();
  EXPECT_FALSE(tracked.BestIndex);
}

TEST_F(TargetSelectionTest, KnowsWhetherTheTargetIsInSight) {
  Give<LineOfSightSettings>(own.Weapon, [](auto&) {});
  auto check = [&] {
    LineOfSightCheckEvent event;
    world.Engine().NewEvent(event).Attach(own.Weapon).Attach(enemy.Vehicle).Schedule();
    return std::array{own.Weapon->HasComponentOf<TargetVisible>(), own.Weapon->HasComponentOf<TargetBlocked>(),
                      own.Weapon->HasComponentOf<BarrelObstructed>()};
  };
  EXPECT_EQ(check(), (std::array{true, false, false}));
  Ref<GameObject> post = Block({0, 1.9f, 3}, {0.1f, 0.05f, 0.1f});  // in the muzzle, above the line to the target
  EXPECT_EQ(check(), (std::array{false, false, true}));
  EXPECT_EQ(own.Weapon->GetComponentOf<BarrelObstructed>().HitObject, post);
  Block({0, 1.5f, 6}, {4, 3, 0.1f});
  EXPECT_EQ(check(), (std::array{false, true, false})) << "the wall counts more";

  auto& others = Give<LineOfSightSettings>(enemy.Weapon, [](auto&) {});
  EXPECT_EQ(others.TargetMask, GameLayerMasks[0]);
  EXPECT_TRUE(others.Ignore.empty());
  auto& settings = own.Weapon->GetComponentOf<LineOfSightSettings>();
  EXPECT_EQ(settings.TargetMask, GameLayerMasks[1]);
  EXPECT_EQ(settings.Ignore, own.Vehicle->GetComponentOf<BodyCollidersComponent>().AllPartObjects);
}

TEST_F(TargetSelectionTest, AutomaticWeaponsLockOnEnemiesOnly) {
  auto& settings = Give<AutoTargetingSettings>(own.Weapon, [](auto& s) { s.Period = 0.1f; });
  world.Run(0.3f);
  ASSERT_TRUE(own.Weapon->HasComponentOf<TargetLock>());
  EXPECT_EQ(own.Weapon->GetComponentOf<TargetLock>().Target.get(), enemy.Vehicle);
  settings.Period = 0;
  own.Weapon->RemoveComponentOf<TargetLock>();
  Give<TargetExclusions>(own.Weapon, [&](auto& excluded) { excluded.Entities.Add(enemy.Vehicle->Share()); });
  world.Run(0.3f);
  EXPECT_FALSE(own.Weapon->HasComponentOf<TargetLock>());

  own.Weapon->RemoveComponentOf<TargetExclusions>();
  world.Run(0.3f);
  EXPECT_TRUE(own.Weapon->HasComponentOf<TargetLock>());
  own.Weapon->RemoveComponentOf<AutoTargetingSettings>();
  enemy.Vehicle->RemoveComponentOf<TargetMarkerComponent>();
  world.Run(0.3f);
  EXPECT_FALSE(own.Weapon->HasComponentOf<TargetLock>()) << "no target any more, and nobody searches";
}

TEST_F(TargetSelectionTest, NoticesThatTheOwnVehicleLiesOnItsBack) {
  world.Run(1.1f);
  EXPECT_TRUE(own.Vehicle->GetComponentOf<UprightState>().Upright);
  own.Body().IsKinematic = true;
  own.Body().SetRotation(Quaternion::Euler(0, 0, 100));
  world.Run(1.1f);
  EXPECT_TRUE(own.Vehicle->HasComponentOf<TiltedSince>());
  own.Body().SetRotation(Quaternion::Identity);
  world.Run(1.1f);
  EXPECT_FALSE(own.Vehicle->HasComponentOf<TiltedSince>());
}
