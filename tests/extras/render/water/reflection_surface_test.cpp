/*
 * Puts the parts of a water surface on one object and checks the mirrored view, its texture, and
 * the settings that reach the material, shader and camera.
 */
#include "extras/render/water/reflection_surface.h"

#include "extras/render/water/water_depth_quality.h"
#include "extras/render/water/water_sun_direction.h"
#include "extras/render/water/water_surface_driver.h"
#include "render/water/water_scene.h"

using namespace test;
using ReflectionSurfaceTest = WaterScene;

TEST_F(ReflectionSurfaceTest, ASurfaceMirrorsOnceInAFrameForEachCamera) {
  ScreenData().Width = 1365;
  ScreenData().Height = 767;
  Add<WaterSurfaceDriver>([&](GameObject& object) {
    object.AddComponent<WaterDepthQuality>()->Material = material;
    object.AddComponent<ReflectionSurface>()->ReflectLayers = -1;
    object.AddComponent<WaterSunDirection>()->Sun = view->GetTransform();
  });
  Frame(2);
  // A second render of the same camera within the frame must reuse the reflection, so there is
  // still one hidden view.
  camera->Render();
  ASSERT_EQ(HiddenViews().size(), 1u);
  // Half of 1365 x 767, rounded down.
  EXPECT_EQ(FxSize::Of(material->GetTexture(WaterShaderIds::Reflection)), (FxSize{682, 383}));
  EXPECT_THAT(HiddenViews()[0].Camera->GetTransform()->Position(), IsAbout(3, -2.86f, -7));
  // The view stands in for the sun. Its forward direction points 20 degrees down: -sin 20 and cos
  // 20.
  EXPECT_THAT(material->GetVector(WaterShaderIds::SunDirection), IsAbout(0, -0.342f, 0.9397f));
  EXPECT_EQ(material->Shader()->MaximumLod, 501);
  EXPECT_TRUE(Shader::IsKeywordEnabled(WaterKeywords::Depth));
  EXPECT_EQ(camera->DepthTextures(), DepthTexture::Depth);

  // Without a matching texture property the reflection could not be shown, so none is drawn.
  surface->GetComponent<ReflectionSurface>()->TexturePropertyName = "_Unknown";
  Frame();
  EXPECT_TRUE(HiddenViews().empty());
}
