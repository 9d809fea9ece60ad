#include "extras/services/scene/smooth_normal_baker.h"

#include <gtest/gtest.h>

#include "platform/graphics/mesh.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace game;

namespace {

/// Returns a cube with four vertices for each face.
Ref<Mesh> Cube() {
  std::vector<Vector3> vertices, normals;
  for (const Vector3& normal : {Vector3::Right, Vector3::Up, Vector3::Forward}) {
    for (float side : {-1.0f, 1.0f}) {
      const Vector3 u{normal.Y, normal.Z, normal.X}, v{normal.Z, normal.X, normal.Y};
      for (int i = 0; i < 4; ++i) {
        vertices.push_back(normal * side + u * (i & 1 ? 1 : -1) + v * (i & 2 ? 1 : -1));
        normals.push_back(normal * side);
      }
    }
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices(vertices);
  mesh->SetNormals(normals);
  return mesh;
}

}  // namespace

TEST(SmoothNormalBaker, CornersOfACubePointOutward) {
  Runtime runtime;
  auto object = GameObject::Create("cube");
  auto filter = object->AddComponent<MeshFilter>();
  filter->SetSharedMesh(Cube());
  auto baker = object->AddComponent<SmoothNormalBaker>();
  const std::pair<int, float> lengths[] = {{0, 1}, {1, 0.5f * std::sqrt(3.0f)}};
  for (auto [mode, length] : lengths) {
    baker->Mode = mode;
    baker->BakeRequested = true;
    runtime.Frame(0.1f);
    EXPECT_FALSE(baker->BakeRequested);
    const std::vector<Vector3> vertices = filter->SharedMesh()->Vertices();
    const std::vector<Color> colors = filter->SharedMesh()->Colors();
    ASSERT_EQ(colors.size(), 24u);
    for (std::size_t i = 0; i < colors.size(); ++i) {
      const Vector3 baked{colors[i].R, colors[i].G, colors[i].B};
      EXPECT_LT(Vector3::Distance(baked, vertices[i].Normalized() * length), 1e-5f);
      EXPECT_EQ(colors[i].A, 1);
    }
  }
}

TEST(SmoothNormalBaker, OppositeNormalsGiveNoDirection) {
  Runtime runtime;
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices({{0, 0, 0}, {1e-6f, 0, 0}, {1e-4f, 0, 0}});
  mesh->SetNormals({Vector3::Up, Vector3::Down, Vector3::Up});
  SmoothNormalBaker& baker = *GameObject::Create("x")->AddComponent<SmoothNormalBaker>();
  baker.BakeMesh(*mesh);
  EXPECT_EQ(mesh->Colors()[1], Color(0, 0, 0, 1));
  EXPECT_EQ(mesh->Colors()[2], Color(0, 0.5f, 0, 1));
  test::ExpectErrors(1);
  baker.Bake();  // logs an error, because there is no mesh filter
}
