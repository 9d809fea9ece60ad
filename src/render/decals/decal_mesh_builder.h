#pragma once

#include "platform/graphics/mesh.h"
#include "render/decals/polygon_clipper.h"

namespace game {

/// Builds a mesh from other meshes. A source vertex that is added again with the same key is reused.
class DecalMeshBuilder {
 public:
  std::unordered_map<std::int64_t, int> Remap;
  std::vector<int> Triangles;
  std::vector<Vector3> Vertices, Normals;
  std::vector<Vector2> Uv, Uv2;
  std::vector<int> SurfaceKinds;
  std::vector<Color> Colors;

  DecalMeshBuilder();

  void AddTriangle(int a, int b, int c) { Triangles.insert(Triangles.end(), {a, b, c}); }
  void AddUv(const Vector2& uv) { Uv.push_back(uv); }
  // Return the index of the vertex.
  int AppendVertex(const DecalVertex& vertex);
  int AddVertex(std::int64_t key, const DecalVertex& vertex, const Transform& space);  // converts it to world space
  int AddVertexUvColor(std::int64_t key, const DecalVertex& vertex, const Vector2& uv, const Color& color);
  int AddVertexUv2Color(std::int64_t key, const DecalVertex& vertex, const Vector2& uv, const Vector2& uv2,
                        const Color& color);

  void ClearRemap() { Remap.clear(); }  // call this before the next source mesh
  void Clear();

  bool ToMesh(Mesh& mesh, bool withTangents) const;  // returns false without vertices, and does not change the mesh
  std::vector<Vector4> ComputeTangents() const;
};

}  // namespace game
