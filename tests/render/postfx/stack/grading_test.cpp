/*
 * Checks the conversion of the colour wheels, the curves, and the baking of both into a lookup
 * table. The wheel and curve tests call the functions directly, while the others render frames and
 * read the values of the bake pass and of the final pass, which uses the table.
 */
#include "render/postfx/stack/grading.h"

#include "render/postfx/stack_scene.h"

using namespace test;
using Grading = StackScene;

TEST(GradingWheels, AreNeutralAtZeroAndClamped) {
  const struct {
    Vector3 (*Convert)(const Color&);
    float Neutral, AlphaOnly, Most;  // results for an alpha of 0, -0.3 and 100
    Vector3 Red;
  } cases[] = {{GradingFx::LiftParams, 0, -0.3f, 1, {0.2f, -0.1f, -0.1f}},
               {GradingFx::GammaParams, 1, 1.3158f, 0.002f, {0.5f, 1.4142f, 1.4142f}},
               {GradingFx::GainParams, 1, 0.7f, 4, {2, 0.7071f, 0.7071f}},
               {GradingFx::SlopeParams, 1, 0.85f, 2, {1.2f, 0.9f, 0.9f}},
               {GradingFx::PowerParams, 1, 1.1765f, 0.5f, {0.8333f, 1.1111f, 1.1111f}},
               {GradingFx::OffsetParams, 0, -0.15f, 0.8f, {0.1f, -0.05f, -0.05f}}};
  for (const auto& each : cases) {
    EXPECT_EQ(each.Convert(Color::Clear), Vector3::One * each.Neutral);
    // Alpha shifts all channels alike. The slope takes half of it, 1 - 0.15 = 0.85, and the power
    // is the reciprocal, 1 / 0.85 = 1.1765.
    EXPECT_NEAR(each.Convert({0, 0, 0, -0.3f}).Y, each.AlphaOnly, 1e-4f);
    EXPECT_NEAR(each.Convert({0, 0, 0, 100}).Z, each.Most, 1e-4f);
    // A colour moves the channels against each other: the red lift adds up to 0, and the red gain
    // multiplies to 2 * 0.7071 * 0.7071 = 1.
    EXPECT_THAT(each.Convert({0.5f, 0, 0, 0}), IsWithin(each.Red, 2e-4f));
  }
}

TEST(GradingWheels, WhiteBalanceIsNeutralAtDaylight) {
  // The conversion is not exact, so neutral needs a wider tolerance.
  EXPECT_THAT(GradingFx::WhiteBalance(0, 0), IsWithin(Vector3::One, 0.002f));
  const Vector3 warm = GradingFx::WhiteBalance(55, 0);
  EXPECT_GT(warm.X, 1.05f);
  EXPECT_LT(warm.Z, 0.7f);
}

TEST(GradingCurves, HueCurveIsCyclic) {
  GradingCurve curve({{0.25f, 0}, {0.75f, 1}}, 0.5f, true, {0, 1});
  curve.Cache();
  // The loop leads from 1 at 0.75 to 0 at 1.25. Position 0 or 1 lies halfway, so both ends meet at
  // 0.5.
  EXPECT_FLOAT_EQ(curve.Evaluate(0), 0.5f);
  EXPECT_FLOAT_EQ(curve.Evaluate(1), 0.5f);
  curve.Loop = false;
  // Without the loop the first key holds to the left.
  EXPECT_EQ(curve.Evaluate(0), 0);
  // A single key gives its own value and not the zero value of 0.5.
  EXPECT_EQ(GradingCurve({{0.5f, 0.2f}}, 0.5f, true, {0, 1}).Evaluate(0), 0.2f);
}

TEST_F(Grading, BakesTheDefaultSettings) {
  On<GradingFxModel>();
  Frame();
  // The table is a strip of 32 squares with 32 x 32 pixels.
  EXPECT_EQ(Story(), "GradingBake:0 1024x32, Composite:0 screen");
  const PropertyValues values = Draw("GradingBake").Values;
  // After the size come half a texel in both directions, 0.5 / 1024 and 0.5 / 32, and the factor
  // 32 / 31.
  EXPECT_THAT(values.GetVector("_LutGeometry"), IsAbout(32, 1 / 2048.0f, 1 / 64.0f, 32 / 31.0f));
  EXPECT_THAT(values.GetVector("_Neutral1"), IsAbout(0.2f, 0.29f, 0.24f, 0.272f));
  EXPECT_THAT(values.GetVector("_Neutral2"), IsAbout(0.02f, 0.3f, 5.3f, 1));
  EXPECT_THAT(values.GetVector("_Gamma"), IsAbout(1, 1, 1));
  const auto& curves = Cast<Texture2D>(*values.GetTexture("_Curves"));
  EXPECT_THAT(curves.GetPixel(127, 0), IsAbout(0.5f, 0.5f, 0.5f, 0.5f));
  // The second row holds curves that change nothing, so the value equals the position, 127 / 128.
  EXPECT_THAT(curves.GetPixel(127, 1), IsWithin(Vector4::One * (127 / 128.0f), 1e-4f));
  EXPECT_THAT(LastDraw().Values.GetVector("_GradingLutSettings"), IsAbout(1 / 1024.0f, 1 / 32.0f, 31));
}

TEST_F(Grading, BakesAgainOnlyAfterAChangeOrWhenTheTextureIsLost) {
  On<GradingFxModel>();
  // The log shows the last frame only, and the table was baked in the first.
  Frame(2);
  EXPECT_EQ(Story(), "Composite:0 screen");
  Grade([](GradingSettings& settings) {
    settings.ToneMap.ToneMapper = ToneMapSettings::Filmic;
    settings.Basic = {.PostExposure = 2, .HueShift = 90};
  });
  Frame();
  EXPECT_THAT(Draw("GradingBake").Keywords, testing::ElementsAre("TONE_FILMIC"));
  // The shader takes the hue as a part of the full circle: 90 / 360 = 0.25.
  EXPECT_EQ(Draw("GradingBake").Values.GetFloat("_HueShift"), 0.25f);
  // The exposure counts in powers of two, 2 ^ 2 = 4, and is applied in the final pass.
  EXPECT_FLOAT_EQ(LastDraw().Values.GetFloat("_ExposureMultiplier"), 4);
  // Releasing the texture loses its content while the settings stay the same, so only the check
  // for a lost texture can cause this bake.
  profile->Get<GradingFxModel>().BakedLut->Release();
  Show(DebugViewFxSettings::LogGrading);
  Frame();
  EXPECT_EQ(Passes("GradingBake"), Ints{0});
  EXPECT_THAT(LastDraw().Keywords, testing::ElementsAre("GRADING_LOG_VIEW"));
}
