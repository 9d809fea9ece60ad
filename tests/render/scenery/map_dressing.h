/*
 * Provides the scene that the scatter, mesh combiner and shadow copy tests share under their own
 * alias names. Everything a test adds hangs below one map object, so the component under test
 * finds it there and Renderers() sees both the sources and the generated objects.
 */
#pragma once

#include "platform/graphics/camera.h"
#include "platform/graphics/draw_log.h"
#include "platform/graphics/render_settings.h"
#include "platform/graphics/texture.h"
#include "platform/machine/system_info.h"
#include "render/scenery.h"
#include "render/scenery/detail_scatter.h"
#include "support/expected_errors.h"

namespace test {

using namespace game;

class MapDressing : public testing::Test {
 protected:
  Ref<DetailScatter> AddScatter(const Ref<Mesh>& tuft) {
    Ref<DetailScatter> scatter = map->AddComponent<DetailScatter>();
    // The sizes range from 1 to 3, so a random 0.5 gives 2. The tuft itself is not a child of the
    // map and is therefore not among Renderers().
    scatter->Prototypes = {{Shown(tuft)->GetGameObject(), 1, 3}};
    scatter->Chunks = {{.Items = {{{4, 0, 0}, {0.25f, 0.5f}}}, .Position = {100, 0, 0}}};
    return scatter;
  }
  Ref<MeshRenderer> AddRock(const Vector3& position, const Ref<Mesh>& mesh = Grid(1, 1)) {
    Ref<MeshRenderer> rock = Shown(mesh, position, stone);
    rock->GetTransform()->SetParent(map->GetTransform());
    return rock;
  }
  std::vector<Ref<MeshRenderer>> Renderers() const { return map->GetComponentsInChildren<MeshRenderer>(); }
  static Ref<Mesh> MeshOf(const Ref<MeshRenderer>& renderer) {
    return renderer->GetComponent<MeshFilter>()->SharedMesh();
  }

  /// Returns a square of 2 m with two triangles as sub-meshes. The first triangle is stretched to this length.
  static Ref<Mesh> TwoParts(float length) {
    Ref<Mesh> mesh = New<Mesh>();
    // The first triangle has a base of 2 m, so its area equals the length. Both triangles use
    // vertices 1 and 2, and the mesh has no normals.
    mesh->SetVertices({{-length, 0, 0}, {0, 0, 1}, {0, 0, -1}, {1, 0, 0}});
    mesh->SetSubMeshCount(2);
    mesh->SetTriangles({0, 1, 2}, 0);
    mesh->SetTriangles({2, 1, 3}, 1);
    return mesh;
  }

  // Declared first, so that it exists before the map and the material are created and outlives
  // their references.
  Runtime runtime;
  Ref<GameObject> map = GameObject::Create("Map");
  Ref<Material> stone = PlainMaterial();
};

}  // namespace test
