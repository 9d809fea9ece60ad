/*
 * Checks the numbers that appear above a vehicle after an event.
 */
#include "battle/hud/markers/floating_numbers.h"

#include <gtest/gtest.h>

#include "battle/hud/markers/marker_test.h"
#include "framework/entity.h"
#include "platform/ui/font.h"
#include "platform/ui/text.h"

namespace game {
namespace {

using FloatingNumbersTest = Markers;

TEST_F(FloatingNumbersTest, NumberRisesAboveTheVehicleUnlessDisabled) {
  IEntity& vehicle = Vehicle(2, {0, 0, 10});
  FloatingNumberEvent number;
  number.Value = -25;
  number.Emphasis = true;
  Send(vehicle, number);
  // The label exists as soon as the event is sent, so its scale has to be small before the first
  // frame.
  EXPECT_LT(InWorld->GetComponentInChildren<WorldLabel>()->GetTransform()->LocalScale().X, 0.02f)
      << "it would fill the screen for a frame";
  // The setting stops the second number, while the label already shown stays; hence one label
  // below.
  settings.FloatingNumbers = false;
  Send(vehicle, number);
  Frame();
  auto labels = InWorld->GetComponentsInChildren<WorldLabel>();
  ASSERT_EQ(labels.size(), 1u);
  EXPECT_EQ(labels[0]->GetTransform()->Position(), Vector3(0, 1, 10));
  // At distance 10 a metre covers about 93.5 pixels, and 1 / 93.5 makes one unit of the label one
  // pixel.
  EXPECT_NEAR(labels[0]->GetTransform()->LocalScale().X, 0.010692, 1e-5);
  EXPECT_EQ(labels[0]->GetComponentInChildren<Text>()->Content(), "-25");
  EXPECT_EQ(labels[0]->GetComponentInChildren<Text>()->FontStyle(), FontStyle::Bold);
  Run(2);
  EXPECT_FALSE(labels[0]);
}

}  // namespace
}  // namespace game
