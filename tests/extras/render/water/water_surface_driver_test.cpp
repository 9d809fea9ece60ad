#include "extras/render/water/water_surface_driver.h"

#include "render/water/water_scene.h"

using namespace test;
using WaterSurfaceDriverTest = WaterScene;

TEST_F(WaterSurfaceDriverTest, WavesMoveWithTheTime) {
  material->SetVector(WaterShaderIds::WaveSpeed, {1, 0.7f, 1, -1});
  material->SetFloat(WaterShaderIds::WaveScale, 0.5f);
  Clocks().Now = 50;
  Add<WaterSurfaceDriver>()->Update();
  EXPECT_THAT(material->GetVector(WaterShaderIds::WaveOffset), IsAbout(0.25f, 0.875f, 0.25f, 0.75f));
}
