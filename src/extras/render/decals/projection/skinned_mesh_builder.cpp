/*
 * Projects onto a skinned surface in its current pose and keeps the bone data with which the
 * result follows the same bones. AddSkinnedMesh appends the receiver's bones and bindposes first,
 * because Bake poses the vertices with the builder's own lists; the triangles follow once the
 * vertices exist. An entry owns a contiguous range of bones besides its vertices, and the
 * overrides keep these ranges and the bone indexes in the weights in step when entries are
 * removed.
 */
#include "extras/render/decals/projection/skinned_mesh_builder.h"

#include "platform/machine/quality.h"

namespace game {

// Mode 0 defers to the quality settings. A number other than 1 or 2 becomes 4, so 3 is treated as
// 4 as well.
static int SlotsOf(int boneMode) {
  const int bones = boneMode == 0 ? *QualitySettings::SkinWeights : boneMode;
  return bones == 1 || bones == 2 ? bones : 4;
}

/// Limits a weight to `slots` bones, and converts its indexes to those of the builder's bones.
static BoneWeight Reduce(BoneWeight weight, int slots, int boneBase) {
  // Only the slots in use are rebased. The others keep the mesh's own indexes, but their weight
  // becomes zero below.
  for (int k = 0; k < slots; ++k) weight.Indices[k] += boneBase;
  if (slots == 4) return weight;
  // Two weights are rescaled to sum up to 1: 0.6 and 0.2 become 0.75 and 0.25. If both are zero,
  // the first bone takes over completely, which also avoids a division by zero.
  const float sum = weight.Weights[0] + weight.Weights[1];
  if (slots == 1 || sum == 0) return {{1, 0, 0, 0}, weight.Indices};
  return {{weight.Weights[0] * (1 / sum), weight.Weights[1] * (1 / sum), 0, 0}, weight.Indices};
}

void ProjectedSkinnedMeshBuilder::AddSkinnedMesh(const Ref<Mesh>& mesh, const std::vector<Ref<Transform>>& bones,
                                                 int boneMode, const Matrix4x4& winding, const Matrix4x4& meshToWorld) {
  WithSourceOf(mesh, [&](ProjectionSource source) {
    source.Colors = nullptr;
    AddSkinnedMesh(source, {&mesh->Data().BoneWeights, &bones, &mesh->Data().Bindposes, boneMode}, winding,
                   meshToWorld);
  });
}

void ProjectedSkinnedMeshBuilder::AddSkinnedMesh(const ProjectionSource& source, const ProjectionSkin& skin,
                                                 const Matrix4x4& winding, const Matrix4x4& meshToWorld) {
  CheckCurrentEntry();
  CheckGeometry(source);
  if (!skin.Bones || !skin.Bindposes) throw NullReferenceError("the bones or their bindposes are missing");
  // Bones and bindposes share their indexes, so lists of different lengths would pair the bones of
  // later entries with wrong bindposes.
  if (skin.Bones->size() != skin.Bindposes->size())
    throw SizeMismatchError("the numbers of bones and bindposes differ");
  CheckChannels(source);

  const Matrix4x4 bindToOutput = ToOutput() * meshToWorld, outputToBind = bindToOutput.Inverse();
  // Taken before anything is appended: if the builder already has 20 bones, bone 3 of this mesh
  // becomes bone 23.
  const int vertexBase = static_cast<int>(Vertices.size()), boneBase = static_cast<int>(Bones.size());
  ScopeExit finish([&] {  // also includes the vertices of a failed bake in the entry, so that they are removed with it
    FinishAdding();
    CurrentEntry()->BoneEnd = static_cast<int>(Bones.size()) - 1;
  });
  Bones.insert(Bones.end(), skin.Bones->begin(), skin.Bones->end());
  // The builder's bind positions are in the output's space, so each bindpose first has to undo
  // `bindToOutput`.
  for (const Matrix4x4& bindpose : *skin.Bindposes) Bindposes.push_back(bindpose * outputToBind);
  Bake(source, skin, boneBase, bindToOutput);
  AppendTriangles(*source.Triangles, vertexBase, winding);
}

void ProjectedSkinnedMeshBuilder::Bake(const ProjectionSource& source, const ProjectionSkin& skin, int boneBase,
                                       const Matrix4x4& bindToOutput) {
  const FacingTest facing = CurrentFacing();
  const Matrix4x4 toOutput = ToOutput(), normalMatrix = MeshMath::NormalMatrix(bindToOutput);
  const int slots = SlotsOf(skin.BoneMode);
  for (int i = 0; i < std::ssize(*source.Vertices); ++i) {
    // Checked inside the loop, so a surface without vertices needs no weights.
    if (!skin.BoneWeights) throw NullReferenceError("the skin has no bone weights");
    const Vector3 &vertex = (*source.Vertices)[i], &normal = (*source.Normals)[i];
    const BoneWeight weight = Reduce(At(*skin.BoneWeights, i), slots, boneBase);
    // Read from right to left: mesh to output space, through the bones into the world in their
    // current pose, and back to output space.
    const Matrix4x4 toPose = toOutput * SkinMatrix(weight, slots) * bindToOutput;
    if (facing.FacesAway(MeshMath::NormalMatrix(toPose).MultiplyVector(normal).Normalized())) {
      // From the first dropped vertex on, positions in the lists no longer match source indexes,
      // so Remap has to know about it.
      Remap.Remove(i);
      continue;
    }
    // Each kept vertex adds one element to every list here, as they share their indexes. Only
    // `Vertices` gets the pose; bind positions and normals stay without it.
    Vertices.push_back(toPose.MultiplyPoint3x4(vertex));
    BindPositions.push_back(bindToOutput.MultiplyPoint3x4(vertex));
    Normals.push_back(normalMatrix.MultiplyVector(normal).Normalized());
    AppendCopiedChannels(source, i, normalMatrix);
    BoneWeights.push_back(weight);
  }
}

// Blends the bones' matrices by weight. The indexes must already be rebased, and the bones of the
// entry appended.
Matrix4x4 ProjectedSkinnedMeshBuilder::SkinMatrix(const BoneWeight& weight, int slots) const {
  Matrix4x4 sum;
  for (int k = 0; k < slots; ++k) {
    const Matrix4x4 bone = At(Bones, weight.Indices[k])->LocalToWorldMatrix() * Bindposes[weight.Indices[k]];
    for (int column = 0; column < 4; ++column)
      sum.SetColumn(column, sum.GetColumn(column) + bone.GetColumn(column) * weight.Weights[k]);
  }
  return sum;
}

void ProjectedSkinnedMeshBuilder::Clear() {
  ProjectionBuilder::Clear();
  [](auto&... lists) { (lists.clear(), ...); }(BindPositions, BoneWeights, Bones, Bindposes);
}

void ProjectedSkinnedMeshBuilder::BeginEntry(ProjectionEntry& entry) {
  ProjectionBuilder::BeginEntry(entry);
  auto& skinned = Cast<SkinnedProjectionEntry>(entry);
  skinned.BoneStart = static_cast<int>(Bones.size());
  // The end is inclusive, so an entry that has no bones yet ends one before its start.
  skinned.BoneEnd = skinned.BoneStart - 1;
}

int ProjectedSkinnedMeshBuilder::ExtraCount(const ProjectionEntry& entry) const {
  return Cast<const SkinnedProjectionEntry>(entry).BoneCount();
}

void ProjectedSkinnedMeshBuilder::RemoveEntryExtras(const ProjectionEntry& entry) {
  const auto& skinned = Cast<const SkinnedProjectionEntry>(entry);
  EraseRange(Bones, skinned.BoneStart, skinned.BoneCount());
  EraseRange(Bindposes, skinned.BoneStart, skinned.BoneCount());
  for (BoneWeight& weight : std::span(BoneWeights).subspan(entry.FirstVertex)) {
    // If bones 4 to 6 are removed, index 9 becomes 6, while index 3 stays.
    for (int& index : weight.Indices) index = ShiftIndex(index, skinned.BoneEnd, skinned.BoneCount());
  }
}

void ProjectedSkinnedMeshBuilder::ShiftEntry(ProjectionEntry& entry, int vertices, int indices, int bones) {
  ProjectionBuilder::ShiftEntry(entry, vertices, indices, bones);
  auto& skinned = Cast<SkinnedProjectionEntry>(entry);
  skinned.BoneStart -= bones;
  skinned.BoneEnd -= bones;
}

void ProjectedSkinnedMeshBuilder::RemoveChannelRange(int start, int count) {
  ProjectionBuilder::RemoveChannelRange(start, count);
  // Only lists with one element per vertex are cut here; Bones and Bindposes are cut by
  // RemoveEntryExtras.
  EraseRange(BindPositions, start, count);
  EraseRange(BoneWeights, start, count);
}

}  // namespace game
