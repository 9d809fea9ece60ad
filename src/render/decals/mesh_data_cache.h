#pragma once

#include "framework/framework.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/renderer.h"

namespace game {

/// Reads each array of a mesh once. It keeps the arrays and the mesh alive, and ignores later changes.
class MeshDataCache {
 public:
  static constexpr const char* ValueProperty = "_SurfaceKind";

  /// The bounding sphere of each triangle.
  struct Spheres {
    std::vector<Vector3> Centres;
    std::vector<float> Radii;
  };

  const std::vector<int>& Triangles(const Ref<Mesh>& mesh);
  const std::vector<Vector3>& Vertices(const Ref<Mesh>& mesh);
  const std::vector<Vector3>& Normals(const Ref<Mesh>& mesh);
  const std::vector<Vector4>& Tangents(const Ref<Mesh>& mesh);
  const std::vector<Vector2>& Uvs(const Ref<Mesh>& mesh);
  const Spheres& TriangleData(const Ref<Mesh>& mesh);

  /// Returns the kind of surface at each vertex, which is a property of the material there. Uses the materials of the
  /// first `renderer` that was passed for the mesh.
  const std::vector<int>& TriangleValues(const Ref<Mesh>& mesh, const Ref<Renderer>& renderer);
  std::vector<int> ComputeTriangleValues(const Ref<Mesh>& mesh, const Ref<Renderer>& renderer);

  static float MaxSquaredCentroidDistance(const Vector3& a, const Vector3& b, const Vector3& c);

 private:
  template <class T>
  using ByMesh = std::unordered_map<Ref<Mesh>, T>;

  ByMesh<std::vector<int>> triangles, values;
  ByMesh<std::vector<Vector3>> vertices, normals;
  ByMesh<std::vector<Vector4>> tangents;
  ByMesh<std::vector<Vector2>> uvs;
  ByMesh<Spheres> spheres;
};

}  // namespace game
