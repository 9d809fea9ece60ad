#include "render/scenery/map_graphics.h"

#include <gmock/gmock.h>

#include "model/options/graphics_flags.h"
#include "platform/machine/system_info.h"
#include "platform/runtime/runtime.h"
#include "render/postfx/fx_scene.h"
#include "render/scenery/detail_scatter.h"
#include "render/scenery/map_systems.h"
#include "render/scenery/render_markers.h"
#include "render/shadows/shadow_caster_copies.h"
#include "support/expected_errors.h"

using namespace game;
using testing::ElementsAre;
using namespace test;
using MapGraphicsTest = FxScene;

TEST_F(MapGraphicsTest, TaggedMeshesGetOneShadowTwinEach) {
  auto addMesh = [](GameObject& object) {
    object.Tag = TaggedShadowCasters::CasterTag;
    object.GetTransform()->SetLocalPosition({1, 2, 3});
    object.AddComponent<MeshFilter>()->SetSharedMesh(New<Mesh>());
    object.AddComponent<MeshRenderer>()->SetSharedMaterial(New<Material>(FxShader("Copy")));
  };
  Ref<GameObject> house = GameObject::Create("House", addMesh), roof = house->Child("Roof", addMesh);
  Ref<GameObject> ruin = GameObject::Create("Ruin", addMesh);
  ruin->GetComponent<Renderer>()->Enabled = false;
  view->AddComponent<TaggedShadowCasters>();
  Frame();
  EXPECT_EQ(ruin->GetTransform()->ChildCount(), 0);
  ASSERT_EQ(roof->GetTransform()->ChildCount(), 1);
  const Ref<Transform> twin = roof->GetTransform()->GetChild(0);
  EXPECT_EQ(twin->Position(), Vector3(2, 4, 6));
  EXPECT_EQ(twin->GetComponent<Renderer>()->ShadowCastingMode, ShadowCasting::ShadowsOnly);
  EXPECT_EQ(twin->GetComponent<MeshFilter>()->SharedMesh(), roof->GetComponent<MeshFilter>()->SharedMesh());

  for (int lod : {500, 100, 500}) {
    EXPECT_EQ(*Shader::GlobalMaximumLod, lod);
    Tap(KeyCode::L);
    Frame(2);
  }
}

TEST_F(MapSystems, DetailIsSetUpOnlyBeyondTheLeastDistance) {
  test::ExpectErrors(1);  // of the one build that is tried: there is nothing to scatter
  for (float distance : {0.1f, 0.11f}) {
    Ref<GameObject> root = GameObject::Create("Map");
    Ref<DetailScatter> scatter = root->Child("Grass")->AddComponent<DetailScatter>();
    Ref<Renderer> authored = scatter->GetGameObject()->AddComponent<MeshRenderer>();
    settings->DetailDistance = distance;
    settings->DetailParamC = 0.4f;
    AddMap(root);
    const bool isBuilt = distance > 0.1f;
    EXPECT_EQ(scatter->Density, isBuilt ? 0.4f : 1);
    EXPECT_EQ(authored->ShadowCastingMode, isBuilt ? ShadowCasting::Off : ShadowCasting::On);
    EXPECT_TRUE(root->GetComponent<ShadowCasterCopies>());
  }
}

TEST_F(MapSystems, OptionsReachTheSettingsTheShadersAndTheMarkedObjects) {
  settings->QualityLevelIndex = 2;
  IEntity& options = Entity();
  options.AddComponentOf<GraphicsFlags>(
      [](GraphicsFlags& flags) { flags.Custom = flags.Glow = flags.Vignette = true; });
  EXPECT_THAT((std::array{settings->CustomGraphics, settings->CustomEffect1, settings->CustomEffect2,
                          settings->CustomEffect3, settings->CustomEffect4, settings->CustomEffect5}),
              ElementsAre(true, false, true, false, false, true));
  options.AddComponentOf<MapRenderMarkerSettings>(
      [](auto& markers) { markers.MarkerValue = !(markers.MarkedRenderersOn = false); });
  EXPECT_EQ(*Shader::GlobalMaximumLod, 300);

  Ref<GameObject> root = GameObject::Create("Map");
  Ref<RenderMarkerSettings> marked = root->AddComponent<RenderMarkerSettings>();
  Ref<Behaviour> lamp = root->AddComponent<RenderMarker>()->Target = root->AddComponent<Light>();
  AddMap(root);
  EXPECT_FALSE(lamp->Enabled());
  EXPECT_EQ(marked->Value, 1);
}

TEST_F(MapSystems, OnlyAGoodMachineAsksForTheBetterSky) {
  Ref<HighQualitySky> sky = GameObject::Create("Sky")->AddComponent<HighQualitySky>();
  sky->Path = "Skies/Storm";
  Entity().AddComponent(sky);
  using enum GraphicsDeviceType;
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
    EXPECT_EQ(heard->size(), each.Asks) << &each - cases;
  }
  test::ExpectErrors(1);
  Entity().AddComponentOf<SkyMaterialComponent>([](auto& loaded) { loaded.Asset = New<Mesh>(); });
  EXPECT_FALSE(*RenderSettings::Skybox);
}
