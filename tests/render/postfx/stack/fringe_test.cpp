/*
 * Checks the strength of the fringe and the lifetime of the spectrum texture that it makes for
 * itself.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using Fringe = StackScene;

TEST_F(Fringe, KeepsItsDefaultSpectrumWhileEnabled) {
  On<FringeFxModel>().Settings.Intensity = 1;
  Frame();
  EXPECT_EQ(LastDraw().Values.GetFloat("_FringeAmount"), 0.03f);
  const Ref<Texture> spectrum = LastDraw().Values.GetTexture("_FringeSpectrum");
  EXPECT_THAT(Cast<Texture2D>(*spectrum).GetPixels(), ElementsAre(Color::Red, Color::Green, Color::Blue));
  // The same object must come back, since a new texture in each frame would be wasteful.
  Frame();
  EXPECT_EQ(LastDraw().Values.GetTexture("_FringeSpectrum"), spectrum);
  profile->Get<FringeFxModel>().SetEnabled(false);
  Frame();
  EXPECT_FALSE(spectrum);
}
