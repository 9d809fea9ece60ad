/*
 * Renders scenes with one or two picture effects enabled and checks the passes, textures, keywords
 * and shader values of the recorded draws. The suite names are aliases of one fixture, and
 * GoogleTest builds a new StackScene for each test. Effects that keep history, such as temporal
 * anti-aliasing and exposure, are tested over successive frames, where a changed size or profile
 * must start the history again. The composite tests look at the last draw, which merges the
 * enabled effects.
 */
#include "render/postfx/stack/composite_effects.h"
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using AntiAliasing = StackScene;
using Exposure = StackScene;
using FocusBlur = StackScene;
using Glow = StackScene;
using Composite = StackScene;

namespace {

/// Sees the projection that the camera renders with.
struct ProjectionWatch : Behaviour, CameraListener {
  // Reads the matrix just before rendering, while the jitter is in place; after the frame the
  // plain one is back.
  void OnPreRender() override { Seen = GetComponent<Camera>()->ProjectionMatrix(); }
  Matrix4x4 Seen;
};

}  // namespace

TEST_F(AntiAliasing, JittersInACycleOfEight) {
  // The offsets are the radical inverses of the frame index in base 2 and base 3. Index 3 is 11 in
  // binary and 10 in base 3, giving 3/4 and 1/9; a spread of 72 = 8 * 9 makes them the whole
  // numbers 54 and 8.
  On<AntiAliasFxModel>().Settings = {.Method = AntiAliasFxSettings::Temporal, .JitterSpread = 72};
  std::vector<Vector2> jitters;
  driver->JitteredProjection = [&](Vector2 jitter) { return jitters.push_back(jitter), Matrix4x4::Identity; };
  Frame(9);
  const Vector2 wanted[] = {{0, 0}, {36, 24}, {18, 48}, {54, 8}, {9, 32}, {45, 56}, {27, 16}, {63, 40}, {0, 0}};
  for (int i = 0; i < 9; ++i) EXPECT_THAT(Vector3(At(jitters, i)), IsAbout(wanted[i].X, wanted[i].Y)) << i;
}

TEST_F(AntiAliasing, ShiftsTheViewByTheJitterAndPutsItBack) {
  On<AntiAliasFxModel>().Settings.Method = AntiAliasFxSettings::Temporal;
  auto watch = view->AddComponent<ProjectionWatch>();
  for (bool isOrthographic : {false, true}) {
    camera->Orthographic = isOrthographic;
    const Matrix4x4 plain = camera->ProjectionMatrix();
    // The first jitter of the cycle is zero, so a second frame is needed to see a shift.
    Frame(2);
    const Vector3 shift = watch->Seen.MultiplyPoint({1, 1, -10}) - plain.MultiplyPoint({1, 1, -10});
    const Vector4 jitter = Draw("TemporalAa").Values.GetVector("_Jitter");
    // The screen is 2 units wide in clip space but 1 in _Jitter, so the shift is -2 times the
    // jitter. Both sides are scaled up to compare these tiny numbers.
    EXPECT_THAT(Vector4(shift * -500), IsWithin(jitter * 1000, 0.001f));
    EXPECT_GT(jitter.X, 0);
    EXPECT_EQ(camera->ProjectionMatrix(), plain);
    EXPECT_EQ(Passes("TemporalAa"), Ints{isOrthographic});
  }
  // The depth view leaves the projection without jitter even though the temporal method is still
  // set.
  Show(DebugViewFxSettings::Depth);
  Frame();
  EXPECT_EQ(watch->Seen, camera->ProjectionMatrix());
}

TEST_F(AntiAliasing, HandsItsHistoryFromFrameToFrameWhileTheSizeStays) {
  On<AntiAliasFxModel>().Settings.Method = AntiAliasFxSettings::Temporal;
  Frame();
  EXPECT_EQ(Story(), "TemporalPrepass:0 1920x1080, TemporalAa:2 1920x1080, TemporalAa:0 1920x1080, copy screen");
  // The resolve draws into two targets, and the second becomes the history of the next frame. With
  // a single supported target the effect therefore stays off.
  const Ref<RenderTexture> written = At(Draw("TemporalAa", 1).Targets, 1);
  Frame();
  EXPECT_EQ(Draw("TemporalAa").Values.GetTexture("_History"), written);
  EXPECT_THAT(Draw("TemporalAa").Values.GetVector("_FinalBlend"), IsAbout(0.95f, 0.85f, 6000));
  ScreenData().Width = 1280;
  Frame();
  EXPECT_EQ(Passes("TemporalAa"), (Ints{2, 0}));
  SystemInfo::SupportedRenderTargetCount = 1;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}

TEST_F(AntiAliasing, RefusesAnUnknownEdgePreset) {
  On<AntiAliasFxModel>().Settings.EdgePreset = 4;
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_QualitySettings"), IsAbout(1, 0.063f, 0.0312f));
  On<AntiAliasFxModel>().Settings.EdgePreset = 5;
  // Preset 4 is still accepted and 5 is not; the error must be announced before the frame that
  // raises it.
  ExpectErrors(1);
  Frame();
}

TEST_F(Exposure, JumpsInItsFirstFrameThenAdaptsFromTheLast) {
  ScreenData().Width = 1919;
  ScreenData().Height = 1079;
  On<ExposureFxModel>().Settings = {.LowPercent = 100, .HighPercent = 100};
  Frame();
  EXPECT_EQ(Story(), "copy 959x539, Exposure:1 1x1, copy 1x1, Composite:0 screen");
  EXPECT_EQ(Records(DrawKind::Compute)[0].Points[0], Vector3(60, 34, 1));
  EXPECT_THAT(Draw("Exposure").Values.GetVector("_Limits"), IsAbout(0.9899f, 0.99f, 1 / 32.0f, 2));
  EXPECT_THAT(Draw("Exposure").Values.GetVector("_ScaleOffsetRes"), IsAbout(1 / 12.0f, 8 / 12.0f, 959, 539));
  Frame();
  const Ref<RenderTexture> written = Draw("Exposure").Targets[0];
  EXPECT_EQ(LastDraw().Values.GetTexture("_AutoExposure"), written);
  Frame();
  EXPECT_EQ(Passes("Exposure"), Ints{0});
  EXPECT_EQ(Draw("Exposure").Source, written);
  // Two textures take turns: what the last frame wrote is read while the other is written.
  EXPECT_NE(Draw("Exposure").Targets[0], written);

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
  // The focal length for a 60 degree view is 0.012 / tan(30°) = 0.020785, and 9.979215 is a focus
  // distance of 10 less that length.
  EXPECT_NEAR(lens.Y, 0.020785 * 0.020785 / (9.979215 * 5.6 * 0.048), 1e-8);
  EXPECT_FLOAT_EQ(lens.Z, 18 / 1080.0f);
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
  // No history, a fitting history, then one of another width: the blend is used in the middle case
  // alone.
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
  EXPECT_THAT(LastDraw().Values.GetVector("_GlowSettings"), IsAbout(0.5768f, 0.5f));
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("GLOW"));

  settings = {.Radius = -5, .AntiFlicker = true, .DirtTexture = Picture(2, 2)};
  // A radius of -5 still leaves one level, so no draw goes up again and the composite reads that
  // level directly.
  Frame();
  EXPECT_EQ(Passes("Glow"), (Ints{0, 1}));
  EXPECT_EQ(LastDraw().Values.GetTexture("_Glow"), Draw("Glow", 1).Targets[0]);
  EXPECT_EQ(Draw("Glow").Values.GetFloat("_PrefilterOffset"), -0.5f);
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("GLOW_WITH_DIRT"));
  settings.Radius = 100;
  Frame();
  EXPECT_EQ(Passes("Glow").size(), 32u);
}

TEST_F(Composite, FringeKeepsItsOwnSpectrumWhileItIsOn) {
  On<FringeFxModel>().Settings.Intensity = 1;
  Frame();
  EXPECT_EQ(LastDraw().Values.GetFloat("_FringeAmount"), 0.03f);
  const Ref<Texture> spectrum = LastDraw().Values.GetTexture("_FringeSpectrum");
  EXPECT_THAT(Cast<Texture2D>(*spectrum).GetPixels(), ElementsAre(Color::Red, Color::Green, Color::Blue));
  Frame();
  EXPECT_EQ(LastDraw().Values.GetTexture("_FringeSpectrum"), spectrum);
  profile->Get<FringeFxModel>().SetEnabled(false);
  Frame();
  // Switching the effect off destroys the spectrum that it made, which turns this reference false.
  EXPECT_FALSE(spectrum);
}

TEST_F(Composite, OnlyAStripIsALookupTable) {
  // A strip holds N tiles of N x N side by side, so its width must be the square of its height:
  // 256 = 16 * 16. The 15 checked below is N - 1.
  for (auto [width, height, isTaken] : {std::tuple{256, 32, false}, {255, 16, false}, {256, 16, true}}) {
    On<CustomLutFxModel>().Settings = {Picture(width, height), 0.5f};
    Frame();
    EXPECT_EQ(LastDraw().Keywords.contains("CUSTOM_LUT"), isTaken) << width << " x " << height;
  }
  EXPECT_THAT(LastDraw().Values.GetVector("_CustomLutSettings"), IsAbout(1 / 256.0f, 1 / 16.0f, 15, 0.5f));
}

TEST_F(Composite, AMaskedVignetteNeedsItsMask) {
  auto& settings = On<VignetteFxModel>().Settings;
  settings = {.Roundness = 0.5f, .Rounded = true};
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_VignetteShape"), IsAbout(1.35f, 1, 3.5f, 1));
  settings.Mode = VignetteFxSettings::Masked;
  Frame();
  EXPECT_THAT(LastDraw().Keywords, ElementsAre());
  settings.Mask = Picture(2, 2);
  Frame();
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("VIGNETTE_MASKED"));
}

TEST_F(Composite, DitheringGoesRoundItsTexturesAndPassesOverAMissingOne) {
  On<DitherFxModel>();
  Resources::Add(DitherFx::NoisePath(2), Ref<Object>(New<Mesh>()));
  Random::Script({0.25, 0.75});
  Frame();
  EXPECT_EQ(LastDraw().Values.GetTexture("_DitherNoise")->Name(), DitherFx::NoisePath(1));
  // Noise of 64 pixels is repeated 1920 / 64 = 30 and 1080 / 64 = 16.875 times; the offsets are
  // the two scripted random numbers.
  EXPECT_THAT(LastDraw().Values.GetVector("_DitherTiling"), IsAbout(30, 16.875f, 0.25f, 0.75f));
  Frame();
  EXPECT_THAT(LastDraw().Keywords, ElementsAre());
  // Frame n uses texture n modulo 64. The second frame found a mesh in place of texture 2 and left
  // dithering out, yet the count went on, so frame 1 + 1 + 62 = 64 comes back to texture 0.
  Frame(62);
  EXPECT_EQ(LastDraw().Values.GetTexture("_DitherNoise")->Name(), DitherFx::NoisePath(0));
}
