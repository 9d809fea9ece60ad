/*
 * Covers the effects that draw nothing of their own but hand keywords and values to the final
 * pass: fringe, lookup table, vignette and dithering. Each test changes a setting, renders a frame
 * and reads the last draw.
 */
#include "render/postfx/stack/composite_effects.h"

#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using CompositeEffectsTest = StackScene;

TEST_F(CompositeEffectsTest, FringeKeepsItsOwnSpectrumWhileItIsOn) {
  On<FringeFxModel>().Settings.Intensity = 1;
  Frame();
  EXPECT_EQ(LastDraw().Values.GetFloat("_FringeAmount"), 0.03f);
  // No spectrum is set, so the effect makes one with a red, a green and a blue pixel.
  const Ref<Texture> spectrum = LastDraw().Values.GetTexture("_FringeSpectrum");
  EXPECT_THAT(Cast<Texture2D>(*spectrum).GetPixels(), ElementsAre(Color::Red, Color::Green, Color::Blue));
  Frame();
  EXPECT_EQ(LastDraw().Values.GetTexture("_FringeSpectrum"), spectrum);
  profile->Get<FringeFxModel>().SetEnabled(false);
  Frame();
  // The reference turns empty once the texture is destroyed, which must happen when the model goes
  // off.
  EXPECT_FALSE(spectrum);
}

TEST_F(CompositeEffectsTest, OnlyAStripIsALookupTable) {
  // A strip holds as many squares as it is high, so the width must be the square of the height: 16
  // * 16 = 256.
  for (auto [width, height, isTaken] : {std::tuple{256, 32, false}, {255, 16, false}, {256, 16, true}}) {
    On<CustomLutFxModel>().Settings = {Picture(width, height), 0.5f};
    Frame();
    EXPECT_EQ(LastDraw().Keywords.contains("CUSTOM_LUT"), isTaken) << width << " x " << height;
  }
  EXPECT_THAT(LastDraw().Values.GetVector("_CustomLutSettings"), IsAbout(1 / 256.0f, 1 / 16.0f, 15, 0.5f));
}

TEST_F(CompositeEffectsTest, AMaskedVignetteNeedsItsMask) {
  // The reference stays bound to the model's settings, so later assignments apply to the next
  // frame.
  auto& settings = On<VignetteFxModel>().Settings;
  settings = {.Roundness = 0.5f, .Rounded = true};
  Frame();
  EXPECT_THAT(LastDraw().Values.GetVector("_VignetteShape"), IsAbout(1.35f, 1, 3.5f, 1));
  settings.Mode = VignetteFxSettings::Masked;
  Frame();
  // Without its mask the vignette is dropped and does not fall back to the classic shape.
  EXPECT_THAT(LastDraw().Keywords, ElementsAre());
  settings.Mask = Picture(2, 2);
  Frame();
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("VIGNETTE_MASKED"));
}

TEST_F(CompositeEffectsTest, DitheringGoesRoundItsTexturesAndPassesOverAMissingOne) {
  On<DitherFxModel>();
  // A mesh at the path of a texture counts as a missing texture.
  Resources::Add(DitherFx::NoisePath(2), Ref<Object>(New<Mesh>()));
  Random::Script({0.25, 0.75});
  Frame();
  EXPECT_EQ(LastDraw().Values.GetTexture("_DitherNoise")->Name(), DitherFx::NoisePath(1));
  EXPECT_THAT(LastDraw().Values.GetVector("_DitherTiling"), IsAbout(30, 16.875f, 0.25f, 0.75f));
  Frame();
  EXPECT_THAT(LastDraw().Keywords, ElementsAre());
  // This is frame 64 in all, so the index has gone round the 64 textures and is back at 0.
  Frame(62);
  EXPECT_EQ(LastDraw().Values.GetTexture("_DitherNoise")->Name(), DitherFx::NoisePath(0));
}
