
/*
 * Hides a target that comes back by itself between 0.9 s and 1.2 s later, then checks that
 * cancelling after a second Hide leaves it hidden for good.
 */
#include <gtest/gtest.h>

#include "fx/timed_objects.h"
#include "platform/runtime/runtime.h"

using namespace game;

TEST(TimedReshow, ShowsUnlessItIsCancelled) {
  Runtime runtime;
  Ref<TimedReshow> hider = GameObject::Create("Hider")->AddComponent<TimedReshow>();
  hider->Target = GameObject::Create("Hidden");
  hider->Hide();
  runtime.Advance(0.9f, 0.1f);
  EXPECT_FALSE(hider->Target->ActiveSelf());
  runtime.Advance(0.3f, 0.1f);
  EXPECT_TRUE(hider->Target->ActiveSelf());
  hider->Hide();
  hider->CancelShow();
  runtime.Advance(2, 0.1f);
  EXPECT_FALSE(hider->Target->ActiveSelf());
}
