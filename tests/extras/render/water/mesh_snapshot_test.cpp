/*
 * Takes a snapshot of a mesh, replaces its vertices and normals, and checks that Restore writes
 * the old values back into the same mesh.
 */
#include "extras/render/water/mesh_snapshot.h"

#include "render/postfx/fx_scene.h"

using namespace test;

TEST(MeshSnapshot, RestoresTheShapeOfAMesh) {
  Runtime runtime;
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetVertices({{1, 2, 3}});
  mesh->SetNormals({{0, 1, 0}});
  const MeshSnapshot before(mesh);
  mesh->SetVertices({{4, 5, 6}});
  mesh->SetNormals({{1, 0, 0}});
  before.Restore();
  EXPECT_EQ(mesh->Vertices()[0], Vector3(1, 2, 3));
  EXPECT_EQ(mesh->Normals()[0], Vector3(0, 1, 0));
}
