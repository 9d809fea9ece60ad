/*
 * Checks that the fog pass follows the scene's global fog settings and is skipped when the fog is
 * off.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using Fog = StackScene;

TEST_F(Fog, UsesTheFogSettingsOfTheScene) {
  On<FogFxModel>();
  RenderSettings::Fog = true;
  RenderSettings::FogMode = 1;
  Frame();
  // The pass writes to the picture that it reads, so it needs a copy first.
  EXPECT_EQ(Story(), "copy 1920x1080, Fog:1 screen, copy screen");
  EXPECT_THAT(Draw("Fog").Keywords, ElementsAre("FOG_LINEAR"));
  EXPECT_EQ(Draw("Fog").Values.GetFloat("_End"), 300);
  // An unknown mode still draws but selects no keyword.
  RenderSettings::FogMode = 4;
  Frame();
  EXPECT_THAT(Draw("Fog").Keywords, ElementsAre());
  RenderSettings::Fog = false;
  Frame();
  EXPECT_EQ(Story(), "copy screen");
}
