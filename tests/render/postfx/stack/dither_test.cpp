/*
 * Follows the dither texture from frame to frame, including a gap in the set and the return to the
 * start.
 */
#include "render/postfx/stack/dither.h"

#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using Dither = StackScene;

TEST_F(Dither, CyclesThroughItsTexturesAndSkipsAMissingOne) {
  On<DitherFxModel>();
  Resources::Add(DitherFx::NoisePath(2), Ref<Object>(New<Mesh>()));
  Random::Script({0.25, 0.75});
  Frame();
  EXPECT_EQ(LastDraw().Values.GetTexture("_DitherNoise")->Name(), DitherFx::NoisePath(1));
  // The tiling is the screen size divided by 64, 1920 / 64 = 30, followed by the two scripted
  // random offsets.
  EXPECT_THAT(LastDraw().Values.GetVector("_DitherTiling"), IsAbout(30, 16.875f, 0.25f, 0.75f));
  // Texture 2 is a mesh here, so this frame goes without dithering; the index still moves on.
  Frame();
  EXPECT_THAT(LastDraw().Keywords, ElementsAre());
  Frame(62);
  EXPECT_EQ(LastDraw().Values.GetTexture("_DitherNoise")->Name(), DitherFx::NoisePath(0));
}
