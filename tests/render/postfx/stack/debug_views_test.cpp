/*
 * Checks that debug views take the place of the normal picture, and that the mesh of motion arrows
 * is kept until the grid changes.
 */
#include "render/postfx/stack_scene.h"

using namespace test;
using testing::ElementsAre;
using DebugViewsTest = StackScene;

TEST_F(DebugViewsTest, ReplaceThePictureEvenIfTheModelIsDisabled) {
  On<VignetteFxModel>();
  profile->Get<DebugViewFxModel>().Settings.DepthScale = 4;
  Show(DebugViewFxSettings::Depth);
  Frame();
  EXPECT_EQ(Story(), "DebugView:0 screen, copy screen");
  // The shader gets the reciprocal of the scale: 1 / 4 = 0.25.
  EXPECT_EQ(Shader::GetGlobalFloat("_DepthScale"), 0.25f);
  Show(DebugViewFxSettings::Normals);
  Frame();
  EXPECT_EQ(Story(), "DebugView:1 screen, copy screen");
}

TEST_F(DebugViewsTest, ArrowsAreRebuiltOnlyForAnotherGrid) {
  auto& settings = profile->Get<DebugViewFxModel>().Settings;
  Show(DebugViewFxSettings::MotionVectors);
  Frame();
  EXPECT_EQ(Story(), "DebugView:2 1920x1080, DebugView:4 1920x1080, copy screen, copy screen");
  const Ref<Mesh> arrows = Draw("DebugView", 1).Mesh;
  // There are 24 rows, 24 * 16 / 9 rounded down to 42 columns, and six vertices per arrow.
  EXPECT_EQ(arrows->VertexCount(), 42 * 24 * 6);
  // Vertex 6 begins the second arrow, whose cell centre lies at 1.5 columns.
  EXPECT_EQ(arrows->Uv()[6], Vector2(1.5f / 42, 0.5f / 24));
  // The tint adds pass 3, which moves the arrows from index 1 to index 2.
  settings.MotionTintOpacity = 1;
  Frame();
  EXPECT_EQ(Passes("DebugView"), (Ints{2, 3, 4}));
  EXPECT_EQ(Draw("DebugView", 2).Mesh, arrows);
  EXPECT_EQ(Draw("DebugView", 2).Targets, Draw("DebugView", 1).Targets);
  settings.ArrowResolution = 9;
  Frame();
  EXPECT_EQ(Draw("DebugView", 2).Mesh->VertexCount(), 16 * 9 * 6);
  EXPECT_FALSE(arrows);
}
