/*
 * Tests single rays against blocks placed at exact distances, then the patterns of rays that a
 * weapon builds from them. A RayTargeting casts segment after segment, and its filter decides
 * whether to pass an object, record it as a target or end there. RayFanTest adds a weapon and runs
 * whole targeting passes, whose first result is the central ray. The last test covers how force
 * decreases with distance and from target to target.
 */
#include "battle/weapons/combat_math.h"
#include "battle/weapons/hits/hit_snapshot.h"
#include "battle/weapons/hits/impact_event.h"
#include "battle/weapons/targeting/spread_pattern.h"
#include "battle/weapons/weapon_test.h"

using namespace game;

namespace {

// Lets rays through, which costs the ray one segment per object.
struct Glass : EntityLink {
  bool IgnoresRaysFrom(const IEntity*) const override { return true; }
};
// Belongs to an entity but is no target for the shooter, so it has to stop a ray like a wall.
struct Friend : EntityLink {
  bool IsTargetFor(const IEntity*) const override { return false; }
};

struct RayTargetingTest : WeaponTest<ImpactEvent> {
  RayTargetingTest() {
    owner = NewTarget("Owner");
    enemy = NewTarget("Enemy");
  }
  IEntity* NewTarget(std::string_view name) {
    IEntity& entity = world.Engine().CreateEntity(name);
    entity.AddComponentOf<TargetMarkerComponent>();
    return &entity;
  }
  /// Casts a ray forwards, from 5 m above the ground.
  RayTargetingResult& Cast(std::shared_ptr<RayFilter> filter, float range = 100, int mask = 0) {
    // The direction has a length of 2 on purpose. Distances must still come out in metres, while
    // EndNormal gives back the reversed direction with its length.
    return RayTargeting(*owner, std::move(filter)).CastRay({0, 5, 0}, {0, 0, 2}, range, mask);
  }
  RayTargetingResult& Cast() { return Cast(std::make_shared<RayFilter>(*owner)); }

  IEntity *owner, *enemy;
};

// Thin blocks have their front 0.05 m before their centre, so a block at 10 is hit at 9.95.
constexpr Vector3 Thin{2, 2, 0.1f};

}  // namespace

TEST_F(RayTargetingTest, PassesItsOwnVehicleAndPiercesOthers) {
  LinkedBlock(*owner, {0, 5, 2}, Thin);
  LinkedBlock(*owner, {0, 5, 4}, Thin);
  LinkedBlock(*enemy, {0, 5, 10}, Thin);
  LinkedBlock(*enemy, {0, 5, 12}, Thin);
  IEntity* second = NewTarget("Second");
  LinkedBlock(*second, {0, 5, 20}, Thin);
  Block({0, 5, 30}, Thin);

  const RayTargetingResult& ray = Cast();
  ASSERT_EQ(ray.TargetHits.size(), 1u);
  EXPECT_EQ(ray.TargetHits[0]->Entity.get(), enemy);
  EXPECT_EQ(ray.TargetHits[0]->PierceIndex, 0);
  // The ray starts anew behind each of the two own blocks and skips one skin each time. Those two
  // skins are missing from the reported distance.
  EXPECT_NEAR(ray.TargetHits[0]->Distance, 9.95f - 2 * RayFilter::Skin, 0.001f) << "skins do not count";
  // The front face is at -0.05, and the recorded point lies 1 mm before it.
  EXPECT_EQ(ray.TargetHits[0]->LocalPoint, Vector3(0, 0, -0.051f));
  EXPECT_FALSE(ray.HasStaticHit());
  EXPECT_EQ(ray.EndNormal(), Vector3(0, 0, -2));

  // The enemy's two blocks give one hit, so the second entity gets the pierce index 1 rather than
  // 2. The ray goes on to the wall, whose face is at 29.95.
  const RayTargetingResult& piercing = Cast(std::make_shared<RayFilterVariant>(*owner));
  ASSERT_EQ(piercing.TargetHits.size(), 2u) << "one entity counts once";
  EXPECT_EQ(piercing.TargetHits[1]->Entity.get(), second);
  EXPECT_EQ(piercing.TargetHits[1]->PierceIndex, 1);
  EXPECT_EQ(piercing.EndPoint(), Vector3(0, 5, 29.949f)) << "1 mm off the wall";
}

TEST_F(RayTargetingTest, ObjectsThatAreNotTargetsStopTheRay) {
  auto endsAtSurface = [&] {
    const RayTargetingResult& ray = Cast();
    return !ray.HasTargetHits() && ray.HasStaticHit() && ray.EndPoint().Z < 10;
  };
  Ref<GameObject> body = Block({0, 5, 5}, Thin);
  body->AddComponent<Rigidbody>()->IsKinematic = true;
  EXPECT_TRUE(endsAtSurface()) << "the body belongs to no vehicle";
  // Each block must be gone before the next one takes its place, or the old one would stop the ray
  // instead.
  Object::DestroyImmediate(body);
  body = LinkedBlock<Friend>(*enemy, {0, 5, 5}, Thin);
  EXPECT_TRUE(endsAtSurface()) << "no target for this shooter";
  Object::DestroyImmediate(body);
  LinkedBlock(world.Engine().CreateEntity("Box"), {0, 5, 5}, Thin);
  EXPECT_TRUE(endsAtSurface()) << "an entity that is no target";
}

TEST_F(RayTargetingTest, ARayEndsAfterTwentySegments) {
  // Nineteen panes use up nineteen segments, and the twentieth reaches the enemy. One more pane at
  // 30 m takes the twentieth, and the ray ends without any hit, not even a surface.
  for (int i = 0; i < 19; ++i) LinkedBlock<Glass>(*NewTarget("Glass"), {0, 5, 1.0f + i}, Thin);
  LinkedBlock(*enemy, {0, 5, 40}, Thin);
  EXPECT_TRUE(Cast().HasTargetHits());
  LinkedBlock<Glass>(*NewTarget("Glass"), {0, 5, 30}, Thin);
  EXPECT_FALSE(Cast().HasAnyHit());
}

TEST_F(RayTargetingTest, HitsOnlyLayersOfItsMaskWithinItsRange) {
  Block({0, 5, 10}, Thin, 24);
  EXPECT_TRUE(Cast().HasStaticHit());
  // The block's face is at 9.95 m, just out of reach.
  EXPECT_FALSE(Cast(std::make_shared<RayFilter>(*owner), 9).HasAnyHit());
  EXPECT_FALSE(Cast(std::make_shared<RayFilter>(*owner), 100, LayerMasks::SurfacesAndTargets).HasAnyHit());
  EXPECT_THROW(Cast(nullptr), NullReferenceError);
  // A ray that hit nothing has no end point, so callers must check for a hit first.
  EXPECT_THROW(Cast(std::make_shared<RayFilter>(*owner), 9).EndPoint(), Error);
}

TEST_F(RayTargetingTest, HitRecordsAreReusedAfterEachFrame) {
  LinkedBlock(*enemy, {0, 5, 10}, Thin);
  // Starts a new frame, so the next cast takes the first record of the pool. A second cast in the
  // same frame must get another one, because the first may still be in use. After the next frame
  // the record is emptied and handed out again, so pointers to hits must not be kept over a frame.
  world.Frame();
  const TargetHit* hit = Cast().TargetHits.at(0);
  EXPECT_NE(Cast().TargetHits.at(0), hit);
  world.Frame();
  EXPECT_FALSE(hit->Entity) << "hits of past frames must not keep entities alive";
  EXPECT_EQ(Cast().TargetHits.at(0), hit);
}

TEST_F(RayTargetingTest, RicochetsBounceInFrontOfTheSurface) {
  // The radius of 0.5 keeps the centre of the ricochet off the surface: 10 - 0.5 = 9.5.
  const RicochetFilter filter(*owner, 0.5f);
  const Ray back = filter.ContinueAfterStaticHit({{0, 0, 0}, Vector3::Forward}, Vector3::Back, 10);
  EXPECT_EQ(back.Origin, Vector3(0, 0, 9.5f));
  EXPECT_EQ(back.Direction, Vector3::Back);
}

namespace {

struct RayFanTest : RayTargetingTest {
  RayFanTest() {
    weapon = world.Add({.IsOwn = true}).Weapon;
    Give<BarrelShotSettings>(weapon, [](auto& aim) { aim.Range = 10; });
  }
  /// Returns the elevation and the side of each ray of a targeting pass.
  std::vector<std::pair<int, int>> Angles() {
    std::vector<std::pair<int, int>> angles;
    for (const RayTargetingResult* ray : Target(weapon).Results) {
      const Vector3 d = ray->Direction;
      angles.emplace_back(Mathf::RoundToInt(std::asin(d.Y) * Mathf::Rad2Deg),
                          Mathf::RoundToInt(std::asin(d.X) * Mathf::Rad2Deg));
      EXPECT_NEAR(ray->AngleFromAxis, Vector3::Angle(d, Vector3::Forward), 0.3f);
    }
    return angles;
  }
  IEntity* weapon;
};
using AngleList = std::vector<std::pair<int, int>>;

}  // namespace

TEST_F(RayFanTest, FansAreArrangedAroundTheCentralRay) {
  EXPECT_EQ(Angles(), (AngleList{{0, 0}}));
  auto& fan = Give<RayFanSettings>(weapon, [](auto& f) { f.Angle = 10, f.Count = 2, f.Rows = 1; });
  // An angle of 10 in two steps gives 5 and 10. The rays below come first, from the centre
  // outwards, then those above.
  EXPECT_EQ(Angles(), (AngleList{{0, 0}, {-5, 0}, {-10, 0}, {5, 0}, {10, 0}}));
  fan.Count = 1;
  fan.Rows = 2;
  const AngleList star = Angles();
  ASSERT_EQ(star.size(), 5u);
  EXPECT_EQ(star[1], (std::pair{-10, 0}));
  // With two rows the second one lies across the first, so its rays go to the sides. Which side
  // comes first is left open.
  EXPECT_EQ(std::abs(star[3].second), 10);
  EXPECT_EQ(star[4].second, -star[3].second);
  fan.Count = 0;
  EXPECT_EQ(Angles(), (AngleList{{0, 0}}));

  weapon->RemoveComponentOf<RayFanSettings>();
  // Only FirstCount is set, so SecondAngle alone adds no rays. Three rays share 6 degrees in steps
  // of 2, downwards.
  Give<TwoSidedFanSettings>(weapon, [](auto& f) { f.FirstAngle = 6, f.FirstCount = 3, f.SecondAngle = 9; });
  EXPECT_EQ(Angles(), (AngleList{{0, 0}, {-2, 0}, {-4, 0}, {-6, 0}}));
}

TEST_F(RayFanTest, RingsAreParallel) {
  weapon->RemoveComponentOf<BarrelShotSettings>();
  auto& ring = Give<RingSettings>(weapon, [](auto& r) { r.Radius = 0.5f, r.Count = 4; });
  // Sends a request with its own direction and no origin set, so the origins in the results are
  // the bare offsets of the ring.
  auto cast = [&](const Vector3& direction) {
    TargetingData& data = TargetingEngine::Pools->TakeData();
    data.Direction = direction;
    Send(weapon, TargetingRequestEvent(data));
    return data.Results;
  };
  auto rays = cast(Vector3::Forward);
  ASSERT_EQ(rays.size(), 5u);
  EXPECT_EQ(rays[1]->Origin, Vector3(-0.5f, 0, 0)) << "the first on the left";
  EXPECT_EQ(rays[3]->Origin, Vector3(0.5f, 0, 0));
  EXPECT_EQ(rays[3]->Direction, Vector3::Forward);
  ring.Count = 2.5f;
  // A count of 2.5 gives three rays on the ring, plus the central one.
  EXPECT_EQ(cast(Vector3::Forward).size(), 4u);
  // For a shot straight up the ring has no radius, and its rays start at the centre.
  EXPECT_EQ(cast(Vector3::Up)[1]->Origin, Vector3::Zero);
  ring.Count = Mathf::Infinity;
  EXPECT_EQ(cast(Vector3::Forward).size(), 1u) << "a ring without end is none";
}

TEST_F(RayFanTest, TheSameSeedScattersRaysInTheSameWay) {
  // The wall is 20 m wide, so that each scattered ray hits it and none is missing from the count.
  LinkedBlock(*enemy, {0, 2, 8}, {20, 20, 0.1f});
  Give<SpreadPattern>(weapon, [](auto& p) { p.SpreadX = p.SpreadY = 10, p.Count = 8, p.Seed = 5; });
  auto places = [&] {
    std::vector<Vector3> points;
    // The eight hits are all collected in the single central result, whose direction stays that of
    // the barrel.
    const RayTargetingResult& ray = *Target(weapon).Results.at(0);
    for (const TargetHit* hit : ray.TargetHits) points.push_back(hit->Point);
    EXPECT_EQ(ray.Direction, Vector3::Forward);
    return points;
  };
  const auto first = places();
  ASSERT_EQ(first.size(), 8u);
  EXPECT_GT(Vector3::Distance(first[0], first[1]), 0.01f);
  EXPECT_EQ(places(), first);
}

TEST_F(RayTargetingTest, TheForceDecreasesWithDistanceAndWithEachTarget) {
  FalloffSettings falloff;
  falloff.InnerRadius = 2, falloff.OuterRadius = 10, falloff.MinPercent = 20;
  // Halfway between the radii, at 6 m, the factor is 1 - 0.5 x 0.8 = 0.6. From the outer radius on
  // it stays at the minimum of 0.2.
  for (auto [distance, factor] : {std::pair{2.0f, 1.0f}, {6.0f, 0.6f}, {10.0f, 0.2f}, {99.0f, 0.2f}}) {
    EXPECT_FLOAT_EQ(CombatMath::SplashFalloff(distance, falloff), factor) << distance;
  }
  // With equal radii there is no span to divide by, and the full force applies at any distance.
  falloff.InnerRadius = 10;
  EXPECT_EQ(CombatMath::SplashFalloff(99, falloff), 1);

  HitSnapshot hit{.Entity = enemy->Share(), .Direction = {0, 0, 3}};
  world.Engine();
  static CombatMath math;
  // The direction of length 3 must not triple the force. Each hit counts half of the one before,
  // and the third keeps its factor of 0.25 even though it has no direction to push in.
  math.ApplySplashImpacts(*owner, {hit, hit, {.Entity = enemy->Share()}}, 1, 50);
  auto& impacts = Heard<ImpactEvent>::Events;
  ASSERT_EQ(impacts.size(), 3u);
  EXPECT_EQ(impacts[0].Force(), Vector3(0, 0, 50000));
  EXPECT_EQ(impacts[1].Force(), Vector3(0, 0, 25000));
  EXPECT_EQ(impacts[2].Force(), Vector3::Zero) << "without a direction";
  EXPECT_EQ(impacts[2].Factor(), 0.25f);
}
