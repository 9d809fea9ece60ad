#pragma once

#include "extras/render/decals/projection/projection_builder.h"

namespace game {

/// The bones of the mesh that receives a projection.
struct ProjectionSkin {
  const std::vector<BoneWeight>* BoneWeights = nullptr;
  const std::vector<Ref<Transform>>* Bones = nullptr;
  const std::vector<Matrix4x4>* Bindposes = nullptr;
  int BoneMode = 0;  // number of bones per vertex: 1, 2 or 4; 0 uses the quality settings
};

/// Projects onto skinned meshes in their current pose. The result follows the same bones. `Vertices` are in that pose.
class ProjectedSkinnedMeshBuilder : public ProjectedMeshBuilderBase<SkinnedProjectionEntry> {
 public:
  std::vector<Vector3> BindPositions;  // vertices without the effect of the bones
  std::vector<BoneWeight> BoneWeights;
  std::vector<Ref<Transform>> Bones;
  std::vector<Matrix4x4> Bindposes;  // relative to the output's space

  using ProjectedMeshBuilderBase::ProjectedMeshBuilderBase;

  // A mirroring `winding` reverses the triangles.
  void AddSkinnedMesh(const Ref<Mesh>& mesh, const std::vector<Ref<Transform>>& bones, int boneMode,
                      const Matrix4x4& winding, const Matrix4x4& meshToWorld);
  void AddSkinnedMesh(const ProjectionSource& source, const ProjectionSkin& skin, const Matrix4x4& winding,
                      const Matrix4x4& meshToWorld);

  void Clear() override;
  const std::vector<Vector3>& MeshVertices() const override { return BindPositions; }

 protected:
  void BeginEntry(ProjectionEntry& entry) override;
  int ExtraCount(const ProjectionEntry& entry) const override;
  void RemoveEntryExtras(const ProjectionEntry& entry) override;
  void ShiftEntry(ProjectionEntry& entry, int vertices, int indices, int bones) override;
  void RemoveChannelRange(int start, int count) override;
  void MoveVertex(int index, const Vector3& way) override { BindPositions[index] += way; }

 private:
  void Bake(const ProjectionSource& source, const ProjectionSkin& skin, int boneBase, const Matrix4x4& bindToOutput);
  Matrix4x4 SkinMatrix(const BoneWeight& weight, int slots) const;
  static int ShiftIndex(int index, int removedEnd, int removedCount) {
    return index > removedEnd ? index - removedCount : index;
  }
};

}  // namespace game
