/*
 * Checks how a weapon picks its target, in three ways. One test fills a TargetingData by hand and
 * sends ResolveHitsEvent, so that scores can be worked out exactly. Three tests call Select and
 * let the world run for longer than the interval of 0.3, then look whether the weapon carries a
 * CurrentTarget. The remaining two call Target, which makes one complete pass at once, and read
 * rays and weights from the data it returns.
 */
#include "battle/weapons/targeting/target_selection.h"

#include <gtest/gtest.h>

#include "battle/vehicle/turret/turret.h"
#include "battle/vehicle/vehicle_state.h"
#include "battle/weapons/targeting/hit_weights.h"
#include "battle/weapons/targeting/target_test.h"
#include "battle/weapons/weapon_test.h"

using namespace game;
using test::BattleVehicle;

TEST_F(TargetSelectionTest, TheBestRayHasTheHighestScoreOfValidTargets) {
  TargetingData& data = TargetingEngine::Pools->TakeData();
  // Builds one ray from pooled parts. The weights stand in the order in which the ray meets its
  // targets, since their index becomes the PierceIndex.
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
  // With 50 percent, each hit counts half as much as the one before it. Three hits of 10 thus
  // reach the same sum as the single hit of 17.5, which is what brings about the tie between rays
  // 2 and 3.
  Give<PierceFalloff>(&weapon, [](auto& falloff) { falloff.Percent = 50; });
  // These two rays start with by far the highest score, but one has no hit and the other no valid
  // one, so neither may win.
  add(100, {});
  add(100, {100}, false);
  add(0, {17.5f});
  add(0, {10, 10, 10});
  Send(&weapon, ResolveHitsEvent(data));
  EXPECT_EQ(data.Results[3]->Score, 17.5f) << "10 + 5 + 2.5";
  EXPECT_EQ(data.BestIndex, 2) << "of equal ones the first";

  data.Reset();
  add(1, {});
  // This ray is ahead in score and in weight. The expected index 0 shows that without a valid hit
  // the choice does not go by score.
  add(2, {5}, false);
  Send(&weapon, ResolveHitsEvent(data));
  EXPECT_EQ(data.BestIndex, 0) << "nothing valid";
}

TEST_F(TargetSelectionTest, AnnouncesAMovedTargetAndDropsALostTarget) {
  Select(0.3f);
  world.Run(0.5f);
  ASSERT_TRUE(HasTarget());
  EXPECT_EQ(own.Weapon->GetComponentOf<CurrentTarget>().Target->Entity.get(), enemy.Vehicle);
  // Finding the first target is not announced as an update.
  EXPECT_TRUE(Heard<TargetUpdateEvent>::Events.empty());

  // The hit point is in the local space of the hit object, so the gun turns instead of the target.
  auto turnBy = [&](float degrees) {
    const Transform& gun = *own.Turret()->GetTransform();
    own.Weapon->GetComponentOf<TurretState>().Angle = degrees;
    world.Run(0.5f);
    return gun.LocalEulerAngles().Y;
  };
  // At 10 m, half a degree shifts the hit point by 10 * tan(0.5°), about 0.09 m, and 3 degrees by
  // about 0.52 m. The two turns lie on either side of the distance from which a target counts as
  // moved.
  turnBy(0.5f);
  EXPECT_TRUE(Heard<TargetUpdateEvent>::Events.empty()) << "0.1 m on 10 m";
  turnBy(3);
  EXPECT_FALSE(Heard<TargetUpdateEvent>::Events.empty()) << "0.5 m";
  const Vector3 hit = own.Weapon->GetComponentOf<LatestTargetResult>().Target->Point;
  EXPECT_EQ(own.Weapon->GetComponentOf<CurrentTarget>().Target->Point, hit) << "effects aim there";

  Move({30, 0, 0});
  world.Run(0.3f);  // losing a target must not log an error
  EXPECT_FALSE(HasTarget());
  Move({-30, 0, 0});
  world.Run(0.5f);
  EXPECT_TRUE(HasTarget());
}

TEST_F(TargetSelectionTest, WeaponOfAWreckHasNoTarget) {
  Select(0.3f);
  own.Vehicle->AddComponentIfAbsent<HealthComponent>();
  world.Run(0.5f);
  ASSERT_TRUE(HasTarget());
  // The enemy stays where it is, so the marker on the weapon's own vehicle is the sole reason for
  // the loss. Once it is removed, the target must come back without another Select.
  own.Vehicle->AddComponentOf<DestroyedComponent>();
  world.Run(0.5f);
  EXPECT_FALSE(HasTarget());
  own.Vehicle->RemoveComponentOf<DestroyedComponent>();
  world.Run(0.5f);
  EXPECT_TRUE(HasTarget());
}

TEST_F(TargetSelectionTest, SurfacesCountOnlyForWeaponsThatSelectThem) {
  // With the enemy out of the way, the block is what the rays can meet ahead.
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
  own.Weapon->GetComponentOf<TurretState>().Angle = 10;
  world.Run(0.5f);
  // The front of the block is at 10 - 0.5 = 9.5 m, and 9.5 * tan(10°) is about 1.68.
  EXPECT_NEAR(own.Weapon->GetComponentOf<CurrentTarget>().Surface->Point.X, 1.7f, 0.2f);
}

TEST_F(TargetSelectionTest, TargetsWithAPriorityWeighMore) {
  BattleVehicle other = world.Add({.Position = {0, 0, 25}, .Side = 2});
  Give<TargetPriorityValue>(other.Vehicle, [](auto& priority) { priority.Value = 50; });
  Move({0, -0.9f, 0});  // the upper rays pass above this target and hit the other one
  // A kinematic body is not moved by gravity or contacts, so the target stays as low as it was
  // put.
  enemy.Body().IsKinematic = true;
  std::map<const IEntity*, float> weights;
  for (const RayTargetingResult* ray : Target(own.Weapon).Results) {
    // A later ray overwrites the weight that an earlier one noted for the same entity.
    for (const TargetHit* hit : ray->TargetHits) weights[hit->Entity.get()] = hit->Weight;
  }
  // This has to stop the test if an entity is absent, because the operator [] below would add it
  // with a weight of 0.
  ASSERT_EQ(weights.size(), 2u);
  EXPECT_EQ(weights[other.Vehicle] - weights[enemy.Vehicle], 50);
}

TEST_F(TargetSelectionTest, ThePreviousRayAndTargetArePreferred) {
  auto& tracked = own.Weapon->GetComponentOf<TrackedResult>();
  const int best = Target(own.Weapon).BestIndex;
  EXPECT_EQ(tracked.BestIndex, best);
  // The second pass finds the index of the first one in TrackedResult, and the ray that was best
  // then gets at least 10 points for it.
  EXPECT_GE(Target(own.Weapon).Best->Score, 10);
  // An index beyond the rays of this pass must be passed over, not used to reach into the results.
  tracked.BestIndex = 40;  // the last targeting pass had more rays
  EXPECT_EQ(Target(own.Weapon).BestIndex, best);

  Give<CurrentTarget>(own.Weapon, [&](auto& target) { target.Target = HitSnapshot{.Entity = enemy.Vehicle->Share()}; });
  EXPECT_GE(Target(own.Weapon).Best->TargetHits[0]->Weight, 100);
  // Losing the target also clears the remembered ray, so both preferences end together.
  own.Weapon->RemoveComponentOf<CurrentTarget>();
  EXPECT_FALSE(tracked.BestIndex);
}
