/*
 * Checks the heights of a terrain and the paths that NavMesh finds across a scene. The terrain
 * test works on a grid small enough to calculate by hand. The path tests define a scene of blocks,
 * load it and run one frame before they ask for a path, since the ground is known only after the
 * load.
 */
#include <gtest/gtest.h>

#include "platform/physics/nav_mesh.h"
#include "platform/physics/physics.h"
#include "platform/physics/terrain.h"
#include "platform/physics/testing.h"
#include "platform/runtime/runtime.h"

using namespace platform;

TEST(Terrain, GivesHeightsAndNormals) {
  Runtime runtime;
  auto data = New<TerrainData>();
  data->Size = {20, 10, 40};
  // The list goes row by row along z, with three values along x in each row. They are fractions of
  // Size.Y, so 0.5 means 5 m.
  data->Heights = {0, 0.5f, 1, 0, 0.5f, 1, 0, 0.5f, 1};  // rises along x, 10 m over 20 m
  EXPECT_EQ(data->HeightmapResolution(), 3);
  // Three points span two cells, so a cell measures 20 / 2 = 10 m along x and 40 / 2 = 20 m along
  // z.
  EXPECT_EQ(data->HeightmapScale(), Vector3(10, 10, 20));
  EXPECT_EQ(data->GetHeight(1, 2), 5);
  EXPECT_EQ(data->GetHeight(7, -3), 10) << "outside of the grid, the nearest edge counts";
  // The ground rises by 0.5 m per metre everywhere, hence the x of -0.5 before normalizing.
  EXPECT_EQ(data->GetInterpolatedNormal(0.5f, 0.3f), Vector3(-0.5f, 1, 0).Normalized());

  EXPECT_EQ(Terrain::ActiveTerrain(), nullptr);
  auto object = GameObject::Create("Land");
  object->GetTransform()->SetPosition({100, 7, 0});
  auto land = object->AddComponent<Terrain>();
  EXPECT_EQ(land->SampleHeight({105, 0, 33}), 0) << "there is no data yet";
  land->TerrainData = data;
  EXPECT_EQ(Terrain::ActiveTerrain(), land);
  // The place is 5 m from the terrain's origin along x, which gives 5 * 0.5 = 2.5. The object's
  // own height of 7 is not added.
  EXPECT_FLOAT_EQ(land->SampleHeight({105, 0, 33}), 2.5f);
  EXPECT_FLOAT_EQ(land->SampleHeight({500, 0, -33}), 10);
  object->SetActive(false);
  EXPECT_EQ(Terrain::ActiveTerrain(), nullptr);
}

/// Creates a field of 60 x 60 m with a wall across its middle. There is a gap of 10 m at one end.
class NavMeshTest : public testing::Test {
 protected:
  // This is static so that the scene functions, which capture nothing, can call it.
  static void AddBlock(const char* name, const Vector3& middle, const Vector3& size, bool isStatic = true) {
    GameObject::Create(name, [&](GameObject& block) {
      block.AddComponent<BoxCollider>()->Size = size;
      block.GetTransform()->SetPosition(middle);
      block.IsStatic = isStatic;
    });
  }
  Runtime runtime;
  std::vector<Vector3> corners;
};

TEST_F(NavMeshTest, PathsLeadAroundAWall) {
  SceneManager::Define("Field", [] {
    AddBlock("Ground", {0, -0.5f, 0}, {60, 1, 60});
    // The wall covers x from -30 to 20, so the gap reaches from 20 to 30. The car fills that gap
    // completely and would block the path if it counted.
    AddBlock("Wall", {-5, 2, 0}, {50, 4, 2});
    AddBlock("Car", {25, 2, 0}, {20, 4, 2}, false);  // not static, therefore ignored by the paths
  });
  SceneManager::LoadScene("Field");
  runtime.Frame(0.02f);
  ASSERT_TRUE(NavMesh::CalculatePath({-20, 0, -20}, {-20, 0, 20}, corners));
  EXPECT_LT(Vector3::Distance(corners.front(), {-20, 0, -20}), 0.5f);
  EXPECT_LT(Vector3::Distance(corners.back(), {-20, 0, 20}), 0.5f);
  float farthest = -30, length = 0;
  for (std::size_t i = 0; i < corners.size(); ++i) {
    farthest = std::max(farthest, corners[i].X);
    if (i > 0) length += Vector3::Distance(corners[i - 1], corners[i]);
  }
  EXPECT_GT(farthest, 21.5f) << "the path must keep a vehicle's radius away from the wall, which ends at 20";
  EXPECT_LT(farthest, 26);
  // Each half of the way leads from x = -20 to about 22 and from z = 20 to 1 beside the wall, thus
  // 42 m by 19 m. The last 2 m pass along the wall's thickness.
  EXPECT_NEAR(length, 2 * std::hypot(42, 19) + 2, 6);

  EXPECT_FALSE(NavMesh::CalculatePath({-20, 0, -20}, {500, 0, 500}, corners));
  // The list still held the path found before, so a failed search has to clear it.
  EXPECT_TRUE(corners.empty());
  EXPECT_FALSE(NavMesh::CalculatePath({std::numeric_limits<float>::quiet_NaN(), 0, 0}, {}, corners));
}

TEST_F(NavMeshTest, IsRebuiltAfterASceneLoad) {
  EXPECT_FALSE(NavMesh::CalculatePath({}, {5, 0, 5}, corners)) << "the scene has no ground yet";
  SceneManager::Define("Field", [] { AddBlock("Ground", {0, -0.5f, 0}, {60, 1, 60}); });
  SceneManager::LoadScene("Field");
  runtime.Frame(0.02f);
  EXPECT_TRUE(NavMesh::CalculatePath({}, {5, 0, 5}, corners));
  EXPECT_EQ(corners.size(), 2u);

  SetWalkingCorners({{{1, 2, 3}, {4, 5, 6}, {7, 8, 9}}});
  EXPECT_TRUE(NavMesh::CalculatePath({}, {}, corners));
  // The start and the end are the same point, so the three corners are those set above and not a
  // search result.
  EXPECT_EQ(corners.size(), 3u);
}
