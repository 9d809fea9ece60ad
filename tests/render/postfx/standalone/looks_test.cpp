/*
 * Checks the effects that change the look of the finished picture: shafts, vignette, edge filters,
 * tone mapping, colour grading, fog and grain. The suite names are aliases of one fixture, so the
 * tests share its helpers while each test gets a fixture object of its own. A test adds an effect,
 * draws a frame and compares the log, often after changing a setting and drawing again. Several
 * expected values are worked out from the picture of 1920x1080.
 */
#include "render/postfx/fx_scene.h"
#include "render/postfx/standalone/edge_filters.h"
#include "render/postfx/standalone/film_grain.h"
#include "render/postfx/standalone/lens_vignette.h"
#include "render/postfx/standalone/light_shafts.h"
#include "render/postfx/standalone/screen_fog.h"
#include "render/postfx/standalone/tone_mapping.h"

using namespace test;
using LensLooks = FxScene;
using EdgeFilters = FxScene;
using ToneMapping = FxScene;
using ScreenFog = FxScene;
using FilmGrain = FxScene;

TEST_F(LensLooks, ShaftsReachFartherInEachStepAndNeedTheLightAhead) {
  Ref<LightShaftsFx> shafts = view->AddComponent<LightShaftsFx>();
  Frame();
  for (int i = 0; float steps : {1, 6, 12, 18}) {
    EXPECT_FLOAT_EQ(Draw("LightShafts", ++i).Values.GetVector(BlurOffsetsId).X, 2.5f * steps / 768);
  }
  EXPECT_THAT(LastDraw().Values.GetVector("_LightColor"), IsAbout(1.15f, 1.15f, 1.15f, 1.15f));

  shafts->LightTransform = GameObject::Create("Sun")->GetTransform();
  shafts->LightTransform->SetPosition({0, 0, -5});
  shafts->UseDepthTexture = false;
  // With zero iterations, the story still has two draws of pass 1, the least that the radial blur
  // does.
  shafts->Resolution = shafts->RadialBlurIterations = 0;
  shafts->BlendMode = 1;
  Frame();
  EXPECT_EQ(Story("LightShafts"),
            "LightShafts:3 480x270, LightShafts:1 480x270, LightShafts:1 480x270, LightShafts:4 screen");
  // Without the depth texture, the sky is drawn into a texture that has to be cleared first. The
  // first shaft pass then reads that same texture.
  EXPECT_EQ(Records(DrawKind::Clear)[0].Targets[0], Draw("LightShafts").Values.GetTexture("_Sky"));
  EXPECT_EQ(LastDraw().Values.GetColor("_LightColor"), Color::Clear);
}

TEST_F(LensLooks, TheVignetteIsDrawnOnlyWhenItShows) {
  Ref<LensVignetteFx> lens = view->AddComponent<LensVignetteFx>();
  // At zero intensity the vignette's own pass is left out, and the aberration reads the picture
  // directly. Setting Blur below brings the pass back, together with the blurred copy that it
  // needs.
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
  // The fourth blur draw is horizontal. Its offset is multiplied by 1080 / 1920 = 0.5625, so that
  // the blur is as wide as it is high on a wide screen.
  EXPECT_THAT(Draw("SeparableBlur", 3).Values.GetVector(BlurOffsetsId) * 512, IsAbout(0.75f * 0.5625f, 0));
}

TEST_F(EdgeFilters, EachMethodHasItsShaderAndOnlyOneIsNeeded) {
  Ref<MultiAaFx> filter = view->AddComponent<MultiAaFx>();
  filter->SharpVariant = filter->ShowNormals = true;
  FxShader("AaPlain")->IsSupported = false;
  // Methods count from 0. Number 3 copies the picture because AaPlain is not supported, and number
  // 7 because it has no shader.
  for (int method = 0; const char* story : {"AaFast screen", "AaTuned screen", "AaAnisotropic screen", "copy screen",
                                            "AaFromNormals:1 screen", "AaSupersampling screen",
                                            "AaDirectional:0 1920x1080, AaDirectional:2 screen", "copy screen"}) {
    filter->Method = method++;
    Frame();
    EXPECT_EQ(Story(), story);
  }
  // Method is still 7 here, yet the loss of this one shader disables the whole filter, unlike that
  // of AaPlain.
  FxShader("AaSupersampling")->IsSupported = false;
  Frame();
  EXPECT_FALSE(filter->Enabled());
}

TEST_F(EdgeFilters, AnOutlineAsksForWhatItsModeReads) {
  Ref<EdgeOutlineFx> outline = view->AddComponent<EdgeOutlineFx>();
  Frame();
  outline->Mode = 0;
  outline->NormalsSensitivity = 3;
  Frame();
  EXPECT_EQ(Story(), "Outline:0 screen");
  EXPECT_EQ(camera->DepthTextures(), 3);
  // NormalsSensitivity fills Y and W, while X and Z keep the other sensitivity at 1.
  EXPECT_THAT(LastDraw().Values.GetVector("_Sensitivity"), IsAbout(1, 3, 1, 3));
}

TEST_F(ToneMapping, FixedOperatorsTakeTheExposureOrACurve) {
  Ref<LegacyToneMapFx> map = view->AddComponent<LegacyToneMapFx>();
  // Each entry holds the operator, its pass and its exposure. Only the first names std::tuple,
  // since that is enough to fix the type of the list.
  for (auto [chosen, pass, exposure] : {std::tuple{0, 6, 1.5f}, {2, 5, 1.5f}, {4, 7, 0.75f}}) {
    map->Operator = chosen;
    Frame();
    EXPECT_EQ(LastDraw().Pass, pass);
    EXPECT_EQ(LastDraw().Values.GetFloat("_Exposure"), exposure);
  }
  map->Operator = LegacyToneMapFx::UserCurve;
  map->RemapCurve = AnimationCurve::Linear(0, 0, 4, 0.5f);
  Frame();
  EXPECT_EQ(LastDraw().Pass, 4);
  // The curve ends at 4, so the scale is 1 / 4 and the 256 texels cover 0 to 4. Texel x then holds
  // 0.5 * x / 255 = x / 510. The tolerance leaves room for rounding to bytes, which is off by
  // 0.002 at most.
  EXPECT_EQ(LastDraw().Values.GetFloat("_RangeScale"), 0.25f);
  for (int x = 0; x < 256; ++x) ASSERT_NEAR(map->CurveTexture->GetPixel(x, 0).G, x / 510.0f, 0.003f) << x;
}

TEST_F(ToneMapping, AdaptiveOperatorsMeasureThePicture) {
  Ref<LegacyToneMapFx> map = view->AddComponent<LegacyToneMapFx>();
  map->Operator = LegacyToneMapFx::Adaptive;
  map->AdaptiveTextureSize = 8;
  Frame();
  // The measured picture is halved from 8 to 1 before the adapted value is made from it.
  EXPECT_EQ(Story(), "copy 8x8, ToneMap:1 4x4, copy 2x2, copy 1x1, ToneMap:3 1x1, ToneMap:0 screen");
  map->Operator = LegacyToneMapFx::AdaptiveWithWhite;
  Frame();
  // Here the steps to 2x2 and 1x1 are draws of pass 9 instead of plain copies.
  EXPECT_EQ(Passes("ToneMap"), (Ints{1, 9, 9, 2, 10}));
  EXPECT_THAT(LastDraw().Values.GetVector("_Settings"), IsAbout(0.4f, 0.4f, 0.4f, 4));
  // An operator that the effect doesn't know logs one error, but the picture still reaches the
  // screen.
  map->Operator = 7;
  ExpectErrors(1);
  Frame();
  EXPECT_EQ(ShaderOf(LastDraw()), "copy");
}

TEST_F(ToneMapping, AutoExposureReducesToOnePixelAndTakesTurns) {
  ScreenData().Width = 5;
  ScreenData().Height = 2;
  view->AddComponent<AutoExposureFx>();
  Frame();
  // Sizes are halved, rounded down and kept at 1 or more: 5x2 becomes 2x1 and then 1x1.
  EXPECT_EQ(Story(), "Luminance 5x2, Reduce 2x1, Reduce 1x1, Adapt 1x1, Stretch screen");
  EXPECT_THAT(Draw("Adapt").Values.GetVector("_Settings"), IsAbout(0.02f, 0.2f, 0.6f));
  // Kept for the next frame, which must read the texture written in this one while it writes to
  // another.
  const Ref<Texture> written = LastDraw().Values.GetTexture("_Adapted");
  runtime.Frame(0.001f);
  EXPECT_EQ(Draw("Adapt").Source, written);
  EXPECT_EQ(Draw("Adapt").Values.GetVector("_Settings").X, 0.01f);
}

TEST_F(ToneMapping, CurvesAreBakedOnRequest) {
  Ref<CurveGradeFx> grade = view->AddComponent<CurveGradeFx>();
  // Runs from 2 down to -2, beyond what a texel can hold: row 1, the green one, starts at white
  // and ends at black.
  grade->GreenCurve = AnimationCurve::Linear(0, 2, 1, -2);
  grade->DepthCorrection = grade->SelectiveCorrection = true;
  Frame(2);
  EXPECT_EQ(Story(), "CurvesByDepth 1920x1080, ReplaceColor screen");
  const auto& channels = Cast<Texture2D>(*Draw("CurvesByDepth").Values.GetTexture("_Channels"));
  EXPECT_EQ(channels.GetPixel(0, 1), Color::White);
  EXPECT_EQ(channels.GetPixel(255, 1), Color::Black);
  EXPECT_EQ(channels.GetPixel(0, 2), Color::Black);
  grade->BlueCurve.reset();
  grade->BakeCurves();
  // Two frames have uploaded the texture just once. Baking with a missing curve leaves it alone,
  // so the count stays at 1.
  EXPECT_EQ(channels.ApplyCount(), 1);
}

TEST_F(ToneMapping, AStripBecomesACube) {
  Ref<LutGradeFx> grade = view->AddComponent<LutGradeFx>();
  Frame();
  // The default table changes nothing: red 3, green 15 and blue 0 of 16 steps give 3 / 15 = 0.2, 1
  // and 0.
  EXPECT_EQ(grade->LookupTexture->GetPixels()[3 + 16 * 15], Color(0.2f, 1, 0));
  Ref<Texture2D> strip = Picture(16, 4);
  // The strip holds four squares of 4x4 side by side, one for each blue. Column 9 is red 1 in
  // square 2. Row 0 becomes green 3, as the rows are turned over, so the texel lands at 1 + 4 * 3
  // + 16 * 2 = 45.
  strip->SetPixel(2 * 4 + 1, 0, Color::Red);
  grade->ConvertStrip(strip, "warm.png");
  Frame();
  EXPECT_EQ(grade->LookupTexture->GetPixels()[1 + 4 * 3 + 16 * 2], Color::Red);
  // These map 0 to 1 onto the centres of the outer texels: (4 - 1) / 4 and 1 / (2 * 4).
  EXPECT_EQ(LastDraw().Values.GetFloat("_Scale"), 0.75f);
  EXPECT_EQ(LastDraw().Values.GetFloat("_Offset"), 0.125f);
  EXPECT_EQ(grade->SourcePath, "warm.png");
  // The width must be the square of the height, but 15 * 15 is 225. The table of width 4 stays in
  // use, with one warning.
  grade->ConvertStrip(Picture(256, 15), "bad.png");
  EXPECT_EQ(std::tuple(grade->LookupTexture->Width(), grade->SourcePath, Warnings()), std::tuple(4, "", 1));
}

TEST_F(ScreenFog, GetsTheCornersOfTheViewAndTheScenesFog) {
  camera->FieldOfView = 90;
  camera->FarClipPlane = 9;
  view->GetTransform()->SetPose({0, 1, 0}, Quaternion::Euler(0, 90, 0));
  RenderSettings::FogMode = 1;
  RenderSettings::FogStartDistance = 100;
  Ref<HeightFogFx> fog = view->AddComponent<HeightFogFx>();
  Frame();
  const PropertyValues values = LastDraw().Values;
  // At 90 degrees, the far plane at 9 reaches 9 up and 9 * 16 / 9 = 16 sideways. The camera looks
  // along +x, which puts its left at +z. Row 0 is thus the top left corner and row 2 the bottom
  // right one, both relative to the camera.
  EXPECT_THAT(values.GetMatrix("_FrustumCorners").GetRow(0), IsAbout(9, 9, 16));
  EXPECT_THAT(values.GetMatrix("_FrustumCorners").GetRow(2), IsAbout(9, -9, -16));
  EXPECT_THAT(values.GetVector("_Height"), IsAbout(1, 0, 1, 1));
  // Z and W make the linear fog: a distance of 100 gives 1.5 - 0.5 = 1, and 300 gives 0.
  EXPECT_THAT(values.GetVector("_SceneFog"), IsAbout(0.012f, 0.0144f, -0.005f, 1.5f));
  for (auto [distance, height, story] : {std::tuple{true, false, "ScreenFog:1 screen"},
                                         {false, true, "ScreenFog:2 screen"},
                                         {false, false, "copy screen"}}) {
    fog->DistanceFog = distance;
    fog->UsesHeight = height;
    Frame();
    EXPECT_EQ(Story(), story);
  }
}

TEST_F(ScreenFog, TintedStartsAtFullDensity) {
  Ref<TintedHeightFogFx> fog = view->AddComponent<TintedHeightFogFx>();
  fog->DensityScale = 5;
  fog->FogColor = Color::Blue;
  Frame();
  fog->DensityScale *= 3;
  Frame();
  // W is the density relative to that of the first frame, 15 / 5. That frame has to be drawn
  // before the density changes.
  EXPECT_EQ(LastDraw().Values.GetVector("_Height").W, 3);
  EXPECT_EQ(LastDraw().Values.GetColor("_FogColor"), Color::Blue);
}

TEST_F(FilmGrain, TilesShowRandomTexels) {
  Ref<GrainTileFx> grain = view->AddComponent<GrainTileFx>();
  Frame();
  EXPECT_EQ(std::pair(Story(), Warnings()), std::pair(std::string("copy screen"), 1));
  grain->NoiseTexture = Picture(8, 8);
  Random::Script({0.3, 0.9});
  Frame();
  const auto vertices = Draw("GrainTiles").Shape.Vertices;
  // Tiles of 64 pixels: 1920 / 64 = 30 across and 1080 / 64, rounded up to 17, down, with four
  // vertices each.
  EXPECT_EQ(vertices.size(), 30u * 17 * 4);
  // A tile shows a single texel. 0.3 * 8 is cut to 2 and 0.9 * 8 to 7, and the far corner lies one
  // texel further, at 3 / 8 and 8 / 8.
  EXPECT_EQ(vertices[2].Uv, Vector2(0.375f, 1));
  EXPECT_EQ(vertices[2].Position, Vector3(64 / 1920.0f, 64 / 1080.0f, 0.1f));
  EXPECT_THAT(LastDraw().Values.GetVector("_MidGrey"), IsAbout(0.2f, 1.25f, -5));

  grain->Softness = 1;
  Frame();
  EXPECT_EQ(Story(), "GrainTiles:2 19x10, GrainTiles:1 screen");
  grain->ComputeGrain = grain->Monochrome = true;
  Frame();
  EXPECT_EQ(Passes("GrainTilesCompute"), (Ints{3, 4}));
}

TEST_F(FilmGrain, ScratchesStayForTheirTime) {
  Ref<GrainScratchFx> film = view->AddComponent<GrainScratchFx>();
  film->GrainTexture = film->ScratchTexture = Picture(120, 120);
  film->Monochrome = false;
  film->ScratchJitter = 0;
  film->YuvShader->IsSupported = false;
  // The first number sets how long the scratch stays, the next two its place and the last two that
  // of the grain.
  Random::Script({0.25, 0.1, 0.2, 0.3, 0.4});  // 0.05 s
  Frame();
  EXPECT_EQ(Story(), "OldFilmRgb screen");
  EXPECT_THAT(LastDraw().Values.GetVector("_GrainPlacing"), IsAbout(0.3f, 0.4f, 8, 4.5f));
  Frame();
  // The scratch is still in the place chosen a frame ago. Z and W are the screen divided by the
  // texture: 1920 / 120 and 1080 / 120.
  EXPECT_THAT(LastDraw().Values.GetVector("_ScratchPlacing"), IsAbout(0.1f, 0.2f, 16, 9));
  Random::Script({0.25, 0.7, 0.8});
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_ScratchPlacing"), IsAbout(0.7f, 0.8f, 16, 9));
}
