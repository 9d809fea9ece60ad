/*
 * Checks the values that two fog effects pass to their shaders, and which pass is chosen for fog
 * by distance, by height or neither.
 */
#include "extras/render/postfx/standalone/screen_fog.h"

#include "render/postfx/fx_scene.h"

using namespace test;
using ScreenFogTest = FxScene;

TEST_F(ScreenFogTest, GetsTheCornersOfTheViewAndTheScenesFog) {
  camera->FieldOfView = 90;
  camera->FarClipPlane = 9;
  view->GetTransform()->SetPose({0, 1, 0}, Quaternion::Euler(0, 90, 0));
  RenderSettings::FogMode = 1;
  RenderSettings::FogStartDistance = 100;
  Ref<HeightFogFx> fog = view->AddComponent<HeightFogFx>();
  Frame();
  const PropertyValues values = LastDraw().Values;
  // The camera looks along x, so its left is +z. At a distance of 9 and with 90 degrees, the far
  // plane reaches 9 up and 16 to the side. The corners are relative to the camera, whose height of
  // 1 is not added.
  EXPECT_THAT(values.GetMatrix("_FrustumCorners").GetRow(0), IsAbout(9, 9, 16));
  EXPECT_THAT(values.GetMatrix("_FrustumCorners").GetRow(2), IsAbout(9, -9, -16));
  EXPECT_THAT(values.GetVector("_Height"), IsAbout(1, 0, 1, 1));
  // The last two values are those of linear fog from 100 to 300: -1 / 200 and 300 / 200.
  EXPECT_THAT(values.GetVector("_SceneFog"), IsAbout(0.012f, 0.0144f, -0.005f, 1.5f));
  for (auto [distance, height, story] : {std::tuple{true, false, "ScreenFog:1 screen"},
                                         {false, true, "ScreenFog:2 screen"},
                                         {false, false, "copy screen"}}) {
    fog->DistanceFog = distance;
    fog->UsesHeight = height;
    Frame();
    EXPECT_EQ(Story(), story);
  }
}

TEST_F(ScreenFogTest, TheFirstDensityOfTintedFogCountsAsOne) {
  Ref<TintedHeightFogFx> fog = view->AddComponent<TintedHeightFogFx>();
  fog->DensityScale = 5;
  fog->FogColor = Color::Blue;
  Frame();
  // The first frame has stored 5 as the base, so 15 now gives 15 / 5 = 3.
  fog->DensityScale *= 3;
  Frame();
  EXPECT_EQ(LastDraw().Values.GetVector("_Height").W, 3);
  EXPECT_EQ(LastDraw().Values.GetColor("_FogColor"), Color::Blue);
}
