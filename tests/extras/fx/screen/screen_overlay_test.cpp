/*
 * Renders one frame with the overlay at two quality levels. At the lower one the target object is
 * switched off and the strength sent to the shader is zero; at the higher one both take effect.
 */
#include "extras/fx/screen/screen_overlay.h"

#include <gtest/gtest.h>

#include "fx/effect_world.h"
#include "fx/screen/screen_test.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/machine/quality.h"
#include "platform/runtime/runtime.h"

using namespace game;
using namespace test;

TEST(ScreenOverlay, IsOffAtLowQuality) {
  for (int level : {1, 2}) {
    Runtime runtime;
    QualitySettings::SetQualityLevel(level);
    Ref<GameObject> target = GameObject::Create("Target");
    GameObject::Create("Camera", [&](GameObject& object) {
      object.AddComponent<Camera>();
      auto effect = object.AddComponent<ScreenOverlayEffect>();
      effect->OverlayShader = ScreenTestShader();
      effect->Strength = 0.75f;
      effect->Target = target->GetTransform();
    });
    runtime.Frame(0.1f);
    EXPECT_EQ(target->ActiveSelf(), level == 2);
    // The effect draws at the low level too, just with strength 0. The check also guards the
    // access to the last record below.
    ASSERT_FALSE(DrawLog::Records().empty());
    EXPECT_EQ(DrawLog::Records().back().Values.GetFloat(ScreenOverlayEffect::StrengthProperty), level == 2 ? 0.75f : 0);
  }
}
