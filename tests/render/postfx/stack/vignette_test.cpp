/*
 * Checks the shape values of the vignette and that its masked mode stays off, with no keyword set,
 * until a mask texture is given.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using Vignette = StackScene;

TEST_F(Vignette, NeedsTheMaskOfItsMode) {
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
