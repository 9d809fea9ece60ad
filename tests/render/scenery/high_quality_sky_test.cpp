/*
 * Checks when a map's better sky is requested and what happens if the wrong kind of asset arrives.
 * One sky entity stays in place while each case changes the machine and the quality, then adds a
 * map, which is what triggers the decision.
 */
#include "render/scenery/high_quality_sky.h"

#include "platform/graphics/render_settings.h"
#include "render/scenery/map_systems.h"

using namespace test;

TEST_F(MapSystems, BetterSkyIsRequestedOnlyWithEnoughMemoryAndQuality) {
  Ref<HighQualitySky> sky = GameObject::Create("Sky")->AddComponent<HighQualitySky>();
  sky->Path = "Skies/Storm";
  Entity().AddComponent(sky);
  using enum GraphicsDeviceType;
  // Each refusal differs from an accepted setup in memory, quality or a missing texture format.
  // 512 is too little for Direct3D9 but enough for Direct3D11.
  const struct {
    int Memory;
    GraphicsDeviceType Device;
    int Quality, MissingFormat;
    bool Asks;
  } cases[] = {{512, Direct3D9, 2, 0, false}, {513, Direct3D9, 2, 0, true}, {512, Direct3D11, 2, 0, true},
               {4096, OpenGL, 1, 0, false},   {4096, OpenGL, 5, 24, false}, {4096, OpenGL, 5, 25, false}};
  for (const auto& each : cases) {
    SystemInfo::GraphicsMemorySize = each.Memory;
    SystemInfo::GraphicsDeviceType = each.Device;
    SystemInfo::MissingTextureFormats = std::set{each.MissingFormat};
    settings->QualityLevelIndex = each.Quality;
    heard->clear();
    AddMap();
    // The flag is compared as a number: one request or none. The message is the index of the case.
    EXPECT_EQ(heard->size(), each.Asks) << &each - cases;
  }
  test::ExpectErrors(1);
  // A mesh is no sky material, so it is reported and the skybox stays empty.
  Entity().AddComponentOf<SkyMaterialComponent>([](auto& loaded) { loaded.Asset = New<Mesh>(); });
  EXPECT_FALSE(*RenderSettings::Skybox);
}
