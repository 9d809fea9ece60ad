/*
 * Checks that a mesh keeps its vertices, channels and faces consistent, and that bounds, normals,
 * combining and skinning give exact positions. Most tests start from the same unit square and
 * change it through the setters. Faces refer to vertices by index, so vertices have to be set
 * before the triangles that use them. Invalid data is logged and dropped, while an invalid submesh
 * index throws.
 */
#include <gtest/gtest.h>

#include "platform/core/testing.h"
#include "platform/graphics/graphics.h"
#include "platform/runtime/runtime.h"
#include "support/expected_errors.h"

using namespace platform;

namespace {

class MeshTest : public testing::Test {
 protected:
  /// Returns a unit square with four vertices that faces -z.
  static Ref<Mesh> Square() {
    // The order 0, 1, 2 sets the facing: the edges (0, 1, 0) and (1, 1, 0) have the cross product
    // (0, 0, -1).
    auto mesh = New<Mesh>();
    mesh->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}});
    mesh->SetUv({{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    mesh->SetTriangles({0, 1, 2, 0, 2, 3});
    return mesh;
  }
  Runtime runtime;
};

}  // namespace

TEST_F(MeshTest, RefusesDataThatDoesNotFitItsVertices) {
  auto mesh = Square();
  int errors = 0;
  // The counter grows before the comparison, so each refused call has to add exactly one log line.
  // A silent refusal or a second message would fail at that step.
  auto expectRefusal = [&](const char* what) { EXPECT_EQ(std::ssize(LogLines()), ++errors) << what; };
  mesh->SetTriangles({0, 1, 4});
  expectRefusal("an index after the last vertex");
  mesh->SetTriangles({0, 1, -1});
  expectRefusal("a negative index");
  mesh->SetTriangles({0, 1});
  expectRefusal("half a face");
  mesh->SetVertices(std::vector<Vector3>(3));
  expectRefusal("fewer vertices than the faces need");
  mesh->SetColors(std::vector<Color>(5));
  expectRefusal("a colour too many");
  test::ExpectErrors(errors);
  EXPECT_EQ(mesh->Triangles(), (std::vector{0, 1, 2, 0, 2, 3}));
  EXPECT_TRUE(mesh->Colors().empty());
  // The mesh has one submesh, so 1 is out of range.
  EXPECT_THROW(mesh->SetIndices({0, 1}, Topology::Lines, 1), IndexError);

  mesh->SetVertices(std::vector<Vector3>(6, Vector3::One));
  EXPECT_EQ(mesh->Uv().size(), 6u) << "channels follow the vertices";
  mesh->SetUv({});
  EXPECT_TRUE(mesh->Uv().empty());
}

TEST_F(MeshTest, BoundsAndNormalsFollowTheFaces) {
  auto mesh = Square();
  EXPECT_EQ(mesh->Bounds(), Bounds({0.5f, 0.5f, 0}, {1, 1, 0}));
  mesh->SetBounds({{1, 2, 3}, {4, 5, 6}});
  mesh->SetVertices({{0, 0, 0}, {0, 2, 0}, {2, 2, 0}, {2, 0, 0}});
  EXPECT_EQ(mesh->Bounds().Center, Vector3(1, 2, 3)) << "new vertices do not change assigned bounds";
  mesh->SetSubMeshCount(2);
  // Setting indices recalculates the bounds and so replaces the assigned ones. The square now
  // spans 0 to 2, which gives the centre (1, 1, 0).
  mesh->SetIndices({0, 2}, Topology::Lines, 1);
  EXPECT_EQ(mesh->Bounds().Center, Vector3(1, 1, 0));
  mesh->RecalculateNormals();
  EXPECT_EQ(mesh->Normals(), std::vector<Vector3>(4, Vector3::Back));
  EXPECT_EQ(mesh->Triangles().size(), 6u) << "lines have no triangles";
}

TEST_F(MeshTest, CombinesPartsWithOrWithoutTheirTransforms) {
  auto square = Square(), triangle = New<Mesh>();
  square->RecalculateNormals();
  triangle->SetVertices({{9, 9, 9}, {0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
  triangle->SetTriangles({1, 2, 3});

  auto all = New<Mesh>();
  // Maps x to 5 - x, so the square covers x from 4 to 5.
  Matrix4x4 mirrored = Matrix4x4::TRS({5, 0, 0}, Quaternion::Identity, {-1, 1, 1});
  all->CombineMeshes({{.Mesh = triangle, .Transform = Matrix4x4::Identity}, {.Mesh = square, .Transform = mirrored}});
  // The triangle gives 3 of its 4 vertices and the square 4. The square therefore starts at index
  // 3, and index 5 is its corner (1, 1, 0), moved to (4, 1, 0).
  EXPECT_EQ(all->VertexCount(), 7) << "without the vertex that no face uses";
  EXPECT_EQ(all->Vertices()[5], Vector3(4, 1, 0));
  EXPECT_EQ(all->Triangles(), (std::vector{0, 1, 2, 3, 5, 4, 3, 6, 5}))
      << "the triangles of a mirrored mesh are reversed";
  // The triangle has no normals, but the square does, so the gap is filled with zeros.
  EXPECT_EQ(all->Normals()[0], Vector3::Zero);
  EXPECT_EQ(all->Normals()[5], Vector3::Back);
  EXPECT_EQ(all->Uv()[5], Vector2(1, 1));
  EXPECT_EQ(all->Bounds(), Bounds({2.5f, 0.5f, 0}, {5, 1, 0}));

  // Without merging, each entry becomes a submesh, even the empty one. Submesh 2 is the square,
  // with its indices raised by 3 and its corners where they were.
  all->CombineMeshes({{.Mesh = triangle}, {}, {.Mesh = square}}, false, false);
  EXPECT_EQ(all->SubMeshCount(), 3);
  EXPECT_EQ(all->GetTriangles(2), (std::vector{3, 4, 5, 3, 5, 6}));
  EXPECT_EQ(all->Vertices()[5], Vector3(1, 1, 0));
}

TEST_F(MeshTest, BonesDeformASkinnedMesh) {
  auto mesh = Square();
  BoneWeight first{{1}}, half{{0.5f, 0.5f}, {0, 1}};
  mesh->SetBoneWeights({first, half, half, first});
  mesh->SetBindposes({Matrix4x4::Identity, Matrix4x4::Identity});
  auto skin = GameObject::Create("Skin", [&](GameObject& o) {
    auto renderer = o.AddComponent<SkinnedMeshRenderer>();
    renderer->SharedMesh = mesh;
    // The order of creation sets the bone index: root is 0 and arm is 1.
    for (auto name : {"root", "arm"}) {
      o.Child(name, [&](GameObject& bone) { renderer->Bones.push_back(bone.GetTransform()); });
    }
  });
  skin->GetTransform()->SetPosition({100, 0, 0});
  skin->GetTransform()->Find("arm")->SetLocalPosition({0, 4, 0});
  auto baked = New<Mesh>();
  skin->GetComponent<SkinnedMeshRenderer>()->BakeMesh(baked);
  // The arm is raised by 4 and has half the weight on the upper corners: 1 + 0.5 * 4 = 3. The
  // object's own offset of 100 does not appear, because baked vertices are relative to it.
  EXPECT_EQ(baked->Vertices(), (std::vector<Vector3>{{0, 0, 0}, {0, 3, 0}, {1, 3, 0}, {1, 0, 0}}));
  EXPECT_EQ(baked->Triangles(), mesh->Triangles());
}
