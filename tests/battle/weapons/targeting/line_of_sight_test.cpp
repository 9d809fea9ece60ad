/*
 * Checks the three possible outcomes of a line of sight check: visible, blocked, or only the
 * barrel obstructed. The weapon carries the outcome as one of three components. The second half
 * checks that the settings are filled in differently for the player's weapon and for others.
 */
#include "battle/weapons/targeting/line_of_sight.h"

#include <gtest/gtest.h>

#include "battle/vehicle/body/vehicle_colliders.h"
#include "battle/weapons/targeting/target_test.h"
#include "battle/weapons/weapon_test.h"

using namespace game;

namespace {

using LineOfSightTest = TargetSelectionTest;

}  // namespace

TEST_F(LineOfSightTest, ChecksWhetherTheTargetIsVisible) {
  Give<LineOfSightSettings>(own.Weapon, [](auto&) {});
  // Attaches the event to both the weapon and the target, then returns the three flags. Repeated
  // calls also show that the previous outcome is removed, since exactly one flag is expected each
  // time.
  auto check = [&] {
    LineOfSightCheckEvent event;
    world.Engine().NewEvent(event).Attach(own.Weapon).Attach(enemy.Vehicle).Schedule();
    return std::array{own.Weapon->HasComponentOf<TargetVisible>(), own.Weapon->HasComponentOf<TargetBlocked>(),
                      own.Weapon->HasComponentOf<BarrelObstructed>()};
  };
  EXPECT_EQ(check(), (std::array{true, false, false}));
  // Inside the muzzle, but above the line to the target.
  Ref<GameObject> post = Block({0, 1.9f, 3}, {0.1f, 0.05f, 0.1f});
  EXPECT_EQ(check(), (std::array{false, false, true}));
  EXPECT_EQ(own.Weapon->GetComponentOf<BarrelObstructed>().HitObject, post);
  // The post is still there, so now both obstacles apply, and the blocked target must win.
  Block({0, 1.5f, 6}, {4, 3, 0.1f});
  EXPECT_EQ(check(), (std::array{false, true, false})) << "the wall counts more";

  // On another vehicle's weapon the mask covers the ground alone and nothing is ignored. The
  // player's weapon checks surfaces and ignores the parts of its own vehicle, which would
  // otherwise block its view.
  auto& others = Give<LineOfSightSettings>(enemy.Weapon, [](auto&) {});
  EXPECT_EQ(others.TargetMask, LayerMasks::Ground);
  EXPECT_TRUE(others.Ignore.empty());
  auto& settings = own.Weapon->GetComponentOf<LineOfSightSettings>();
  EXPECT_EQ(settings.TargetMask, LayerMasks::Surfaces);
  EXPECT_EQ(settings.Ignore, own.Vehicle->GetComponentOf<BodyCollidersComponent>().AllPartObjects);
}
