/*
 * Checks how the tone mapping and colour grading effects choose their passes, shrink the picture
 * to measure its brightness, and turn curves and lookup strips into textures. Most checks use the
 * recorded draws of the last frame; the lookup textures are also read directly.
 */
#include "extras/render/postfx/standalone/tone_mapping.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using ToneMappingTest = FxScene;

TEST_F(ToneMappingTest, FixedOperatorsTakeTheExposureOrACurve) {
  Ref<LegacyToneMapFx> map = view->AddComponent<LegacyToneMapFx>();
  // Operator 4 gets half of the exposure that the other two get.
  for (auto [chosen, pass, exposure] : {std::tuple{0, 6, 1.5f}, {2, 5, 1.5f}, {4, 7, 0.75f}}) {
    map->Operator = chosen;
    Frame();
    EXPECT_EQ(LastDraw().Pass, pass);
    EXPECT_EQ(LastDraw().Values.GetFloat("_Exposure"), exposure);
  }
  map->Operator = LegacyToneMapFx::UserCurve;
  // The curve ends at 4, so the shader scales its input by 1 / 4. Texel x holds the curve at x /
  // 255 of that range, which is 0.5 * x / 255 = x / 510.
  map->RemapCurve = AnimationCurve::Linear(0, 0, 4, 0.5f);
  Frame();
  EXPECT_EQ(LastDraw().Pass, 4);
  EXPECT_EQ(LastDraw().Values.GetFloat("_RangeScale"), 0.25f);
  for (int x = 0; x < 256; ++x) ASSERT_NEAR(map->CurveTexture->GetPixel(x, 0).G, x / 510.0f, 0.003f) << x;
}

TEST_F(ToneMappingTest, AdaptiveOperatorsMeasureThePicture) {
  Ref<LegacyToneMapFx> map = view->AddComponent<LegacyToneMapFx>();
  map->Operator = LegacyToneMapFx::Adaptive;
  map->AdaptiveTextureSize = 8;
  Frame();
  // The 8 x 8 copy is halved until one pixel is left. Pass 1 does the first halving, and plain
  // copies do the rest.
  EXPECT_EQ(Story(), "copy 8x8, ToneMap:1 4x4, copy 2x2, copy 1x1, ToneMap:3 1x1, ToneMap:0 screen");
  map->Operator = LegacyToneMapFx::AdaptiveWithWhite;
  Frame();
  // With a white point, pass 9 replaces the plain copies.
  EXPECT_EQ(Passes("ToneMap"), (Ints{1, 9, 9, 2, 10}));
  EXPECT_THAT(LastDraw().Values.GetVector("_Settings"), IsAbout(0.4f, 0.4f, 0.4f, 4));
  // An unknown operator reports an error but still shows the picture.
  map->Operator = 7;
  ExpectErrors(1);
  Frame();
  EXPECT_EQ(ShaderOf(LastDraw()), "copy");
}

TEST_F(ToneMappingTest, AutoExposureReducesThePictureToOnePixel) {
  ScreenData().Width = 5;
  ScreenData().Height = 2;
  view->AddComponent<AutoExposureFx>();
  Frame();
  // Halves are rounded down, but no side falls below 1: 5 x 2, 2 x 1, 1 x 1.
  EXPECT_EQ(Story(), "Luminance 5x2, Reduce 2x1, Reduce 1x1, Adapt 1x1, Stretch screen");
  EXPECT_THAT(Draw("Adapt").Values.GetVector("_Settings"), IsAbout(0.02f, 0.2f, 0.6f));
  const Ref<Texture> written = LastDraw().Values.GetTexture("_Adapted");
  runtime.Frame(0.001f);
  // The adaptation continues from the texture that the previous frame wrote.
  EXPECT_EQ(Draw("Adapt").Source, written);
  // The very short frame does not lower this value below 0.01.
  EXPECT_EQ(Draw("Adapt").Values.GetVector("_Settings").X, 0.01f);
}

TEST_F(ToneMappingTest, CurvesAreBakedOnRequest) {
  Ref<CurveGradeFx> grade = view->AddComponent<CurveGradeFx>();
  // The curve runs from 2 down to -2, so its ends are limited to white and black. Row 1 of the
  // texture is green, and row 2 is blue.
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
  // The count covers both frames and the call above: the second frame does not bake again, and
  // neither does a call with a curve missing.
  EXPECT_EQ(channels.ApplyCount(), 1);
}

TEST_F(ToneMappingTest, AStripIsConvertedToACube) {
  Ref<LutGradeFx> grade = view->AddComponent<LutGradeFx>();
  Frame();
  // Red varies fastest, then green, then blue: red is 3 / 15 = 0.2 and green 15 / 15 = 1.
  EXPECT_EQ(grade->LookupTexture->GetPixels()[3 + 16 * 15], Color(0.2f, 1, 0));
  Ref<Texture2D> strip = Picture(16, 4);
  // The strip holds four slices of 4 x 4, one for each blue. Column 9 is red 1 in slice 2, and row
  // 0 becomes green 3 because the rows are flipped.
  strip->SetPixel(2 * 4 + 1, 0, Color::Red);
  grade->ConvertStrip(strip, "warm.png");
  Frame();
  EXPECT_EQ(grade->LookupTexture->GetPixels()[1 + 4 * 3 + 16 * 2], Color::Red);
  // These map colours to texel centres: (4 - 1) / 4 and 1 / (2 * 4).
  EXPECT_EQ(LastDraw().Values.GetFloat("_Scale"), 0.75f);
  EXPECT_EQ(LastDraw().Values.GetFloat("_Offset"), 0.125f);
  EXPECT_EQ(grade->SourcePath, "warm.png");
  // A strip must be as wide as its height squared, and 15 * 15 is not 256. The old cube stays, but
  // the path is cleared.
  grade->ConvertStrip(Picture(256, 15), "bad.png");
  EXPECT_EQ(std::tuple(grade->LookupTexture->Width(), grade->SourcePath, Warnings()), std::tuple(4, "", 1));
}
