/*
 * Checks how the radius sets the number of sizes: one prefilter pass, n passes down and n - 1
 * passes up.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using Glow = StackScene;

TEST_F(Glow, UsesAsManySizesAsTheRadiusNeeds) {
  auto& settings = On<GlowFxModel>().Settings;
  settings.Radius = 2;
  Frame();
  // Radius 2 gives n = 3 and so six passes. Each size is half the one before, rounded down.
  EXPECT_EQ(Story("Glow"),
            "Glow:0 960x540, Glow:1 480x270, Glow:2 240x135, Glow:2 120x67, Glow:3 240x135, Glow:3 480x270");
  EXPECT_EQ(Draw("Glow", 5).Values.GetTexture("_Base"), Draw("Glow", 1).Targets[0]);
  EXPECT_NEAR(Draw("Glow").Values.GetFloat("_Threshold"), 1.24f, 0.01f);
  EXPECT_THAT(LastDraw().Values.GetVector("_GlowSettings"), IsAbout(0.5768f, 0.5f));
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("GLOW"));

  settings = {.Radius = -5, .AntiFlicker = true, .DirtTexture = Picture(2, 2)};
  Frame();
  // The smallest n is 1. With no pass up, the final pass reads the single small texture directly.
  EXPECT_EQ(Passes("Glow"), (Ints{0, 1}));
  EXPECT_EQ(LastDraw().Values.GetTexture("_Glow"), Draw("Glow", 1).Targets[0]);
  EXPECT_EQ(Draw("Glow").Values.GetFloat("_PrefilterOffset"), -0.5f);
  EXPECT_THAT(LastDraw().Keywords, ElementsAre("GLOW_WITH_DIRT"));
  settings.Radius = 100;
  Frame();
  // 2n = 32 passes mean that n is limited to 16, however large the radius.
  EXPECT_EQ(Passes("Glow").size(), 32u);
}
