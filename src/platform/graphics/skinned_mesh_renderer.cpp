/*
 * Computes the shape of a mesh under the current pose of its bones. BakeMesh builds one matrix for
 * each bone, blends every vertex with up to four of them and writes the result to the target,
 * together with the unchanged colours, coordinates and triangles. The local bounds are those of
 * the mesh at rest and ignore the pose.
 */
#include "platform/graphics/skinned_mesh_renderer.h"

namespace platform {

Bounds SkinnedMeshRenderer::LocalBounds() const { return SharedMesh ? SharedMesh->Bounds() : platform::Bounds(); }

void SkinnedMeshRenderer::BakeMesh(const Ref<Mesh>& target) const {
  const MeshData& source = SharedMesh->Data();
  auto place = GetTransform();
  // The scale is left out here, so it stays in the vertices: under a scale of 2, an unbent vertex
  // at x = 1 is baked to x = 2.
  Matrix4x4 toLocal = Matrix4x4::TRS(place->Position(), place->Rotation(), Vector3::One).Inverse();
  Matrix4x4 unbent = toLocal * place->LocalToWorldMatrix();

  std::vector<Matrix4x4> bones;  // matrices from the mesh at rest to the current pose of each bone
  for (std::size_t i = 0; i < Bones.size(); ++i) {
    // A missing bone still gets a matrix, because the vertices refer to bones by position in this
    // list.
    bool isBound = Bones[i] && i < source.Bindposes.size();
    bones.push_back(isBound ? toLocal * Bones[i]->LocalToWorldMatrix() * source.Bindposes[i] : unbent);
  }

  std::vector<Vector3> vertices = source.Vertices, normals = source.Normals;
  for (std::size_t i = 0; i < vertices.size(); ++i) {
    Vector3 position, normal;
    float weights = 0;
    auto add = [&](const Matrix4x4& bone, float weight) {
      if (weight == 0) return;
      position += bone.MultiplyPoint3x4(vertices[i]) * weight;
      if (!normals.empty()) normal += bone.MultiplyVector(normals[i]) * weight;
      weights += weight;
    };
    for (std::size_t k = 0; k < 4 && i < source.BoneWeights.size(); ++k) {
      auto bone = static_cast<std::size_t>(source.BoneWeights[i].Indices[k]);
      if (bone < bones.size()) add(bones[bone], source.BoneWeights[i].Weights[k]);
    }
    // A vertex without usable weights follows the object, which also avoids a division by zero.
    if (weights == 0) add(unbent, 1);
    // Corrects weights that do not add up to 1, such as 0.5 and 0.25, whose sum is divided by
    // 0.75.
    vertices[i] = position / weights;
    if (!normals.empty()) normals[i] = normal.Normalized();
  }

  target->Clear();
  target->SetVertices(std::move(vertices));
  target->SetNormals(std::move(normals));
  target->SetTangents(source.Tangents);
  target->SetColors(source.Colors);
  target->SetUv(source.Uv);
  target->SetUv2(source.Uv2);
  target->SetSubMeshCount(SharedMesh->SubMeshCount());
  for (int i = 0; i < SharedMesh->SubMeshCount(); ++i) {
    const SubMesh& part = source.SubMeshes[static_cast<std::size_t>(i)];
    target->SetIndices(part.Indices, part.Topology, i);
  }
}

}  // namespace platform
