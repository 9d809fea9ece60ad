/*
 * Checks the pass order, sizes, formats and projection values of screen-space reflections, which
 * draw nothing with a forward camera.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using Reflections = StackScene;

TEST_F(Reflections, AreTracedThenBlurredLevelByLevel) {
  On<ReflectionFxModel>();
  camera->FarClipPlane = 100;
  Frame();
  EXPECT_EQ(Passes("Reflection"), (Ints{6, 0, 5, 8, 2, 2, 2, 2, 2, 2, 2, 2, 3, 1}));
  // Eight blur draws, two to a level, end at 60x33, which is 1920x1080 halved five times and
  // rounded down.
  EXPECT_EQ(FxSize::Of(Draw("Reflection", 11).Targets[0]), (FxSize{60, 33}));
  const PropertyValues values = Draw("Reflection").Values;
  // -1662.77 is 1920 / (-2 tan 30°).
  EXPECT_NEAR(values.GetFloat("_PixelsPerUnit"), -1662.77f, 0.01f);
  // With a near plane of 0.3 these are near * far, near - far and far.
  EXPECT_THAT(values.GetVector("_ClipInfo"), IsAbout(30, -99.7f, 100));
  EXPECT_THAT(Vector3(Vector2(values.GetMatrix("_ToPixels").MultiplyPoint({0, 0, -10}))), IsAbout(960, 540));

  profile->Get<ReflectionFxModel>().Settings.Quality = 0;
  camera->AllowHdr = false;
  Frame();
  EXPECT_EQ(Draw("Reflection", 1).Targets[0]->Width(), 1920);
  EXPECT_EQ(Draw("Reflection", 1).Targets[0]->Format(), RenderTextureFormat::ARGBHalf);
  EXPECT_EQ(Draw("Reflection", 2).Targets[0]->Format(), RenderTextureFormat::ARGB32);
  camera->RenderingPath = CameraPath::Forward;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}
