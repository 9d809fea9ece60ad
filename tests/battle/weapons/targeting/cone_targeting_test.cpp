/*
 * Tests how a cone weapon turns targets into vertical sectors and sectors into rays. MergeSectors
 * is tested alone first, with plain numbers, and then a whole targeting pass is run against
 * vehicles inside and outside the cone.
 */
#include "battle/weapons/targeting/cone_targeting.h"

#include "battle/weapons/barrels/barrel_pose.h"
#include "battle/weapons/weapon_test.h"

using namespace game;

namespace {

using ConeTargetingTest = WeaponTest<>;

// Takes the sectors by value because MergeSectors changes the list in place. The text shows their
// order too.
std::string Merged(std::vector<ConeSector> sectors, float gap) {
  ConeTargeting::MergeSectors(sectors, gap);
  std::string text;
  for (const ConeSector& sector : sectors) text += FormatText("[{0}, {1}]", sector.Min, sector.Max);
  return text;
}

}  // namespace

TEST(ConeSectorTest, NearTargetsHideFarOnes) {
  EXPECT_EQ(Merged({{-2, 4, 10}, {0, 3, 20}}, 0.5f), "[-2, 4]");
  EXPECT_EQ(Merged({{0, 3, 20}, {-2, 4, 10}}, 0.5f), "[-2, 4]");
  // The nearer sector keeps its full size, and the farther one starts a gap of 0.5 after its end,
  // at 10.5. A far sector that sticks out on both sides stays whole, as the next case shows.
  EXPECT_EQ(Merged({{0, 10, 10}, {5, 20, 20}}, 0.5f), "[0, 10][10.5, 20]");
  EXPECT_EQ(Merged({{5, 6, 10}, {0, 20, 20}}, 0.5f), "[5, 6][0, 20]") << "none in two parts";
  EXPECT_EQ(Merged({{0, 3, 20}, {1, 2, 30}, {-2, 4, 10}}, 0), "[-2, 4]");
}

TEST_F(ConeTargetingTest, ShootsAtAllTargetsInTheCone) {
  IEntity* weapon = world.Add({.IsOwn = true}).Weapon;
  // Only this vehicle gets a sector. The others are on side 1, off to the right, and beyond the
  // range of 60 m.
  world.Add({.Position = {3, 0, 30}, .Side = 2});
  world.Add({.Position = {0, 0, 15}, .Side = 1});
  world.Add({.Position = {30, 0, 0}, .Side = 2});
  world.Add({.Position = {0, 0, 90}, .Side = 2});
  Give<ConeFanSettings>(weapon, [](auto& fan) { fan.RaysPerDegree = 0.5f; });
  auto& aim = Give<ConeAimSettings>(
      weapon, [](auto& cone) { cone.Range = 60, cone.MaxUp = cone.MaxDown = 20, cone.HalfWidth = 1; });
  // Half the diagonal of the box is 3.02 m. From 30 m away, this is a sector of 11.5 degrees, so there are 5 rays.
  TargetingData& data = Target(weapon);
  ASSERT_EQ(data.Results.size(), 6u) << "the central ray, and one sector";
  EXPECT_EQ(data.Extent, 20);
  // Holds the negated height of the sector's middle ray, so the two checks below compare with that
  // ray itself.
  const float centre = -data.Results[1]->Direction.Y;
  EXPECT_GT(data.Results[2]->Direction.Y, -centre) << "above and below in turn";
  EXPECT_LT(data.Results[3]->Direction.Y, -centre);
  aim.Range = 20;
  EXPECT_EQ(Target(weapon).Results.size(), 1u);
  weapon->GetComponentOf<ConeFanSettings>().RaysPerDegree = 0.01f;
  aim.Range = 60;
  // 11.5 degrees at 0.01 rays per degree would round down to none.
  EXPECT_EQ(Target(weapon).Results.size(), 2u) << "every sector gets a ray";
}
