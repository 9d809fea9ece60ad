/*
 * Checks by the keyword of the last draw which texture sizes are taken as a lookup table.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using CustomLut = StackScene;

TEST_F(CustomLut, AcceptsOnlyTexturesInStripFormat) {
  for (auto [width, height, isTaken] : {std::tuple{256, 32, false}, {255, 16, false}, {256, 16, true}}) {
    On<CustomLutFxModel>().Settings = {Picture(width, height), 0.5f};
    Frame();
    EXPECT_EQ(LastDraw().Keywords.contains("CUSTOM_LUT"), isTaken) << width << " x " << height;
  }
  // The values are one texel in both directions, the height less one, and the contribution.
  EXPECT_THAT(LastDraw().Values.GetVector("_CustomLutSettings"), IsAbout(1 / 256.0f, 1 / 16.0f, 15, 0.5f));
}
