/*
 * Draws frames with two depth of field effects and checks the passes they choose, the depth they
 * focus on and the resources used for their bokeh sprites. The tests change settings or the
 * reported shader level between frames on the same effect, so they also cover switching from one
 * path to another.
 */
#include "extras/render/postfx/standalone/depth_of_field.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using testing::ElementsAre;
using DepthOfFieldTest = FxScene;

TEST_F(DepthOfFieldTest, BokehIsDrawnIfTheMachineSupportsIt) {
  Ref<ScatterDofFx> effect = view->AddComponent<ScatterDofFx>();
  effect->BlurType = ScatterDofFx::ScatteredBokeh;
  effect->NearBlur = true;
  // At shader level 30 the effect falls back to a blur without ScatterBokeh draws. Level 50 is
  // enough for them.
  SystemInfo::GraphicsShaderLevel = 30;
  Frame();
  EXPECT_EQ(Passes("ScatterDof"), (Ints{4, 2, 2, 13, 6, 17, 18}));

  SystemInfo::GraphicsShaderLevel = 50;
  Frame();
  EXPECT_EQ(Passes("ScatterDof"), (Ints{0, 6, 15, 19, 19, 4, 2, 2, 3, 5, 5, 9}));
  EXPECT_EQ(Story("ScatterBokeh"), "ScatterBokeh:0 960x540, ScatterBokeh:1 960x540");
  EXPECT_EQ(Draw("ScatterBokeh").RandomWriteTargets.at(1)->Count(), 90000);
  // The write buffer must be unbound after the bokeh, or later draws would still have it attached.
  EXPECT_TRUE(LastDraw().RandomWriteTargets.empty());
  EXPECT_THAT(LastDraw().Values.GetVector(BlurOffsetsId), IsAbout(4, 4, 4, 4));

  effect->HighResolution = true;
  Frame();
  EXPECT_EQ(Passes("ScatterDof"), (Ints{0, 15, 19, 19, 4, 2, 2, 3, 20, 5, 21}));
  EXPECT_EQ(LastDraw().Source, Draw("ScatterBokeh", 1).Targets[0]);
}

TEST_F(DepthOfFieldTest, FocusesOnADistanceOrAnObject) {
  Ref<ScatterDofFx> effect = view->AddComponent<ScatterDofFx>();
  camera->NearClipPlane = 2;
  camera->FarClipPlane = 42;
  effect->VisualizeFocus = true;
  effect->FocalSize = 3;
  Frame();
  EXPECT_EQ(Passes("ScatterDof"), (Ints{0, 16}));
  EXPECT_THAT(LastDraw().Values.GetVector("_Curve"), IsAbout(1, 2, 1.15f, 0.2f));
  effect->FocusObject = GameObject::Create("Target")->GetTransform();
  effect->FocusObject->SetPosition({3, 0, 21});
  Frame();
  // The depth along the view counts, not the distance: the target is 21 ahead of a far plane at
  // 42, which gives 0.5. Its sideways offset of 3 has no effect.
  EXPECT_NEAR(LastDraw().Values.GetVector("_Curve").W, 0.5f, 1e-6f);
}

TEST_F(DepthOfFieldTest, TieredBlurCanDrawSprites) {
  ScreenData().Width = 640;
  ScreenData().Height = 360;
  Ref<QuadBokehDofFx> effect = view->AddComponent<QuadBokehDofFx>();
  effect->Bokeh = true;
  Frame();
  EXPECT_EQ(Story("TieredDof"), "TieredDof:3 640x360, TieredDof:6 320x180, TieredDof:6 160x90, TieredDof:0 screen");
  EXPECT_EQ(Passes("TieredBlur"), (Ints{4, 4, 0, 0, 0, 0, 3}));
  // The horizontal offset is scaled by 360 / 640, so 1.75 becomes 0.984375 and the blur is equally
  // wide in both directions on the screen.
  EXPECT_THAT(Draw("TieredBlur", 5).Values.GetVector(BlurOffsetsId) * 512, IsAbout(0.984375f, -1.75f));

  effect->Quality = effect->BokehDestination = 2;
  effect->Blurriness = 1;
  Frame();
  EXPECT_EQ(Passes("TieredDof"), (Ints{3, 6, 11, 8, 0, 5, 6, 11, 4, 8}));
  EXPECT_EQ(Passes("TieredBlur"), (Ints{4, 4, 0, 0, 3, 2, 2, 1, 1}));
  // 14400 is 160 x 90, the size of the smallest target above.
  EXPECT_EQ(Draws("QuadBokeh").size(), 4u);  // two passes with 14400 sprites each
  const Ref<Mesh> sprites = Draw("QuadBokeh").Mesh;
  effect->FocalPoint = 0.3f;
  Frame();
  EXPECT_EQ(Passes("TieredDof"), (Ints{3, 6, 11, 8, 0}));
  effect->SetEnabled(false);
  // The effect owns the sprite mesh and destroys it when it is disabled.
  EXPECT_FALSE(sprites);
}
