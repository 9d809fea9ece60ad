/*
 * Checks turns between two angles in degrees, in steps by AngleStepper and directly by MathExt,
 * and access to the components of a vector by index.
 */
#include "services/math/angle_stepper.h"

#include <gtest/gtest.h>

#include "extras/services/math/float_tuples.h"

using namespace game;

TEST(AngleStepper, TurnsTheShorterWay) {
  struct Case {
    float From, To, Distance, Direction;
  };
  for (const Case& c : {Case{350, 10, 20, 1}, Case{10, 350, 20, -1}, Case{0, 180, 180, 1}, Case{0, 181, 179, -1}}) {
    AngleStepper stepper;
    stepper.Start(c.From, c.To, 4);  // the turn takes one second
    EXPECT_EQ(stepper.Distance, c.Distance);
    float turned = 0, time = 0;
    // The time limit ends the loop even if the turn does not complete.
    for (; stepper.Travelled < stepper.Distance && time < 2; time += 0.01f) {
      // The turn speeds up for its first half and brakes for the second. The caller has to reverse
      // the acceleration, once.
      if (stepper.Travelled > stepper.Distance / 2 && stepper.Acceleration > 0) stepper.ReverseAcceleration();
      turned += stepper.Advance(0.01f);
    }
    EXPECT_NEAR(turned, c.Distance * c.Direction, 0.001f);
    EXPECT_NEAR(time, 0.9f, 0.11f);
    EXPECT_EQ(stepper.Advance(1), 0);
  }
}

TEST(MathExt, AnglesTurnTheShorterWay) {
  EXPECT_EQ(MathExt::MoveTowardsAngle(350, 0, 5), 355);
  EXPECT_EQ(MathExt::MoveTowardsAngle(10, 350, 5), 5);
  // The step stops at the target, where 358 + 5 would overshoot by 3.
  EXPECT_EQ(MathExt::MoveTowardsAngle(358, 0, 5), 0);
  Vector2 vector;
  Float2::SetComponent(vector, 1, 3);
  EXPECT_EQ(vector, Vector2(0, 3));
  EXPECT_THROW(Float2::SetComponent(vector, 2, 3), IndexError);
}
