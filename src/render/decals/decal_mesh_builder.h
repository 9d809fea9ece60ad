#pragma once

#include "platform/graphics/mesh.h"
#include "render/decals/polygon_clipper.h"

namespace game {

/// The buffers in which a mesh is put together. A source vertex that is added again under its key is shared.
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
  // They return the vertex's index.
  int AppendVertex(const DecalVertex& vertex);
  int AddVertex(std::int64_t key, const DecalVertex& vertex, const Transform& space);  // stored in the world's space
  int AddVertexUvColor(std::int64_t key, const DecalVertex& vertex, const Vector2& uv, const Color& color);
  int AddVertexUv2Color(std::int64_t key, const DecalVertex& vertex, const Vector2& uv, const Vector2& uv2,
                        const Color& color);

  void ClearRemap() { Remap.clear(); }  // before the next source mesh
  void Clear();

  bool ToMesh(Mesh& mesh, bool withTangents) const;  // without vertices false, and the mesh stays as it is
  std::vector<Vector4> ComputeTangents() const;
};

}  // namespace game
