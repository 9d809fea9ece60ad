/*
 * Runs exposure, depth of field and glow through the post-processing stack and compares the
 * recorded draws with expected passes, sizes and shader values. A test sets up models and screen
 * size, renders with Frame() and then reads the draws of that frame. Later steps build on history
 * left by the frames before, so their order matters.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using Exposure = StackScene;
using FocusBlur = StackScene;
using Glow = StackScene;

TEST_F(Exposure, JumpsInItsFirstFrameThenAdaptsFromTheLast) {
  ScreenData().Width = 1919;
  ScreenData().Height = 1079;
  // Percentages of 100 come out as 0.99 for the upper limit, with the lower one kept just below
  // it.
  On<ExposureFxModel>().Settings = {.LowPercent = 100, .HighPercent = 100};
  Frame();
  EXPECT_EQ(Story(), "copy 959x539, Exposure:1 1x1, copy 1x1, Composite:0 screen");
  // The half-size picture is worked through in groups of 16 pixels, rounded up: 959 / 16 gives 60
  // and 539 / 16 gives 34.
  EXPECT_EQ(Records(DrawKind::Compute)[0].Points[0], Vector3(60, 34, 1));
  EXPECT_THAT(Draw("Exposure").Values.GetVector("_Limits"), IsAbout(0.9899f, 0.99f, 1 / 32.0f, 2));
  EXPECT_THAT(Draw("Exposure").Values.GetVector("_ScaleOffsetRes"), IsAbout(1 / 12.0f, 8 / 12.0f, 959, 539));
  Frame();
  const Ref<RenderTexture> written = Draw("Exposure").Targets[0];
  EXPECT_EQ(LastDraw().Values.GetTexture("_AutoExposure"), written);
  Frame();
  EXPECT_EQ(Passes("Exposure"), Ints{0});
  EXPECT_EQ(Draw("Exposure").Source, written);
  EXPECT_NE(Draw("Exposure").Targets[0], written);

  // Another profile object, though a copy of the first, drops the history, so pass 1 runs again as
  // in the first frame.
  driver->Profile = Object::Instantiate(profile);
  Frame();
  EXPECT_EQ(Passes("Exposure"), Ints{1});
  SystemInfo::SupportsComputeShaders = false;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}

TEST_F(FocusBlur, WorksOutTheLens) {
  On<FocusBlurFxModel>().Settings = {.UseCameraFov = true, .KernelSize = 3};
  Frame();
  EXPECT_EQ(Story(),
            "FocusBlur:0 1920x1080, FocusBlur:2 960x540, FocusBlur:6 960x540, FocusBlur:7 960x540, Composite:0 screen");
  const Vector4 lens = LastDraw().Values.GetVector("_FocusLens");
  EXPECT_NEAR(lens.Y, 0.020785 * 0.020785 / (9.979215 * 5.6 * 0.048), 1e-8);
  EXPECT_FLOAT_EQ(lens.Z, 18 / 1080.0f);
  // The radius was 18 pixels over the screen height. At a height of 200 that would be 0.09, so the
  // limit of 0.05 applies.
  ScreenData().Height = 200;
  On<VignetteFxModel>();
  Show(DebugViewFxSettings::FocusPlane);
  Frame();
  EXPECT_EQ(LastDraw().Values.GetVector("_FocusLens").Z, 0.05f);
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("FOCUS_VIEW"));
}

TEST_F(FocusBlur, BlendsItsCirclesOnlyWithAHistoryOfTheSameSize) {
  On<FocusBlurFxModel>();
  On<AntiAliasFxModel>().Settings.Method = AntiAliasFxSettings::Temporal;
  for (auto [width, blending] : {std::pair{1920, 0.0f}, {1920, 0.85f}, {1280, 0}}) {
    ScreenData().Width = width;
    Frame();
    EXPECT_EQ(Passes("FocusBlur"), (Ints{0, 1, 2, 4, 7}));
    EXPECT_EQ(Draw("FocusBlur", 1).Values.GetVector("_Temporal").Z, blending);
    EXPECT_EQ(LastDraw().Values.GetTexture("_FocusCoc"), Draw("FocusBlur", 1).Targets[0]);
  }
}

TEST_F(Glow, GoesDownAndUpAsFarAsItsRadiusReaches) {
  auto& settings = On<GlowFxModel>().Settings;
  settings.Radius = 2;
  Frame();
  EXPECT_EQ(Story("Glow"),
            "Glow:0 960x540, Glow:1 480x270, Glow:2 240x135, Glow:2 120x67, Glow:3 240x135, Glow:3 480x270");
  EXPECT_EQ(Draw("Glow", 5).Values.GetTexture("_Base"), Draw("Glow", 1).Targets[0]);
  EXPECT_NEAR(Draw("Glow").Values.GetFloat("_Threshold"), 1.24f, 0.01f);
  // log2(540) is 9.0768, and its fraction added to 0.5 gives 0.5768.
  EXPECT_THAT(LastDraw().Values.GetVector("_GlowSettings"), IsAbout(0.5768f, 0.5f));
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("GLOW"));

  settings = {.Radius = -5, .AntiFlicker = true, .DirtTexture = Picture(2, 2)};
  Frame();
  EXPECT_EQ(Passes("Glow"), (Ints{0, 1}));
  EXPECT_EQ(LastDraw().Values.GetTexture("_Glow"), Draw("Glow", 1).Targets[0]);
  EXPECT_EQ(Draw("Glow").Values.GetFloat("_PrefilterOffset"), -0.5f);
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("GLOW_WITH_DIRT"));
  settings.Radius = 100;
  Frame();
  // With n levels there are 1 prefilter, n down and n - 1 up draws, so 32 draws mean a limit of 16
  // levels.
  EXPECT_EQ(Passes("Glow").size(), 32u);
}
