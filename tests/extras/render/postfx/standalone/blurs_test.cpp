/*
 * Runs the blur effects on a test camera and checks from the recorded draws how far their passes
 * sample, which texture sizes they use and when stored pictures are replaced.
 */
#include "extras/render/postfx/standalone/blurs.h"

#include "render/postfx/fx_scene.h"
#include "render/postfx/standalone/unsharp_contrast.h"

using namespace test;
using testing::ElementsAre;
using BlursTest = FxScene;

TEST_F(BlursTest, EachRoundSpreadsFarther) {
  view->AddComponent<SeparableBlurFx>()->BlurType = 1;
  view->AddComponent<ConeTapBlurFx>();
  view->AddComponent<UnsharpContrastFx>();
  Frame();
  EXPECT_EQ(Passes("QuickBlur"), (Ints{0, 3, 4, 3, 4}));
  EXPECT_THAT(Draw("QuickBlur", 4).Values.GetVector("_Settings"), IsAbout(2.5f, -2.5f));
  EXPECT_THAT(Draw("ConeTap", 3).Points,
              ElementsAre(Vector3(-1.7f, -1.7f), Vector3(-1.7f, 1.7f), Vector3(1.7f, 1.7f), Vector3(1.7f, -1.7f)));
  // These draws come from the contrast effect, which blurs at a quarter of 1920 x 1080. One texel
  // of 480 x 270 is 1 / 270 high and 1 / 480 wide.
  EXPECT_FLOAT_EQ(Draw("SeparableBlur", 0).Values.GetVector(BlurOffsetsId).Y, 1 / 270.0f);
  EXPECT_FLOAT_EQ(Draw("SeparableBlur", 1).Values.GetVector(BlurOffsetsId).X, 1 / 480.0f);
}

TEST_F(BlursTest, AreaBlurCanUseASmallerTexture) {
  Ref<AreaBlurFx> blur = view->AddComponent<AreaBlurFx>();
  blur->Quality = 2;
  blur->Mode = blur->Downsample = 1;
  // A negative size is raised to 0.
  blur->MaxBlurSize = -3;
  Frame();
  EXPECT_EQ(Story(), "AreaBlur:5 960x540, AreaBlur:6 screen");
  EXPECT_EQ(LastDraw().Values.GetFloat("_BlurSize"), 0);
}

TEST_F(BlursTest, AccumulationRestartsWhenTheSizeChanges) {
  Ref<AccumulationBlurFx> blur = view->AddComponent<AccumulationBlurFx>();
  blur->BlurAmount = 1;
  Frame(2);
  EXPECT_EQ(Story(), "Accumulation 1920x1080, copy screen");
  // Even the full amount leaves a share of 0.08 for the new picture, so old pictures fade out.
  EXPECT_NEAR(Draw("Accumulation").Values.GetFloat("_NewShare"), 0.08f, 1e-6f);
  const Ref<Texture> first = LastDraw().Source;
  // The stored picture no longer fits, so it is destroyed, and the new one starts as a copy of the
  // source.
  ScreenData().Width = 800;
  blur->ExtraBlur = true;
  Frame();
  EXPECT_EQ(Story(), "copy 800x1080, copy 200x270, copy 800x1080, Accumulation 800x1080, copy screen");
  EXPECT_FALSE(first);
}
