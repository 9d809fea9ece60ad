/*
 * Checks that MeshDataCache keeps answering from its first read of a mesh and its materials, while
 * ComputeTriangleValues reads the materials afresh.
 */
#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "render/scenery.h"
#include "render/scenery/map_dressing.h"

using namespace test;
using MeshDataCacheTest = MapDressing;

TEST_F(MeshDataCacheTest, CacheKeepsTheValuesOfItsFirstRead) {
  Ref<Mesh> mesh = TwoParts(2);
  Ref<MeshRenderer> renderer = AddRock({}, mesh);
  // The fraction is cut off towards zero, so -2.7 becomes -2 and not -3.
  stone->SetFloat(MeshDataCache::ValueProperty, -2.7f);
  MeshDataCache cache;
  EXPECT_EQ(cache.TriangleValues(mesh, renderer), (std::vector{-2, -2, -2, 0}));
  EXPECT_CLOSE(cache.TriangleData(mesh).Centres.at(0), Vector3(-2 / 3.0f, 0, 0));
  EXPECT_FLOAT_EQ(cache.TriangleData(mesh).Radii.at(0), 4 / 3.0f);
  renderer->SetSharedMaterials({stone, PlainMaterial()});
  EXPECT_EQ(cache.ComputeTriangleValues(mesh, renderer), (std::vector{-2, 0, 0, 0}));
  // The mesh is now empty, but the cache still returns the old values.
  mesh->Clear();
  EXPECT_EQ(cache.TriangleValues(mesh, renderer)[1], -2);
  EXPECT_EQ(cache.Vertices(mesh).size(), 4u);
}
