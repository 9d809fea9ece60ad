/*
 * Runs three standalone ambient occlusion effects on the camera and checks their passes, texture
 * sizes and shader values. Some settings lie outside their range on purpose to see them limited.
 * Missing or unsupported shaders must leave the picture without the effect.
 */
#include "render/postfx/standalone/ambient_occlusion.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using testing::ElementsAre;
using AmbientOcclusionTest = FxScene;

TEST_F(AmbientOcclusionTest, SmallerOcclusionTextureIsEnlargedFirst) {
  Ref<ObscuranceFx> effect = view->AddComponent<ObscuranceFx>();
  effect->Downsample = 1;
  effect->BlurIterations = 0;
  Frame();
  EXPECT_EQ(Story(), "Obscurance:0 960x540, Obscurance:4 1920x1080, Obscurance:2 screen");
  EXPECT_EQ(LastDraw().Values.GetTexture("_Obscurance"), Draw("Obscurance", 1).Targets[0]);
  // These follow from a 60 degree view: tan 30° = 0.57735, times 16 / 9 = 1.0264, and -2 * 1.0264
  // / 1920 = -0.00107.
  EXPECT_THAT(LastDraw().Values.GetVector("_ProjectionInfo"), IsAbout(-0.00107f, -0.00107f, 1.0264f, 0.57735f));
}

TEST_F(AmbientOcclusionTest, LegacyOcclusionLimitsItsSettingsAndNeverDrawsABlackFrame) {
  Ref<LegacyOcclusionFx> effect = view->AddComponent<LegacyOcclusionFx>();
  effect->Downsampling = 9;
  effect->Blur = -1;
  effect->RandomTexture = Picture(4, 4);
  Frame();
  // A downsampling of 9 is limited to 6, giving 1920 / 6 = 320, and a blur of -1 gives no blur
  // draws. The 4x4 noise then repeats 320 / 4 = 80 times across.
  EXPECT_EQ(Story(), "LegacyOcclusion:1 320x180, LegacyOcclusion:4 screen");
  EXPECT_TRUE(Draw("LegacyOcclusion").Source);
  EXPECT_THAT(LastDraw().Values.GetVector("_NoiseScale"), IsAbout(80, 45));
  effect->Shader->IsSupported = false;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
  EXPECT_FALSE(effect->Enabled());

  view->AddComponent<LegacyOcclusionFx>()->Shader = FxShader("Barrel");  // a shader that does not have five passes
  Frame();
  EXPECT_EQ(Story(), "");
}

TEST_F(AmbientOcclusionTest, DepthNormalsEffectSelectsItsPassesFromTheSettings) {
  Ref<DepthNormalsScreenEffect> effect = view->AddComponent<DepthNormalsScreenEffect>();
  effect->HalfResolution = effect->AlternateComposite = effect->SmallPattern = camera->Orthographic = true;
  effect->ColorBleed = 0;
  effect->FadeLength = -1;
  Frame();
  EXPECT_EQ(Passes("DepthNormalsShading"), (Ints{1, 6, 6, 6, 6, 5}));
  EXPECT_EQ(Draw("DepthNormalsShading", 1).Source->Width(), 960);
  // Draws 1 to 4 are the blur; the last of them runs vertically.
  EXPECT_THAT(Draw("DepthNormalsShading", 4).Values.GetVector(BlurOffsetsId), IsAbout(0, 2));
  const PropertyValues values = LastDraw().Values;
  EXPECT_EQ(values.GetTexture("_Term")->Width(), 1920);
  EXPECT_EQ(values.GetTexture("_Pattern")->Width(), 3);
  EXPECT_EQ(values.GetFloat("_Far"), 1000);
  // A negative length is raised to a small positive one.
  EXPECT_EQ(values.GetFloat("_FadeLength"), 0.001f);
  Shader::Remove(FxShaderName("DepthNormalsShading"));
  // The shader is looked up again here, so it has to be removed beforehand.
  effect->Initialise();
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}
