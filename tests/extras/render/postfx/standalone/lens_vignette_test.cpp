/*
 * Checks that the vignette pass is skipped while it would change nothing, and that the aberration
 * pass runs either way.
 */
#include "extras/render/postfx/standalone/lens_vignette.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using LensVignetteTest = FxScene;

TEST_F(LensVignetteTest, TheVignetteIsDrawnOnlyIfItIsVisible) {
  Ref<LensVignetteFx> lens = view->AddComponent<LensVignetteFx>();
  lens->Intensity = 0;
  lens->AberrationMode = 1;
  Frame();
  EXPECT_EQ(Story(), "Aberration:2 screen");
  EXPECT_EQ(LastDraw().Source->WrapMode, WrapMode::Clamp);
  lens->Blur = 1;
  Frame();
  EXPECT_EQ(Story(),
            "Aberration:0 960x540, SeparableBlur 960x540, SeparableBlur 960x540, SeparableBlur 960x540, SeparableBlur "
            "960x540, LensVignette:0 1920x1080, Aberration:2 screen");
  // The offset is horizontal, so it is scaled by 1080 / 1920 = 0.5625.
  EXPECT_THAT(Draw("SeparableBlur", 3).Values.GetVector(BlurOffsetsId) * 512, IsAbout(0.75f * 0.5625f, 0));
}
