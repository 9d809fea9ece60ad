/*
 * Collects vertices and triangles in parallel lists and hands them to a mesh. Vertices can be
 * appended directly or through a key, which lets triangles of one source mesh share them. Index i
 * must mean the same vertex in each list that is filled, so callers that use AppendVertex add the
 * texture coordinates themselves, in the same order. ToMesh reads the lists without changing them.
 */
#include "render/decals/decal_mesh_builder.h"

namespace game {

DecalMeshBuilder::DecalMeshBuilder() {
  Triangles.reserve(300);
  [](auto&... channels) { (channels.reserve(100), ...); }(Vertices, Normals, Uv, Uv2, SurfaceKinds, Colors);
}

int DecalMeshBuilder::AppendVertex(const DecalVertex& vertex) {
  Vertices.push_back(vertex.Position);
  Normals.push_back(vertex.Normal);
  SurfaceKinds.push_back(vertex.SurfaceKind);
  return static_cast<int>(Vertices.size()) - 1;
}

int DecalMeshBuilder::AddVertex(std::int64_t key, const DecalVertex& vertex, const Transform& space) {
  // One lookup both finds and reserves the key. For a known key, the new vertex data is ignored
  // and the first index is returned.
  auto [place, isNew] = Remap.try_emplace(key);
  if (isNew)
    place->second = AppendVertex(
        {space.TransformPoint(vertex.Position), space.TransformDirection(vertex.Normal), vertex.SurfaceKind});
  return place->second;
}

int DecalMeshBuilder::AddVertexUvColor(std::int64_t key, const DecalVertex& vertex, const Vector2& uv,
                                       const Color& color) {
  auto [place, isNew] = Remap.try_emplace(key);
  if (isNew) {
    place->second = AppendVertex(vertex);
    Uv.push_back(uv);
    Colors.push_back(color);
  }
  return place->second;
}

int DecalMeshBuilder::AddVertexUv2Color(std::int64_t key, const DecalVertex& vertex, const Vector2& uv,
                                        const Vector2& uv2, const Color& color) {
  // This check must come before the call below, which inserts the key. Afterwards the vertex would
  // look known and its second coordinates would be missing.
  if (!Remap.contains(key)) Uv2.push_back(uv2);
  return AddVertexUvColor(key, vertex, uv, color);
}

void DecalMeshBuilder::Clear() {
  // Clearing a vector keeps its capacity, so a reused builder seldom needs to allocate.
  [](auto&... lists) { (lists.clear(), ...); }(Remap, Triangles, Vertices, Normals, Uv, Uv2, SurfaceKinds, Colors);
}

bool DecalMeshBuilder::ToMesh(Mesh& mesh, bool withTangents) const {
  if (Vertices.empty()) return false;
  // Drops the old triangles first, since they could refer to vertices beyond the end of a shorter
  // new list.
  mesh.Clear();
  mesh.SetVertices(Vertices);
  mesh.SetNormals(Normals);
  mesh.SetTriangles(Triangles);
  mesh.SetUv(Uv);
  if (!Uv2.empty()) mesh.SetUv2(Uv2);
  mesh.SetColors(Colors);
  if (withTangents) mesh.SetTangents(ComputeTangents());
  mesh.RecalculateBounds();
  return true;
}

std::vector<Vector4> DecalMeshBuilder::ComputeTangents() const {
  // An edge is du * alongU + dv * alongV. Two edges of a triangle give both directions.
  std::vector<Vector3> alongU(Vertices.size()), alongV(Vertices.size());
  for (std::size_t i = 0; i + 2 < Triangles.size(); i += 3) {
    const int a = Triangles[i], b = Triangles[i + 1], c = Triangles[i + 2];
    const Vector3 edge1 = At(Vertices, b) - At(Vertices, a), edge2 = At(Vertices, c) - Vertices[a];
    const Vector2 step1 = At(Uv, b) - At(Uv, a), step2 = At(Uv, c) - Uv[a];
    const float determinant = step1.X * step2.Y - step2.X * step1.Y;
    // A triangle without area in the texture has no direction there. The zero scale makes it add
    // nothing, instead of dividing by zero.
    const float scale = determinant == 0 ? 0 : 1 / determinant;
    for (int corner : {a, b, c}) {
      // Solves the two edge equations. With steps (1, 0) and (0, 1), the determinant is 1, alongU
      // is edge1 and alongV is edge2.
      alongU[corner] += (edge1 * step2.Y - edge2 * step1.Y) * scale;
      alongV[corner] += (edge2 * step1.X - edge1 * step2.X) * scale;
    }
  }
  std::vector<Vector4> tangents(Vertices.size());
  for (std::size_t i = 0; i < tangents.size(); ++i) {
    Vector3 normal = Normals[i], tangent = alongU[i];
    Vector3::OrthoNormalize(normal, tangent);
    // The fourth component is -1 where the texture is mirrored, that is, where the cross product
    // points against alongV.
    tangents[i] = {tangent, Vector3::Dot(Vector3::Cross(normal, tangent), alongV[i]) < 0 ? -1.0f : 1.0f};
  }
  return tangents;
}

}  // namespace game
