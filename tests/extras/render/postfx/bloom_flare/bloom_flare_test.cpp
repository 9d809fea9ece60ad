/*
 * Renders frames with the bloom and flare effect and compares the recorded draws: their passes,
 * target sizes, shader values and textures. The fixture reduces the effect to a short chain, and
 * the tests switch on the stages they examine. An index given to Draw is a position in the list of
 * passes of that shader, so a pass added early in the chain shifts the later indexes. Refs that
 * turn false show that a texture or material was destroyed.
 */
#include "extras/render/postfx/bloom_flare/bloom_flare_effect.h"
#include "render/postfx/fx_scene.h"

using namespace test;

namespace {

/// Has an effect with two levels, without blur and optional stages.
class BloomAndFlare : public FxScene {
 protected:
  BloomAndFlare() {
    effect->SetLevels(2);
    effect->LevelIterations = {};
    effect->GradientRamp.Enabled = effect->StarGlare.Enabled = false;
  }
  // The comma operator draws the frame before its passes are read.
  Ints Work() { return Frame(), Passes("BloomFlare"); }

  // Initialized before the constructor's body runs, which already changes the effect.
  Ref<BloomFlareEffect> effect = view->AddComponent<BloomFlare>();
  const BloomFlareIds& ids = BloomFlareShared::InitPropertyIds();
};

}  // namespace

TEST_F(BloomAndFlare, LevelsAreHalvedThenCombinedFromTheSmallest) {
  // Half of 10 x 6 is 5 x 3. Further halves are rounded up, so the three levels have 3 x 2, 2 x 1
  // and 1 x 1 pixels, and the way back up passes through the same sizes.
  ScreenData().Width = 10;
  ScreenData().Height = 6;
  effect->DownScaleMode = 1;
  effect->SetLevels(3);
  effect->LevelWeights = {1, 2, 3};
  Frame();
  EXPECT_EQ(Story(),
            "BloomFlare:0 5x3, BloomFlare:10 3x2, BloomFlare:9 2x1, BloomFlare:9 1x1, BloomFlare:17 2x1, BloomFlare:18 "
            "3x2, BloomFlare:18 5x3, BloomFlareComposite:35 screen");
  const PropertyValues values = LastDraw().Values;
  EXPECT_EQ(values.GetTexture(ids.Levels[0])->Width(), 5);
  // The shader's first weight is 3, although the list set above starts with 1.
  EXPECT_EQ(values.GetFloat(ids.LevelWeights[0]), 3);
  EXPECT_THAT(values.GetVector(ids.Range), IsAbout(500, 0.002f));
  EXPECT_THAT(values.GetVector(ids.Threshold), IsAbout(0.8f, 0.53f, 1, 1));

  effect->SetChosenLevel(2);
  effect->SetLevels(0);
  effect->SkipUpSampling = effect->GradientRamp.Enabled = true;
  effect->PrefilterMask = Picture(2, 2);
  // The mask turns the first pass from 0 into 1, and without upsampling neither 17 nor 18 runs.
  EXPECT_EQ(Work(), (Ints{1, 11, 6, 14, 15}));
  EXPECT_EQ(LastDraw().Pass, 11);
}

TEST_F(BloomAndFlare, RemembersItsLargestLevelUntilTheFormatChanges) {
  effect->SetHistory(true);
  // The first frame has nothing to remember, so it halves with pass 10 and then copies the level.
  // The next frame reads that copy in pass 12.
  EXPECT_EQ(Work(), (Ints{0, 10, 9, 17, 18}));
  const Ref<RenderTexture> history = Draw("copy").Targets[0];
  EXPECT_EQ(Work(), (Ints{0, 12, 9, 17, 18}));
  EXPECT_EQ(Draw("BloomFlare", 1).Values.GetTexture(ids.Auxiliary[0]), history);
  // Two rounds of blur, 14 and 15, now follow the halving. The history moves to the end of the
  // blur, whose last pass becomes 16, and the halving is 10 again.
  effect->LevelIterations[0] = 2;
  EXPECT_EQ(Work(), (Ints{0, 10, 14, 15, 14, 16, 9, 17, 18}));
  // A new format makes the old history useless: it is destroyed, and the blur ends with the plain
  // pass 15 for one frame.
  effect->SetHdr(true);
  EXPECT_FALSE(history);
  EXPECT_EQ(Work(), (Ints{0, 10, 14, 15, 14, 15, 9, 17, 18}));
  const Ref<RenderTexture> second = Draw("copy").Targets[0];
  EXPECT_EQ(second->Format(), RenderTextureFormat::DefaultHDR);
  const Ref<Material> composite = LastDraw().Material;
  Object::DestroyImmediate(effect);
  EXPECT_FALSE(second || composite);
}

TEST_F(BloomAndFlare, EachDebugViewEndsWithItsOwnPass) {
  // The optional stages are on so that the views which show them have something to draw.
  effect->SecondThresholdOn = effect->LineStreaks.Enabled = effect->GradientRamp.Enabled = effect->StarGlare.Enabled =
      true;
  // The index is the debug view. A CompositePass of -1 means that the last draw does not use the
  // composite shader: view 6 ends after pass 15, while view 9 goes on to pass 18 and composite
  // pass 17.
  const struct {
    int LastPass, CompositePass;
  } views[] = {{18, 31}, {18, 16}, {33, -1}, {0, -1}, {18, 31}, {29, -1}, {15, -1}, {20, -1}, {18, 18}, {18, 17}};
  for (int shown = 0; shown < 10; ++shown) {
    effect->DebugView = shown;
    EXPECT_EQ(Work().back(), views[shown].LastPass) << shown;
    EXPECT_EQ(ShaderOf(LastDraw()) == "BloomFlareComposite" ? LastDraw().Pass : -1, views[shown].CompositePass)
        << shown;
    EXPECT_TRUE(LastDraw().Targets.empty());
    // Views that stop early must release their temporary textures too.
    EXPECT_EQ(OpenTemporaries(), 0);
  }
}

TEST_F(BloomAndFlare, AnExternalTargetGetsOnlyTheBloom) {
  effect->ExternalTarget = New<RenderTexture>(64, 64, 0);
  view->GetTransform()->SetEulerAngles({0, -30, 0});
  Frame();
  EXPECT_THAT(Story(), testing::EndsWith("BloomFlareComposite:19 64x64, copy screen"));
  const PropertyValues values = Draw("BloomFlareComposite").Values;
  // The target gets none of the source picture, which reaches the screen through the separate
  // copy.
  EXPECT_EQ(Vector2(values.GetFloat(ids.SourceMix), values.GetFloat(ids.BloomMix)), Vector2(0, 1));
  // The heading of -30 degrees appears as cos 30 = 0.866 and sin 30 = 0.5.
  EXPECT_THAT(values.GetMatrix(ids.StarburstRotation).GetRow(0), IsAbout(0.866f, 0.5f));
}

TEST_F(BloomAndFlare, AMissingShaderDisablesTheObject) {
  Shader::Remove(FxShaderName("BloomFlare"));
  ExpectErrors(1);
  // The fixture's effect was made while the shader still existed, so the expected error comes from
  // this second component.
  view->AddComponent<BloomFlare>();
  EXPECT_FALSE(view->ActiveSelf());
}

TEST_F(BloomAndFlare, EarlyStreaksChangeTheBloomAndLateOnesACopy) {
  BloomLineStreaks& streaks = effect->LineStreaks;
  streaks.Enabled = streaks.Early = true;
  EXPECT_EQ(Work(), (Ints{0, 10, 9, 27, 27, 27, 29, 17, 18}));
  // Draw 6 is pass 29, which writes into the target of the first halving. The upsampling that
  // follows therefore includes the streaks.
  EXPECT_EQ(Draw("BloomFlare", 6).Targets, Draw("BloomFlare", 1).Targets);
  // Tap i lies at i / 7 - 0.5 along the streak. Tap 0 is at -0.5, and a horizontal offset is
  // scaled by 540 / 960, which gives -0.28125. At 90 degrees, tap 6 is at 5 / 14 without that
  // factor.
  EXPECT_THAT(Draw("BloomFlare", 3).Values.GetVector(ids.Taps[0]), IsAbout(-0.28125f, 0));
  streaks.Early = false;
  streaks.Angle = 90;
  streaks.SetShape(0);
  EXPECT_EQ(Work(), (Ints{0, 10, 9, 27, 27, 28, 17, 18}));
  EXPECT_NE(Draw("BloomFlare", 5).Targets, Draw("BloomFlare", 1).Targets);
  EXPECT_THAT(Draw("BloomFlare", 3).Values.GetVector(ids.Taps[6]), IsAbout(0, 0.5f * 5 / 7));
  streaks.SetShape(3);
  EXPECT_EQ(Work(), (Ints{0, 10, 9, 17, 18}));
}

TEST_F(BloomAndFlare, TheRampTextureContainsTheGradient) {
  BloomGradientRamp& ramp = effect->GradientRamp;
  // Read before any frame in this test, so the texture must be filled as soon as the effect
  // exists.
  EXPECT_EQ(ramp.RampTexture->GetPixel(255, 0), Color::Red);
  EXPECT_THAT(ramp.RampTexture->GetPixel(64, 0), IsWithin(Color::Blue, 0.01f));
  ramp.SetIntensity(2);
  ramp.SetFactorB(-1);
  ramp.Enabled = true;
  Frame();
  EXPECT_EQ(Draw("BloomFlare", 3).Values.GetVector(ids.RampColorA).X, 1.6f);
  // A negative factor counts as 0, so the ramp cannot subtract light.
  EXPECT_EQ(Draw("BloomFlare", 3).Values.GetVector(ids.RampColorB).X, 0);
  EXPECT_EQ(LastDraw().Values.GetTexture(ids.RampResult), Draw("BloomFlare", 3).Targets[0]);
}

TEST_F(BloomAndFlare, GlareTapsFadeAlongTheirRay) {
  BloomStarGlare& glare = effect->StarGlare;
  glare.Enabled = true;
  glare.SetPreset(5);
  glare.Set(&BloomStarGlare::MaxPasses, 2);
  // Eight draws of pass 2 are two passes for each of four rays. Pass 22 then joins the rays.
  EXPECT_EQ(Work(), (Ints{0, 10, 9, 2, 2, 2, 2, 2, 2, 2, 2, 22, 17, 18}));
  // A matrix holds four taps, one in a row: tap 7 is row 3 of the second matrix. Taps 8 to 15
  // mirror taps 0 to 7.
  auto tap = [&](int draw, const BloomFlareIds::List& matrices, int i) {
    return Draw("BloomFlare", draw).Values.GetMatrix(matrices[i / 4]).GetRow(i % 4);
  };
  // The bloom has 960 x 540 pixels. The first pass is grey. The second pass reaches four times as far, and is less
  // grey.
  const float exponent = 0.4742f * 280 / 1500 * 1.2f, first = 0.17f * 0.5f * 0.63f * std::pow(0.95f, 7 * exponent);
  EXPECT_THAT(tap(3, ids.GlareOffsets, 7) * 960, IsAbout(7, 0));
  EXPECT_THAT(tap(3, ids.GlareWeights, 15), IsAbout(first, first, first));
  EXPECT_THAT(tap(4, ids.GlareOffsets, 15) * 960, IsAbout(-28, 0));
  EXPECT_THAT(tap(4, ids.GlareWeights, 7),
              IsWithin(Vector3(0.7225f, 0.4725f, 0.4725f) * 0.17f * std::pow(0.95f, 28 * exponent), 1e-4f));
  // Draws 5 and 6 belong to the second ray, so the joining pass reads the result of draw 6 as its
  // texture 1.
  EXPECT_EQ(Draw("BloomFlare", 11).Values.GetTexture(ids.Auxiliary[1]), Draw("BloomFlare", 6).Targets[0]);

  glare.RayLength = 50;  // set directly, so the tables are not updated
  Frame();
  EXPECT_THAT(tap(4, ids.GlareOffsets, 7) * 960, IsAbout(28, 0));
  glare.MarkDirty();
  Frame();
  EXPECT_GT(tap(4, ids.GlareWeights, 4).X, 0);
  EXPECT_EQ(tap(4, ids.GlareWeights, 5) + tap(4, ids.GlareWeights, 13), Vector4::Zero);  // outside the picture
}

TEST_F(BloomAndFlare, ACustomGlareHasALimitedShape) {
  BloomStarGlare& glare = effect->StarGlare;
  glare.Enabled = true;
  glare.SetPreset(BloomStarGlare::CustomPreset);
  view->GetTransform()->SetEulerAngles({0, 90, 0});
  EXPECT_EQ(std::ranges::count(Work(), 2), 8);
  const Vector4 turned = Draw("BloomFlare", 3).Values.GetMatrix(ids.GlareOffsets[0]).GetRow(1) * 960;
  EXPECT_THAT(turned, IsAbout(0.7071f, 0.7071f));  // turned by half the camera's heading

  // The index lies beyond the two presets, so the last one is used: changing the rays of preset 1
  // changes the number of passes.
  glare.CustomIndex = 5;
  glare.SetCustomCount(2);
  glare.CustomPresets[1].CustomShape.Set(&GlareShape::RayCount, 3);
  glare.MarkDirty();
  EXPECT_EQ(std::ranges::count(Work(), 2), 12);
  glare.CustomPresets[1].CustomShape.Set(&GlareShape::RayCount, 5);
  glare.MarkDirty();
  // Five rays are too many. The error is expected from the frame, which rebuilds the tables after
  // MarkDirty.
  ExpectErrors(1);
  Frame();
}
