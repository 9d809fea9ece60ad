/*
 * Follows the measured exposure from the half-size copy through the compute shader to the final
 * pass. Pass 1 jumps to the target value, and pass 0 adapts from the previous result.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using Exposure = StackScene;

TEST_F(Exposure, JumpsInTheFirstFrameThenAdaptsGradually) {
  ScreenData().Width = 1919;
  ScreenData().Height = 1079;
  On<ExposureFxModel>().Settings = {.LowPercent = 100, .HighPercent = 100};
  Frame();
  EXPECT_EQ(Story(), "copy 959x539, Exposure:1 1x1, copy 1x1, Composite:0 screen");
  // One group covers 16 pixels, rounded up: 959 / 16 gives 60 and 539 / 16 gives 34.
  EXPECT_EQ(Records(DrawKind::Compute)[0].Points[0], Vector3(60, 34, 1));
  // Both percentages are limited, and the lower one stays just below the upper.
  EXPECT_THAT(Draw("Exposure").Values.GetVector("_Limits"), IsAbout(0.9899f, 0.99f, 1 / 32.0f, 2));
  EXPECT_THAT(Draw("Exposure").Values.GetVector("_ScaleOffsetRes"), IsAbout(1 / 12.0f, 8 / 12.0f, 959, 539));
  Frame();
  const Ref<RenderTexture> written = Draw("Exposure").Targets[0];
  EXPECT_EQ(LastDraw().Values.GetTexture("_AutoExposure"), written);
  Frame();
  EXPECT_EQ(Passes("Exposure"), Ints{0});
  // Two textures take turns: the last result is the source, and the other is written.
  EXPECT_EQ(Draw("Exposure").Source, written);
  EXPECT_NE(Draw("Exposure").Targets[0], written);

  driver->Profile = Object::Instantiate(profile);
  Frame();
  EXPECT_EQ(Passes("Exposure"), Ints{1});
  SystemInfo::SupportsComputeShaders = false;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}
