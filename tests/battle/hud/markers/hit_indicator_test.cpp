/*
 * Checks the marks that show from which side a shot came.
 */
#include "battle/hud/markers/hit_indicator.h"

#include <gtest/gtest.h>

#include "battle/hud/markers/marker_test.h"

namespace game {
namespace {

using HitIndicatorTest = Markers;

TEST_F(HitIndicatorTest, HitMarkShowsTheShootersDirectionThenDisappears) {
  auto shoot = Shooter({80, 0, 10});
  shoot();
  Run(0.4f);
  // A second shot 0.4 s after the first shares its mark.
  shoot();
  ASSERT_EQ(Marks().size(), 1u);
  EXPECT_LT(Vector3::Distance(Marks()[0]->Head->LocalPosition(), {240, 0, 0}), 1);
  EXPECT_LT(Vector3::Distance(Marks()[0]->Head->Up(), Vector3::Left), 0.01f);
  EXPECT_EQ(Marks()[0]->Tail->SizeDelta().X, 12);

  View->GetTransform()->SetRotation(Quaternion::Euler(0, 180, 0));
  Run(0.15f);
  EXPECT_NEAR(Marks()[0]->Head->LocalPosition().X, -240, 1);
  // This shot comes 0.55 s after the first and just 0.15 s after the second, yet it gets a mark of
  // its own.
  shoot();
  ASSERT_EQ(Marks().size(), 2u);
  auto entity = Marks()[1]->Binding->Entity;
  Run(2);
  EXPECT_TRUE(Marks().empty());
  EXPECT_FALSE(entity->IsAlive());
}

TEST_F(HitIndicatorTest, NearShootersAndTheSettingPreventHitMarks) {
  // At a distance of 49 the shooter is too near for a mark; at 80 the setting prevents it.
  Shooter({49, 0, 0})();
  settings.HitMarks = false;
  Shooter({80, 0, 0})();
  EXPECT_TRUE(Marks().empty());
}

}  // namespace
}  // namespace game
