/*
 * Keeps mesh arrays and the data derived from them, so that projecting a decal does not read or
 * compute them again. Each getter passes its own map to Cached, and spheres and surface kinds are
 * built on first use from the arrays cached here. Spheres are stored per triangle, surface kinds
 * per vertex.
 */
#include "render/decals/mesh_data_cache.h"

#include <algorithm>

#include "platform/graphics/material.h"

namespace game {

template <class Map, class Read>
static const auto& Cached(Map& map, const Ref<Mesh>& mesh, const Read& read) {
  auto found = map.find(mesh);
  // The read runs only if the mesh is not in the map yet. References to elements of an
  // unordered_map survive later insertions, so callers can hold several results while more meshes
  // are added.
  return (found != map.end() ? found : map.emplace(mesh, std::invoke(read, *mesh)).first)->second;
}

const std::vector<int>& MeshDataCache::Triangles(const Ref<Mesh>& mesh) {
  return Cached(triangles, mesh, &Mesh::Triangles);
}
const std::vector<Vector3>& MeshDataCache::Vertices(const Ref<Mesh>& mesh) {
  return Cached(vertices, mesh, &Mesh::Vertices);
}
const std::vector<Vector3>& MeshDataCache::Normals(const Ref<Mesh>& mesh) {
  return Cached(normals, mesh, &Mesh::Normals);
}
const std::vector<Vector4>& MeshDataCache::Tangents(const Ref<Mesh>& mesh) {
  return Cached(tangents, mesh, &Mesh::Tangents);
}
const std::vector<Vector2>& MeshDataCache::Uvs(const Ref<Mesh>& mesh) { return Cached(uvs, mesh, &Mesh::Uv); }

const MeshDataCache::Spheres& MeshDataCache::TriangleData(const Ref<Mesh>& mesh) {
  return Cached(spheres, mesh, [&](const Mesh&) {
    const std::vector<int>& indices = Triangles(mesh);
    const std::vector<Vector3>& positions = Vertices(mesh);
    Spheres result;
    // Sphere k belongs to the indices 3k to 3k + 2, an order that DecalProjector::Gather relies
    // on.
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
      const Vector3 &a = At(positions, indices[i]), &b = At(positions, indices[i + 1]),
                    &c = At(positions, indices[i + 2]);
      result.Centres.push_back((a + b + c) / 3);
      // Corners (0, 0, 0), (3, 0, 0) and (0, 3, 0) have the centre (1, 1, 0) and squared distances
      // 2, 5 and 5, so the radius is about 2.24.
      result.Radii.push_back(std::sqrt(MaxSquaredCentroidDistance(a, b, c)));
    }
    return result;
  });
}

const std::vector<int>& MeshDataCache::TriangleValues(const Ref<Mesh>& mesh, const Ref<Renderer>& renderer) {
  return Cached(values, mesh, [&](const Mesh&) { return ComputeTriangleValues(mesh, renderer); });
}

std::vector<int> MeshDataCache::ComputeTriangleValues(const Ref<Mesh>& mesh, const Ref<Renderer>& renderer) {
  std::vector<int> result(Vertices(mesh).size());
  const std::vector<Ref<Material>> materials = renderer->SharedMaterials();
  // Submesh i uses material i; a surplus on either side is ignored.
  const int count = std::min(static_cast<int>(materials.size()), mesh->SubMeshCount());
  for (int i = 0; i < count; ++i) {
    const Ref<Material>& material = materials[i];
    const int value =
        material && material->HasProperty(ValueProperty) ? TruncToInt32(material->GetFloat(ValueProperty)) : 0;
    // Vertices that no counted submesh uses keep 0. A vertex shared by two submeshes gets the
    // value of the later one.
    for (int vertex : mesh->GetTriangles(i)) At(result, vertex) = value;
  }
  return result;
}

float MeshDataCache::MaxSquaredCentroidDistance(const Vector3& a, const Vector3& b, const Vector3& c) {
  const Vector3 centre = (a + b + c) / 3;
  return std::max({(centre - a).SqrMagnitude(), (centre - b).SqrMagnitude(), (centre - c).SqrMagnitude()});
}

}  // namespace game
