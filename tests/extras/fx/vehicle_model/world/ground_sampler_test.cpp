/*
 * Checks the two steps that place samples on the ground: a threshold turns a picture into a list
 * of cells, then each cell is projected onto the topmost collider and its lightmap index is
 * recorded.
 */
#include "extras/fx/vehicle_model/world/ground_sampler.h"

#include "fx/vehicle_model/model_parts_world.h"
#include "platform/graphics/light.h"

using namespace test;
using GroundSamplerTest = SceneEffectsTest;

TEST_F(GroundSamplerTest, CellsArePlacedOnTheFirstGroundWithALightmap) {
  auto ground = [&](const char* name, const Vector3& place, const Vector3& size, int lightmap) {
    return Make<BoxCollider>(name, [&](BoxCollider& box) {
      box.GetTransform()->SetPosition(place);
      box.Size = size;
      box.GetGameObject()->AddComponent<MeshRenderer>()->LightmapIndex = lightmap;
    });
  };
  Ref<Collider> low = ground("Low", {0, -1, 0}, {40, 2, 40}, 3);
  Ref<Collider> roof = ground("Roof", {-8, 1.5f, -8}, {2, 0.2f, 2}, -1);  // covers the first cell
  Ref<Texture2D> picture = New<Texture2D>(4, 4);
  for (int x = 0; x < 4; ++x) {
    for (int y = 0; y < 4; ++y) picture->SetPixel(x, y, Color(x == 0 ? 0.5f : 1, 0, 0));
  }
  MaskCellSampler mask;
  // Reading the value back avoids a mismatch if the texture can't store 0.5 exactly. Column 0 lies
  // at the threshold and three columns above it, which gives 12 cells, or 4 with the last argument
  // true.
  float threshold = picture->GetPixel(0, 0).R;
  mask.Init(picture, threshold, false);
  EXPECT_EQ(mask.Cells.size(), 12u);
  mask.Init(picture, threshold, true);
  ASSERT_EQ(mask.Cells.size(), 4u);
  EXPECT_EQ(mask.Cells[1], Vector2(0, 1));

  GroundSampler sampler;
  sampler.Init({{low, roof}, Bounds(Vector3::Zero, {16, 2, 16})}, mask);
  // The 16 by 16 area has 4 by 4 cells of side 4, so four chosen cells cover 4 * 16 = 64.
  EXPECT_EQ(sampler.CoveredArea(), 64);
  auto samples = sampler.SampleAll(mask.Cells);
  ASSERT_EQ(samples.size(), 4u);
  // The roof's top is at 1.5 + 0.1 = 1.6, and its missing lightmap doesn't send the sample on to
  // the ground. The next cell, at z -4, is past the roof's edge at -7.
  EXPECT_LT(Vector3::Distance(samples[0].Point, {-8, 1.6f, -8}), 1e-4f) << "the roof covers the ground";
  EXPECT_EQ(samples[0].LightmapIndex, -1);
  EXPECT_LT(Vector3::Distance(samples[1].Point, {-8, 0, -4}), 1e-4f);
  EXPECT_EQ(samples[1].LightmapIndex, 3);
}
