/*
 * Checks that the icon keeps a requested animation while it is inactive and runs the waiting
 * callbacks when an animation ends.
 */
#include "battle/hud/markers/objective_icon.h"

#include <gtest/gtest.h>

#include "battle/hud/hud_test.h"
#include "platform/animation/animator.h"

namespace game {
namespace {

using ObjectiveIconTest = HudTest;

TEST_F(ObjectiveIconTest, InactiveIconPlaysItsLastAnimationWhenActivated) {
  auto& icon = Add<StatusIconAnimator>();
  auto animator = icon.GetComponent<Animator>();
  icon.GetGameObject()->SetActive(false);
  icon.PlayA();
  EXPECT_TRUE(animator->Writes().empty());
  icon.GetGameObject()->SetActive(true);
  ASSERT_EQ(animator->Writes().size(), 1u);
  EXPECT_EQ(animator->Writes()[0].Name, StatusIconAnimator::DroppedTrigger);

  std::string calls;
  // Both callbacks wait for the same animation, and the second one starts another. The callback of
  // that one has to wait for the next OnAnimationDone, and a further call repeats nothing.
  icon.PlayCThen([&] { calls += 'a'; });
  icon.PlayCThen([&] {
    calls += 'b';
    icon.PlayDThen([&] { calls += 'c'; });
  });
  icon.OnAnimationDone();
  EXPECT_EQ(calls, "ab");
  icon.OnAnimationDone();
  icon.OnAnimationDone();
  EXPECT_EQ(calls, "abc");
}

}  // namespace
}  // namespace game
