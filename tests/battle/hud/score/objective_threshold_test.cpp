/*
 * Checks that the view of a reached objective appears only when the delay has passed after the
 * count met its threshold, and disappears with the objective.
 */
#include "battle/hud/score/objective_threshold.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"

namespace game {
namespace {

using ObjectiveThresholdTest = HudTest;

TEST_F(ObjectiveThresholdTest, ObjectiveIsReachedSomeTimeAfterItsThreshold) {
  auto& view = Widget<ObjectiveReachedView>();
  IEntity& objective = Entity<>();
  auto& counter = objective.AddComponentOf<ObjectiveCounterComponent>();
  counter.Delay = 1;
  objective.AddComponentOf<ObjectiveThresholdComponent>([](auto& limit) { limit.Threshold = 2; });
  // The event with count 1 must not start the delay, or the 1.5 seconds of the second round would
  // show the object.
  for (counter.Count = 1; counter.Count <= 2; ++counter.Count) {
    Run(1.5f);
    EXPECT_FALSE(view.Object->ActiveSelf());
    Send<ObjectiveCountedEvent>(objective);
  }
  Run(1.1f);
  EXPECT_TRUE(view.Object->ActiveSelf());
  World().DeleteEntity(objective);
  EXPECT_FALSE(view.Object->ActiveSelf());
}

}  // namespace
}  // namespace game
