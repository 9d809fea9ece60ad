
/*
 * Checks that switching an object on restarts its countdown to switching off, and that disabling
 * the component stops it.
 */
#include "battle/world/effects/timed_deactivation.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using TimedDeactivationTest = FxScene;

TEST_F(TimedDeactivationTest, EachActivationStartsANewDelay) {
  Ref<GameObject> flash =
      GameObject::Create("Flash", [](GameObject& o) { o.AddComponent<TimedDeactivation>()->Delay = 0.11f; });
  Frame(3);
  flash->SetActive(false);
  flash->SetActive(true);
  // With the earlier frames counted in, the delay would already be over here.
  Frame(3);
  EXPECT_TRUE(flash->ActiveSelf());
  Frame();
  EXPECT_FALSE(flash->ActiveSelf());

  flash->SetActive(true);
  flash->GetComponent<TimedDeactivation>()->SetEnabled(false);
  Frame(8);
  EXPECT_TRUE(flash->ActiveSelf());
}
