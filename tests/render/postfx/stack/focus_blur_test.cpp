/*
 * Checks the lens values and the chain of blur passes, with and without the temporal filter for
 * the blur circles.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using FocusBlur = StackScene;

TEST_F(FocusBlur, CalculatesTheLens) {
  On<FocusBlurFxModel>().Settings = {.UseCameraFov = true, .KernelSize = 3};
  Frame();
  EXPECT_EQ(Story(),
            "FocusBlur:0 1920x1080, FocusBlur:2 960x540, FocusBlur:6 960x540, FocusBlur:7 960x540, Composite:0 screen");
  const Vector4 lens = LastDraw().Values.GetVector("_FocusLens");
  // The focal length of 0.020785 follows from the view angle of the camera. The focus is at 10, so
  // the distance term is 10 - 0.020785 = 9.979215.
  EXPECT_NEAR(lens.Y, 0.020785 * 0.020785 / (9.979215 * 5.6 * 0.048), 1e-8);
  EXPECT_FLOAT_EQ(lens.Z, 18 / 1080.0f);
  // 18 / 200 would be 0.09, so on this low screen the radius meets its limit of 0.05.
  ScreenData().Height = 200;
  On<VignetteFxModel>();
  Show(DebugViewFxSettings::FocusPlane);
  Frame();
  EXPECT_EQ(LastDraw().Values.GetVector("_FocusLens").Z, 0.05f);
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("FOCUS_VIEW"));
}

TEST_F(FocusBlur, BlendsBlurCirclesOnlyWithAHistoryOfTheSameSize) {
  On<FocusBlurFxModel>();
  On<AntiAliasFxModel>().Settings.Method = AntiAliasFxSettings::Temporal;
  // The first frame has no history and the third has one of the wrong size, so only the second
  // blends.
  for (auto [width, blending] : {std::pair{1920, 0.0f}, {1920, 0.85f}, {1280, 0}}) {
    ScreenData().Width = width;
    Frame();
    EXPECT_EQ(Passes("FocusBlur"), (Ints{0, 1, 2, 4, 7}));
    EXPECT_EQ(Draw("FocusBlur", 1).Values.GetVector("_Temporal").Z, blending);
    EXPECT_EQ(LastDraw().Values.GetTexture("_FocusCoc"), Draw("FocusBlur", 1).Targets[0]);
  }
}
