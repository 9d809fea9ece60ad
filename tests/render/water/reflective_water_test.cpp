/*
 * Places a ReflectiveWater surface below the scene's camera, renders frames and inspects the
 * hidden cameras and what is left on the shared material. The tests cover the mirror view, the
 * quality setting with its saved value, and the depth map made from terrain when depth textures
 * are unavailable. Quality is set through a static call, so it reaches the surface without a
 * reference to it.
 */
#include "render/water/reflective_water.h"

#include "platform/machine/preferences.h"
#include "platform/physics/terrain.h"
#include "render/water/water_scene.h"

using namespace test;
using ReflectiveWaterTest = WaterScene;

TEST_F(ReflectiveWaterTest, MirrorShowsObjectsAboveTheWaterUpsideDown) {
  Ref<ReflectiveWater> water = Add<ReflectiveWater>();
  Frame();
  // The surface moves to the camera's x and z and keeps its height of 1.
  EXPECT_EQ(surface->GetTransform()->Position(), Vector3(3, 1, -7));
  ASSERT_EQ(HiddenViews().size(), 1u);
  const Camera& mirror = *HiddenViews()[0].Camera;
  // Mirrored at height 1, y = 3 becomes 2 * 1 - 3 = -1.
  EXPECT_THAT(mirror.WorldToCameraMatrix().MultiplyPoint({2, 3, 9}),
              IsWithin(camera->WorldToCameraMatrix().MultiplyPoint({2, -1, 9}), 1e-4f));
  // The mirror's near plane lies on the water, so what is below the surface is clipped from the
  // reflection.
  EXPECT_NEAR(DepthOf(mirror, {2, 1, 9}), -1, 1e-4f);
  EXPECT_GT(DepthOf(mirror, {2, 2, 9}), -1);
  EXPECT_EQ(mirror.CullingMask, ~16);
  EXPECT_EQ(camera->DepthTextures(), DepthTexture::Depth);

  GameObject::Create("Second view")->AddComponent<Camera>();
  Frame();
  const auto views = HiddenViews();
  ASSERT_EQ(views.size(), 2u);
  EXPECT_NE(views[0].Camera, views[1].Camera);
  EXPECT_EQ(views[1].Targets[0], material->GetTexture(WaterShaderIds::Reflection));
  water->SetEnabled(false);
  EXPECT_FALSE(views[0].Camera || views[1].Targets[0] || *ReflectiveWater::Instance);
}

TEST_F(ReflectiveWaterTest, QualitySelectsDetailAndSizeAndIsSaved) {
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

TEST_F(ReflectiveWaterTest, DepthIsReadFromTheTerrainWithoutDepthTextures) {
  Lacks(RenderTextureFormat::Depth);
  Ref<Terrain> terrain = GameObject::Create("Ground")->AddComponent<Terrain>();
  terrain->GetTransform()->SetPosition({-128, -4, -128});
  terrain->TerrainData = New<TerrainData>();
  terrain->TerrainData->Size = {256, 8, 256};
  terrain->TerrainData->Heights = {0, 1, 0, 1};  // rises along the x axis
  Add<ReflectiveWater>();
  Frame(2);
  const auto& depth = Cast<Texture2D>(*material->GetTexture(WaterShaderIds::TerrainDepth));
  // The ground rises from -4 to 4 m over 256 m. The expected values fall by 32 for each metre,
  // from 128 at -4 to 0 at height 0 and above.
  EXPECT_EQ(depth.GetPixels32()[256 * 100].A, 128);
  EXPECT_EQ(depth.GetPixels32()[64].A, 64);
  EXPECT_EQ(depth.GetPixels32()[200].A, 0);
  EXPECT_TRUE(HiddenViews().empty());
}
