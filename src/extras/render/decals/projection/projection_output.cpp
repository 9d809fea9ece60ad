/*
 * Spreads a builder's geometry over child objects, each with a mesh small enough for 16-bit
 * indexes. Upload cuts the entries into ranges, matches the number of chunks to them and fills
 * chunk i from range i. While doing so it can keep copies of single channels in the builder, one
 * array per chunk in the same order. The Reupload methods depend on that order and on an earlier
 * Upload to replace one channel without touching the rest. The skinned output adds bones to each
 * chunk, or a placeholder when there are none.
 */
#include "extras/render/decals/projection/projection_output.h"

#include <algorithm>

#include "platform/machine/application.h"
#include "platform/machine/system_info.h"

namespace game {

template <class T>
static std::vector<T> CopyListRange(const std::vector<T>& list, int first, int count) {
  // The error names the last index that was asked for: 3 items from 8 in a list of 10 report index
  // 10.
  if (first + count > std::ssize(list)) ThrowIndexError(first + count - 1, list.size());
  return {list.begin() + first, list.begin() + first + count};
}

bool GraphicsCapabilities::IsShaderLevelAbove40() { return *SystemInfo::GraphicsShaderLevel > 40; }

Ref<Mesh> ProjectionChunk::GetMesh() const {
  Ref<MeshFilter> filter = GetComponent<MeshFilter>();
  // Without a shared mesh the result is null, and GetChunkMesh then creates one.
  return Application::IsPlaying() && filter->SharedMesh() ? filter->Mesh() : filter->SharedMesh();
}

Ref<Mesh> SkinnedProjectionChunk::GetMesh() const {
  // A reference to the renderer's own field, so the assignment below also changes what is drawn.
  Ref<Mesh>& shown = GetComponent<SkinnedMeshRenderer>()->SharedMesh;
  // Comparing with the copy made earlier keeps repeated calls from copying again. SetMesh sets
  // both fields, so a mesh passed to it is not copied either.
  if (Application::IsPlaying() && shown && shown != own) shown = own = Object::Instantiate(shown);
  return shown;
}

void ChunkedProjectionOutput::Initialize() {
  CollectChunks();
  if (Chunks.empty()) AddChunk();
}

void ChunkedProjectionOutput::CollectChunks() {
  // Starting from an empty list lets this run again without listing a chunk twice.
  Chunks.clear();
  for (const Ref<Transform>& child : GetTransform()->Children()) {
    if (Ref<OutputChunk> chunk = FindChunk(*child)) Chunks.push_back(chunk);
  }
}

void ChunkedProjectionOutput::AddChunk() {
  Chunks.push_back(CreateChunk(*GetGameObject()->Child("Projection chunk")));
  Chunks.back()->ChunkRenderer()->SetSharedMaterial(GetMaterial());
}

void ChunkedProjectionOutput::RemoveLastChunk() {
  const Ref<OutputChunk> chunk = At(Chunks, std::ssize(Chunks) - 1);
  if (Application::IsPlaying()) {
    // The mesh is an object of its own and would outlive the chunk's object. While the game runs,
    // GetMesh returns the chunk's own copy, so a mesh that others share is not destroyed.
    Destroy(chunk->GetMesh());
    Destroy(chunk->GetGameObject());
  }
  Chunks.pop_back();
}

bool ChunkedProjectionOutput::OwnsRenderer(const Ref<Renderer>& renderer) const {
  return std::ranges::any_of(Chunks, [&](const Ref<OutputChunk>& chunk) { return chunk->ChunkRenderer() == renderer; });
}

void ChunkedProjectionOutput::RequestRebuild() {
  ProjectionOutputBase::RequestRebuild();
  for (const Ref<OutputChunk>& chunk : Chunks) chunk->GetMesh();  // replaces a shared mesh with a copy
}

void ChunkedProjectionOutput::ApplyMaterial() {
  // Null if the atlas is the source but is not set. The renderers then lose their material instead
  // of keeping the previous one.
  const Ref<Material>* shown = EffectiveMaterial();
  for (const Ref<OutputChunk>& chunk : Chunks) chunk->ChunkRenderer()->SetSharedMaterial(shown ? *shown : nullptr);
}

void ChunkedProjectionOutput::ApplyHideFlags() {
  constexpr int notEditable = 8;
  for (const Ref<OutputChunk>& chunk : Chunks) chunk->GetGameObject()->HideFlags = ChunksEditable() ? 0 : notEditable;
}

void ChunkedProjectionOutput::RequireOwned(const ProjectionBuilder& builder) const {
  if (builder.Owner().Pointer() != this) throw InvalidOperationError("the builder belongs to another output");
}

// Fills ranges greedily in entry order. Entries of 30000, 40000 and 20000 vertices give ranges of
// 30000 and 60000, because the first two together exceed 65535. A range only adds up counts, so
// its entries must follow each other without gaps in the builder.
std::vector<ChunkedProjectionOutput::Range> ChunkedProjectionOutput::SplitByEntries(const ProjectionBuilder& builder) {
  const int vertices = static_cast<int>(builder.Vertices.size());
  // An empty builder also takes this path and gets one empty range, so one chunk remains.
  if (vertices <= MaxChunkVertices) return {{0, vertices, 0, static_cast<int>(builder.Triangles.size()), true}};
  std::vector<Range> ranges;
  bool isOpen = false;
  for (const auto& entry : builder.Entries()) {
    if (isOpen && ranges.back().VertexCount + entry->VertexCount() <= MaxChunkVertices) {
      ranges.back().VertexCount += entry->VertexCount();
      ranges.back().IndexCount += entry->IndexCount();
      continue;
    }
    // An entry that is too large is left out and closes the current range. Otherwise the next
    // entry would be added to a range that does not reach it.
    isOpen = entry->VertexCount() <= MaxChunkVertices;
    if (isOpen) ranges.push_back({entry->FirstVertex, entry->VertexCount(), entry->FirstIndex, entry->IndexCount()});
  }
  return ranges;
}

void ChunkedProjectionOutput::Upload(ProjectionBuilder& builder) {
  RequireOwned(builder);
  // UploadRange appends one array per chunk, so arrays of the previous upload would shift the
  // numbering.
  builder.ColorSnapshots.Arrays.clear();
  builder.UvSnapshots.Arrays.clear();
  builder.Uv2Snapshots.Arrays.clear();
  const std::vector<Range> ranges = SplitByEntries(builder);
  while (Chunks.size() < ranges.size()) AddChunk();
  while (Chunks.size() > ranges.size()) RemoveLastChunk();
  for (std::size_t i = 0; i < ranges.size(); ++i) UploadRange(*Chunks[i], builder, ranges[i]);
  // Comes last, so that an upload that throws leaves the request standing.
  ClearRebuildRequest();
}

Ref<Mesh> ChunkedProjectionOutput::GetChunkMesh(OutputChunk& chunk) {
  Ref<Mesh> mesh = chunk.GetMesh();
  if (!mesh) {
    mesh = New<Mesh>();
    mesh->SetName("Projected mesh");
    chunk.SetMesh(mesh);
  }
  // The old triangles must go before the vertices are replaced, as they could point past the end
  // of a shorter list.
  mesh->Clear();
  return mesh;
}

void ChunkedProjectionOutput::UploadRange(OutputChunk& chunk, ProjectionBuilder& builder, const Range& range) {
  auto part = [&](const auto& channel) { return CopyListRange(channel, range.FirstVertex, range.VertexCount); };
  // Returns the chunk's part of a channel and, if the builder keeps snapshots, stores a copy for
  // Reupload.
  auto kept = [&](const auto& channel, auto& snapshots) {
    return snapshots.Keep ? snapshots.Arrays.emplace_back(part(channel)) : part(channel);
  };
  const ProjectionChannels& wanted = Channels();
  Ref<Mesh> mesh = GetChunkMesh(chunk);
  mesh->SetVertices(part(builder.MeshVertices()));
  if (wanted.HasNormals()) mesh->SetNormals(part(builder.Normals));
  if (wanted.HasTangents()) mesh->SetTangents(part(builder.Tangents()));
  if (wanted.UseColors) mesh->SetColors(kept(builder.Colors, builder.ColorSnapshots));
  mesh->SetUv(kept(builder.Uv(), builder.UvSnapshots));
  // The mode left for the second branch is Lightmapping. Its uv are passed on whole, and only when
  // this chunk shows the entire builder; chunks of a split builder get no second uv.
  if (wanted.GeneratesUv2() || wanted.CopiesUv2()) {
    mesh->SetUv2(kept(builder.Uv2(), builder.Uv2Snapshots));
  } else if (wanted.Uv2Mode != Uv2Source::None && range.IsAll) {
    mesh->SetUv2(builder.Uv2());
  }
  std::vector<int> triangles = CopyListRange(builder.Triangles, range.FirstIndex, range.IndexCount);
  // Indexes count from the start of the builder, but the mesh holds only this range: with a first
  // vertex of 30000, index 30005 becomes 5. The result is at most 65534.
  for (int& index : triangles) index -= range.FirstVertex;
  mesh->SetTriangles(std::move(triangles));
}

template <class T>
void ChunkedProjectionOutput::Reupload(ChannelSnapshots<T>& snapshots, const std::vector<T>& channel,
                                       void (Mesh::*set)(std::vector<T>)) {
  std::size_t kept = 0;
  for (const std::vector<T>& array : snapshots.Arrays) kept += array.size();
  // The loop below takes the chunks' parts back to back from the start of the channel, so the
  // totals have to agree.
  if (kept != channel.size()) throw InvalidOperationError("the number of vertices has changed since the last upload");
  // After a placeholder upload the chunk's mesh has one vertex but there is no kept array, so the
  // loop must not run.
  if (channel.empty()) return;
  int start = 0;
  for (int i = 0; i < std::ssize(Chunks); ++i) {
    Mesh& mesh = *Chunks[i]->GetMesh();
    (mesh.*set)(At(snapshots.Arrays, i) = CopyListRange(channel, start, mesh.VertexCount()));
    start += mesh.VertexCount();
  }
}

static void RequireKept(bool isProjected, bool isKept, const std::string& channel) {
  if (!isProjected) throw InvalidOperationError("the output does not generate " + channel);
  // UploadRange stores arrays only if Keep is set, and Reupload needs them to compare sizes.
  if (!isKept) throw InvalidOperationError("the builder keeps no snapshots of the " + channel);
}

void ChunkedProjectionOutput::ReuploadUv(ProjectionBuilder& builder) {
  RequireOwned(builder);
  RequireKept(Channels().GeneratesUv(), builder.UvSnapshots.Keep, "uv");
  Reupload(builder.UvSnapshots, builder.Uv(), &Mesh::SetUv);
}

void ChunkedProjectionOutput::ReuploadUv2(ProjectionBuilder& builder) {
  RequireOwned(builder);
  RequireKept(Channels().GeneratesUv2(), builder.Uv2Snapshots.Keep, "second uv");
  Reupload(builder.Uv2Snapshots, builder.Uv2(), &Mesh::SetUv2);
}

void ChunkedProjectionOutput::ReuploadColors(ProjectionBuilder& builder) {
  RequireOwned(builder);
  RequireKept(Channels().UseColors, builder.ColorSnapshots.Keep, "colours");
  Reupload(builder.ColorSnapshots, builder.Colors, &Mesh::SetColors);
}

void SkinnedProjectionOutput::UploadRange(OutputChunk& chunk, ProjectionBuilder& builder, const Range& range) {
  const auto& skinned = Cast<ProjectedSkinnedMeshBuilder>(builder);
  // Returns before the base class runs, so no snapshots are stored for a placeholder.
  if (skinned.BindPositions.empty()) return UploadPlaceholder(chunk);
  // Must run first: it makes sure that the renderer has a mesh and sets the vertices to which the
  // weights belong.
  ChunkedProjectionOutput::UploadRange(chunk, builder, range);
  SkinnedMeshRenderer& renderer = *chunk.GetComponent<SkinnedMeshRenderer>();
  renderer.SharedMesh->SetBoneWeights(CopyListRange(skinned.BoneWeights, range.FirstVertex, range.VertexCount));
  // Each chunk gets the full list of bones and bind poses, so the bone indexes in the weights need
  // no offset, unlike the triangles.
  renderer.SharedMesh->SetBindposes(skinned.Bindposes);
  renderer.Bones = skinned.Bones;
  renderer.UpdateWhenOffscreen = true;
}

/// Creates one vertex and one bone, without which a skinned renderer does not work.
void SkinnedProjectionOutput::UploadPlaceholder(OutputChunk& chunk) const {
  Ref<Mesh> mesh = GetChunkMesh(chunk);
  mesh->SetVertices({Vector3::Zero});
  if (Channels().HasNormals()) mesh->SetNormals({Vector3::Zero});
  if (Channels().HasTangents()) mesh->SetTangents({Vector4::Zero});
  if (Channels().UseColors) mesh->SetColors({Color::Clear});
  mesh->SetUv({Vector2::Zero});
  // Unlike UploadRange, this fills the second uv for Lightmapping too, since one vertex needs no
  // real layout.
  if (Channels().Uv2Mode != Uv2Source::None) mesh->SetUv2({Vector2::Zero});
  mesh->SetBoneWeights({BoneWeight()});
  mesh->SetBindposes({Matrix4x4::Zero});
  SkinnedMeshRenderer& renderer = *chunk.GetComponent<SkinnedMeshRenderer>();
  // The chunk's own transform serves as the bone. No triangles are set, so nothing is drawn.
  renderer.Bones = {chunk.GetTransform()};
  renderer.UpdateWhenOffscreen = false;
}

}  // namespace game
