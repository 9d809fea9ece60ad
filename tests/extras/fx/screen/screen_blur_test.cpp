/*
 * Renders frames at three screen sizes and checks when the shared capture and blur textures are
 * kept or replaced. The capture has the size of the screen, the blur texture half of it.
 */
#include "extras/fx/screen/screen_blur.h"

#include <gtest/gtest.h>

#include "fx/effect_world.h"
#include "fx/screen/screen_test.h"
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/testing.h"
#include "platform/machine/testing.h"
#include "platform/runtime/runtime.h"

using namespace game;
using namespace test;

TEST(ScreenBlur, TexturesAreReusedUntilTheScreenChanges) {
  Runtime runtime;
  GameObject::Create("Capture", [](GameObject& object) {
    object.AddComponent<Camera>();
    auto blur = object.AddComponent<ScreenBlurCapture>();
    blur->BlurSpread = 2;
    blur->ReplacementShader = blur->BlurShader = ScreenTestShader();
  });
  runtime.Frame(0.1f);
  // Copies the reference out of the static slot, so the old texture can still be compared after
  // the slot has changed.
  Ref<RenderTexture> first = *ScreenBlurCapture::CaptureTexture;
  EXPECT_EQ(first->Width(), 1920);
  EXPECT_EQ((*ScreenBlurCapture::BlurTexture)->Height(), 540);
  EXPECT_EQ(Shader::GetGlobalTexture(ScreenBlurCapture::CaptureProperty), first);
  ScreenData().Width = 1280;
  ScreenData().Height = 720;
  runtime.Frame(0.1f);
  // 1280 by 720 has the same 16:9 shape as before, and the texture is kept at its old size. At
  // 1280 by 1024 it is replaced.
  EXPECT_EQ(*ScreenBlurCapture::CaptureTexture, first);
  ScreenData().Height = 1024;
  runtime.Frame(0.1f);
  EXPECT_EQ((*ScreenBlurCapture::CaptureTexture)->Height(), 1024);
  EXPECT_FALSE(first);  // the old texture was freed
  // Temporary textures taken during the blur passes have all been returned.
  EXPECT_EQ(OpenTemporaries(), 0);
}
