/*
 * Runs the water components in a small scene and checks what they render and what they write to
 * the shared material. The fixture builds a surface with the component under test, Frame renders
 * the scene, and HiddenViews then picks out the extra cameras that the water used. Besides mirror,
 * quality and terrain depth, the tests cover the refraction modes, the wave offsets and a surface
 * put together from several small components.
 */
#include "render/water/water.h"

#include "platform/machine/preferences.h"
#include "platform/physics/terrain.h"
#include "render/postfx/fx_scene.h"

using namespace test;

namespace {

/// Sees what holds while a camera is about to show it.
struct RenderWatch : Behaviour, CameraListener {
  void OnWillRenderObject() override { Seen.emplace_back(*Graphics::InvertCulling, *QualitySettings::PixelLightCount); }
  std::vector<std::pair<bool, int>> Seen;
};

/// A surface 1 m high outside of the water's layer, and a camera 4 m above it that looks down a little.
class Water : public FxScene {
 protected:
  Water() { view->GetTransform()->SetPose({3, 5, -7}, Quaternion::Euler(20, 0, 0)); }

  // Builds the surface with the material in place before T is added; more runs after that, so it
  // can add further components or adjust the object before Add returns.
  template <class T>
  Ref<T> Add(const std::function<void(GameObject&)>& more = [](GameObject&) {}) {
    surface = GameObject::Create("Lake", [&](GameObject& object) {
      object.GetTransform()->SetPosition({0, 1, 0});
      object.AddComponent<MeshRenderer>()->SetSharedMaterial(material);
      object.AddComponent<T>();
      more(object);
    });
    return surface->GetComponent<T>();
  }
  static std::vector<DrawRecord> HiddenViews() {
    std::vector<DrawRecord> views = Records(DrawKind::Camera);
    // A camera that is not enabled appears in the records when the water renders it itself;
    // enabled ones are the scene's own views.
    std::erase_if(views, [](const DrawRecord& record) { return record.Camera->Enabled(); });
    return views;
  }
  /// From -1 on the near plane to 1 on the far one.
  static float DepthOf(const Camera& camera, const Vector3& point) {
    return (camera.ProjectionMatrix() * camera.WorldToCameraMatrix()).MultiplyPoint(point).Z;
  }

  Ref<Material> material =
      New<Material>(Shader::Find(Shader::Define({.Name = "Lake",
                                                 .Tags = {{WaterShaderIds::ModeTag, "Refractive"}},
                                                 .Properties = {{"_Reflection", PropertyKind::Texture}}})));
  Ref<GameObject> surface;
};

}  // namespace

TEST(PlanarReflection, MirrorsInAnyPlane) {
  const MirrorPlane plane{{1, 0, 0}, Vector3(1, 1, 0).Normalized()};
  EXPECT_EQ(PlanarReflection::ReflectionMatrix(plane.Equation()).MultiplyPoint({0, 0, 5}), Vector3(1, 1, 5));
  EXPECT_EQ(PlanarReflection::Sign(0), 0);
}

TEST_F(Water, ItsMirrorShowsWhatStandsAboveItUpsideDown) {
  Ref<ReflectiveWater> water = Add<ReflectiveWater>();
  Frame();
  EXPECT_EQ(surface->GetTransform()->Position(), Vector3(3, 1, -7));
  ASSERT_EQ(HiddenViews().size(), 1u);
  const Camera& mirror = *HiddenViews()[0].Camera;
  EXPECT_THAT(mirror.WorldToCameraMatrix().MultiplyPoint({2, 3, 9}),
              IsWithin(camera->WorldToCameraMatrix().MultiplyPoint({2, -1, 9}), 1e-4f));
  EXPECT_NEAR(DepthOf(mirror, {2, 1, 9}), -1, 1e-4f);
  EXPECT_GT(DepthOf(mirror, {2, 2, 9}), -1);
  EXPECT_EQ(mirror.CullingMask, ~16);
  EXPECT_EQ(camera->DepthTextures(), DepthTexture::Depth);

  GameObject::Create("Second view")->AddComponent<Camera>();
  Frame();
  // Copied before the water is switched off, because HiddenViews reads each record's camera and
  // those cameras are gone afterwards.
  const auto views = HiddenViews();
  ASSERT_EQ(views.size(), 2u);
  EXPECT_NE(views[0].Camera, views[1].Camera);
  EXPECT_EQ(views[1].Targets[0], material->GetTexture(WaterShaderIds::Reflection));
  water->SetEnabled(false);
  EXPECT_FALSE(views[0].Camera || views[1].Targets[0] || *ReflectiveWater::Instance);
}

TEST_F(Water, ItsQualityChoosesDetailAndSizeAndIsKept) {
  PlayerPrefs::SetInt(ReflectiveWater::BlackReflectionKey, 1);
  Ref<ReflectiveWater> water = Add<ReflectiveWater>();
  for (auto [quality, lod, size] : {std::tuple{4, 400, 1024}, {2, 400, 512}, {1, 200, 0}, {7, 300, 0}, {0, 100, 0}}) {
    ReflectiveWater::SetQualityForAll(quality);
    Frame();
    const Ref<Texture> reflection = material->GetTexture(WaterShaderIds::Reflection);
    EXPECT_EQ(std::pair(material->Shader()->MaximumLod, reflection ? reflection->Width() : 0), std::pair(lod, size));
  }
  EXPECT_EQ(material->GetColor(WaterShaderIds::ReflectionColor), Color::Black);
  water->SetEnabled(false);
  water->SetEnabled(true);
  EXPECT_EQ(water->Quality, 0);
}

TEST_F(Water, WithoutDepthTexturesItKnowsItsDepthFromTheTerrain) {
  Lacks(RenderTextureFormat::Depth);
  Ref<Terrain> terrain = GameObject::Create("Ground")->AddComponent<Terrain>();
  terrain->GetTransform()->SetPosition({-128, -4, -128});
  terrain->TerrainData = New<TerrainData>();
  terrain->TerrainData->Size = {256, 8, 256};
  terrain->TerrainData->Heights = {0, 1, 0, 1};  // rising along x
  Add<ReflectiveWater>();
  Frame(2);
  const auto& depth = Cast<Texture2D>(*material->GetTexture(WaterShaderIds::TerrainDepth));
  EXPECT_EQ(depth.GetPixels32()[256 * 100].A, 128);
  EXPECT_EQ(depth.GetPixels32()[64].A, 64);
  EXPECT_EQ(depth.GetPixels32()[200].A, 0);
  EXPECT_TRUE(HiddenViews().empty());
}

TEST_F(Water, RefractsAsFarAsItsShaderCan) {
  Ref<ReflectRefractWater> water =
      Add<ReflectRefractWater>([](GameObject& object) { object.AddComponent<RenderWatch>(); });
  Frame();
  // The mirror view comes first and needs inverted culling, since a reflection reverses the
  // winding of triangles. The refraction view keeps normal culling. Both run with 0 pixel lights,
  // and the main camera finds the 4 lights restored.
  EXPECT_THAT(surface->GetComponent<RenderWatch>()->Seen,
              testing::ElementsAre(std::pair(true, 0), std::pair(false, 0), std::pair(false, 4)));
  EXPECT_TRUE(Shader::IsKeywordEnabled("WATER_REFRACTIVE"));
  const Camera& below = *At(HiddenViews(), 1).Camera;
  // The near plane sits 0.07 above the surface at height 1, and points below it are in view.
  EXPECT_NEAR(DepthOf(below, {2, 1.07f, 9}), -1, 1e-4f);
  EXPECT_GT(DepthOf(below, {2, 0, 9}), -1);

  water->TextureSize = 512;
  // The tag on the material decides the mode: Reflective leaves one hidden view, and a value such
  // as Other leaves none and switches to the simple keyword.
  material->SetOverrideTag(WaterShaderIds::ModeTag, "Reflective");
  Frame();
  ASSERT_EQ(HiddenViews().size(), 1u);
  EXPECT_EQ(HiddenViews()[0].Targets[0]->Width(), 512);
  material->SetOverrideTag(WaterShaderIds::ModeTag, "Other");
  Frame();
  EXPECT_TRUE(HiddenViews().empty());
  EXPECT_TRUE(Shader::IsKeywordEnabled("WATER_SIMPLE") && !Shader::IsKeywordEnabled("WATER_REFLECTIVE"));
}

TEST_F(Water, WavesMoveWithTheTime) {
  material->SetVector(WaterShaderIds::WaveSpeed, {1, 0.7f, 1, -1});
  material->SetFloat(WaterShaderIds::WaveScale, 0.5f);
  Clocks().Now = Clocks().Level = 40;
  Add<ReflectRefractWater>()->Update();
  // Time 40 / 20 = 2, times the scale and speed of each wave, gives 1, 0.7, 0.4 and -0.45. The
  // remainder to the nearest whole number is kept, so 1 becomes 0 and 0.7 becomes -0.3.
  EXPECT_THAT(material->GetVector(WaterShaderIds::WaveOffset), IsAbout(0, -0.3f, 0.4f, -0.45f));
  EXPECT_THAT(material->GetVector(WaterShaderIds::WaveScales), IsAbout(0.5f, 0.5f, 0.2f, 0.225f));
  Clocks().Now = 50;
  Add<WaterSurfaceDriver>()->Update();
  // Here 50 / 20 * 0.5 = 1.25 is multiplied by the speeds and wrapped into 0 to 1: 1.25 gives
  // 0.25, 0.875 stays and -1.25 gives 0.75.
  EXPECT_THAT(material->GetVector(WaterShaderIds::WaveOffset), IsAbout(0.25f, 0.875f, 0.25f, 0.75f));
}

TEST_F(Water, ASurfaceMirrorsOnceInAFrameForEachCamera) {
  ScreenData().Width = 1365;
  ScreenData().Height = 767;
  Add<WaterSurfaceDriver>([&](GameObject& object) {
    object.AddComponent<WaterDepthQuality>()->Material = material;
    object.AddComponent<ReflectionSurface>()->ReflectLayers = -1;
    object.AddComponent<WaterSunDirection>()->Sun = view->GetTransform();
  });
  Frame(2);
  // A second render in the same frame must not add another mirror view.
  camera->Render();
  ASSERT_EQ(HiddenViews().size(), 1u);
  // Half of 1365 x 767, rounded down.
  EXPECT_EQ(FxSize::Of(material->GetTexture(WaterShaderIds::Reflection)), (FxSize{682, 383}));
  // The camera at y = 5 is mirrored at 1.07, the surface plus an offset of 0.07: 2 * 1.07 - 5 =
  // -2.86.
  EXPECT_THAT(HiddenViews()[0].Camera->GetTransform()->Position(), IsAbout(3, -2.86f, -7));
  EXPECT_THAT(material->GetVector(WaterShaderIds::SunDirection), IsAbout(0, -0.342f, 0.9397f));
  EXPECT_EQ(material->Shader()->MaximumLod, 501);
  EXPECT_TRUE(Shader::IsKeywordEnabled(WaterKeywords::Depth));
  EXPECT_EQ(camera->DepthTextures(), DepthTexture::Depth);

  // The material's shader declares no such texture, and then no mirror is rendered.
  surface->GetComponent<ReflectionSurface>()->TexturePropertyName = "_Unknown";
  Frame();
  EXPECT_TRUE(HiddenViews().empty());
}
