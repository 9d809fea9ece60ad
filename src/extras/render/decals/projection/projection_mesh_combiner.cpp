/*
 * Joins submeshes into one mesh with a full set of channels. Combine hands the instances that have
 * a mesh to Append, which adds them to shared lists, and fills the new mesh once at the end.
 * Without such instances the mesh gets empty lists.
 */
#include "extras/render/decals/projection/projection_mesh_combiner.h"

#include <algorithm>

#include "extras/render/decals/projection/mesh_math.h"

namespace game {

static void Append(const MeshCombineInstance& instance, MeshData& all, std::vector<int>& triangles) {
  const MeshData& source = instance.Mesh->Data();
  // Taken before the vertices are copied, since that changes the size. After a mesh of 4 vertices,
  // index 2 becomes 6.
  const int vertexBase = static_cast<int>(all.Vertices.size());
  // A channel grows by the full vertex count even if the source lacks it, so the next mesh starts
  // at the same place in all channels.
  auto copy = [&](auto MeshData::* channel, const auto& convert) {
    (all.*channel).resize(vertexBase + source.Vertices.size());
    std::ranges::transform(source.*channel, (all.*channel).begin() + vertexBase, convert);
  };
  const Matrix4x4 normalMatrix = MeshMath::NormalMatrix(instance.Transform);
  auto turn = [&](const Vector3& direction) { return normalMatrix.MultiplyVector(direction).Normalized(); };
  copy(&MeshData::Vertices, [&](const Vector3& point) { return instance.Transform.MultiplyPoint(point); });
  copy(&MeshData::Normals, turn);
  copy(&MeshData::Tangents, [&](const Vector4& tangent) { return Vector4(turn(Vector3(tangent)), tangent.W); });
  copy(&MeshData::Uv, std::identity());
  copy(&MeshData::Uv2, std::identity());
  copy(&MeshData::Colors, std::identity());
  // The source's vertices were copied whole, including those outside this submesh, so the indexes
  // need only the offset.
  for (int index : instance.Mesh->GetTriangles(instance.SubMeshIndex)) triangles.push_back(index + vertexBase);
}

Ref<Mesh> ProjectionMeshCombiner::Combine(std::span<const MeshCombineInstance> instances) {
  MeshData all;
  std::vector<int> triangles;
  for (const MeshCombineInstance& instance : instances) {
    if (instance.Mesh) Append(instance, all, triangles);
  }
  Ref<Mesh> mesh = New<Mesh>();
  mesh->SetName("Combined mesh");
  mesh->SetVertices(std::move(all.Vertices));
  mesh->SetNormals(std::move(all.Normals));
  mesh->SetColors(std::move(all.Colors));
  mesh->SetUv(std::move(all.Uv));
  mesh->SetUv2(std::move(all.Uv2));
  mesh->SetTangents(std::move(all.Tangents));
  mesh->SetTriangles(std::move(triangles));
  return mesh;
}

}  // namespace game
