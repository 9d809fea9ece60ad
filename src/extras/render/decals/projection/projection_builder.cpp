/*
 * Keeps the projections of one output in shared vertex and index lists, where each entry owns one
 * contiguous range and the last entry is the current one. Surfaces are added by checking the
 * source, appending channels, appending triangles through Remap and calling FinishAdding, which
 * sets the range ends from the list sizes. That works only because the current entry lies at the
 * end of the lists. Removing an entry closes its gap and shifts the entries behind it. An output
 * is claimed through its Builder pointer when an entry is appended, and released when the last one
 * goes.
 */
#include "extras/render/decals/projection/projection_builder.h"

#include <algorithm>

#include "platform/machine/application.h"

namespace game {

void VertexIndexRemap::Clear() {
  Table.clear();
  Last = -1;
}

void VertexIndexRemap::Remove(int index) {
  // Removing an index twice would lower the later numbers twice.
  if (IsRemoved(index)) return;
  while (std::ssize(Table) <= index) Table.push_back(++Last);
  Table[index] = -1;
  // Entries already removed drop further below zero and still count as removed. Removing 1 and
  // then 0 from a table of three leaves -1, -2, 0, and index 3 maps to 1.
  for (auto later = Table.begin() + index + 1; later != Table.end(); ++later) --*later;
  --Last;
}

std::vector<Vector2>& ProjectedMeshLists::Uv() {
  EnsureUv();
  return uvList;
}

std::vector<Vector2>& ProjectedMeshLists::Uv2() {
  if (Application::IsPlaying() && IsUv2Unavailable())
    throw InvalidOperationError("the second uv of a lightmapped output cannot be generated while the game runs");
  EnsureUv2();
  return uv2List;
}

std::vector<Vector4>& ProjectedMeshLists::Tangents() {
  EnsureTangents();
  return tangentList;
}

const ProjectionOutputBase& ProjectionBuilder::RequireOwner() const {
  if (!owner) throw InvalidOperationError("the projection builder has no output");
  return *owner;
}

ProjectionEntry& ProjectionBuilder::RequireCurrent() const {
  if (entries.empty()) throw InvalidOperationError("the builder has no current entry");
  return *entries.back();
}

void ProjectionBuilder::RequireContained(const ProjectionEntry& entry) const {
  if (!ContainsEntry(entry)) throw ArgumentError("the entry is not in this builder");
}

void ProjectionBuilder::ReleaseOwner() {
  // The output may be claimed by another builder, whose claim must survive.
  if (owner && owner->Builder == this) owner->Builder = nullptr;
}

void ProjectionBuilder::SetOwner(Ref<ProjectionOutputBase> output) {
  // The old output has to be released before the pointer to it is replaced. The new one is claimed
  // only by AppendEntry.
  if (output != owner) ReleaseOwner();
  owner = std::move(output);
  // Resetting also turns Keep off, so it must be requested again for the new output, which may
  // lack the channel.
  ColorSnapshots = {};
  UvSnapshots = Uv2Snapshots = {};
}

template <class T>
static void SetKeep(ChannelSnapshots<T>& snapshots, bool keep) {
  snapshots.Keep = keep;
  if (!keep) snapshots.Arrays.clear();
}

void ProjectionBuilder::SetKeepColorSnapshots(bool keep) {
  // Turning snapshots off is possible without an output, since the owner is looked up only when
  // `keep` is true.
  if (keep && !RequireOwner().Channels().UseColors) throw InvalidOperationError("the output has no colours to keep");
  SetKeep(ColorSnapshots, keep);
}

void ProjectionBuilder::SetKeepUvSnapshots(bool keep) {
  if (keep && !RequireOwner().Channels().GeneratesUv()) throw InvalidOperationError("only a projected uv can be kept");
  SetKeep(UvSnapshots, keep);
}

void ProjectionBuilder::SetKeepUv2Snapshots(bool keep) {
  if (keep && !RequireOwner().Channels().GeneratesUv2())
    throw InvalidOperationError("only a projected second uv can be kept");
  SetKeep(Uv2Snapshots, keep);
}

void ProjectionBuilder::AppendEntry(std::shared_ptr<ProjectionEntry> entry) {
  // All refusals come before the first change, so a refused entry leaves the builder and the
  // previous current entry as they were.
  if (!entry) throw ArgumentNullError("entry");
  if (entry->Owner) throw InvalidOperationError("the entry already belongs to a builder");
  if (!owner) throw NullReferenceError("the projection builder has no output");
  if (owner->Builder && owner->Builder != this) throw InvalidOperationError("another builder uses the output");
  if (!entries.empty()) entries.back()->IsCurrent = false;
  entries.push_back(entry);
  entry->Owner = this;
  entry->IsCurrent = true;
  BeginEntry(*entry);
  owner->Builder = this;
}

void ProjectionBuilder::BeginEntry(ProjectionEntry& entry) {
  entry.FirstVertex = static_cast<int>(Vertices.size());
  // An empty range ends one before it starts: with 10 vertices present, FirstVertex is 10 and
  // LastVertex 9.
  entry.LastVertex = entry.FirstVertex - 1;
  entry.FirstIndex = static_cast<int>(Triangles.size());
  entry.LastIndex = entry.FirstIndex - 1;
}

void ProjectionBuilder::RemoveEntry(ProjectionEntry& entry) {
  if (!ContainsEntry(entry)) throw InvalidOperationError("the entry is not in this builder");
  // The counts are taken while the entry's range is still intact, since later entries are shifted
  // by them after the lists have shrunk.
  const int vertices = entry.VertexCount(), indices = entry.IndexCount(), extras = ExtraCount(entry);
  EraseRange(Triangles, entry.FirstIndex, indices);
  // After the erasure this span holds just the indexes of later entries. If vertices 4 to 7 go,
  // index 9 becomes 5. Earlier entries refer to lower vertices and need no change.
  for (int& index : std::span(Triangles).subspan(entry.FirstIndex)) {
    if (index > entry.LastVertex) index -= vertices;
  }
  RemoveVertexRange(entry.FirstVertex, vertices);
  RemoveEntryExtras(entry);

  auto place = std::ranges::find_if(entries, [&](const auto& each) { return each.get() == &entry; });
  for (auto later = place + 1; later != entries.end(); ++later) ShiftEntry(**later, vertices, indices, extras);
  // Erasing the shared pointer may destroy the entry, so it is detached first and not touched
  // afterwards.
  entry.Detach();
  entries.erase(place);
  if (entries.empty()) return ReleaseOwner();
  // If an earlier entry was removed, the last one was current already and simply stays so.
  entries.back()->IsCurrent = true;
}

void ProjectionBuilder::ShiftEntry(ProjectionEntry& entry, int vertices, int indices, int) {
  entry.FirstVertex -= vertices;
  entry.LastVertex -= vertices;
  entry.FirstIndex -= indices;
  entry.LastIndex -= indices;
}

void ProjectionBuilder::RemoveVertexRange(int start, int count) {
  RemoveChannelRange(start, count);
  // Generated channels can be shorter than Vertices; EraseRange limits the range to what each list
  // holds.
  [&](auto&... lists) { (EraseRange(lists, start, count), ...); }(uvList, uv2List, tangentList);
}

void ProjectionBuilder::RemoveChannelRange(int start, int count) {
  [&](auto&... lists) { (EraseRange(lists, start, count), ...); }(Vertices, Normals, RawColors, Colors);
}

void ProjectionBuilder::Clear() {
  // Entries can outlive the builder through other shared pointers, so each is detached before the
  // list lets go of it.
  for (const auto& entry : entries) entry->Detach();
  [](auto&... lists) { (lists.clear(), ...); }(entries, Vertices, Normals, tangentList, RawColors, Colors, uvList,
                                               uv2List, Triangles);
  ReleaseOwner();
}

void ProjectionBuilder::RemoveTriangles(int position, int count) {
  // `position` is an offset into Triangles, while `count` is in triangles. The 64-bit product
  // keeps a large count from overflowing past the check. The entry's LastIndex is not adjusted
  // here; RemapTriangles sets it.
  if (position < 0 || count < 0 || position + 3LL * count > std::ssize(Triangles))
    ThrowIndexError(position, Triangles.size());
  EraseRange(Triangles, position, 3 * count);
}

void ProjectionBuilder::RemoveTrianglesAt(std::span<const int> positions) {
  // Works from the back so that the remaining positions stay valid, and joins neighbours into one
  // erasure. Positions 0, 3, 9 lead to removing one triangle at 9, then two at 0.
  for (auto end = std::ssize(positions); end > 0;) {
    auto start = end - 1;
    while (start > 0 && positions[start - 1] + 3 == positions[start]) --start;
    RemoveTriangles(positions[start], static_cast<int>(end - start));
    end = start;
  }
}

void ProjectionBuilder::RemapTriangles(int from, const VertexIndexRemap& remap) {
  ProjectionEntry& entry = RequireCurrent();
  // Triangles that use a removed vertex must be gone or rewritten by now, because such a vertex
  // maps to a negative index.
  for (std::size_t i = from; i < Triangles.size(); ++i) Triangles[i] = remap.Map(Triangles[i]);
  entry.LastIndex = static_cast<int>(Triangles.size()) - 1;
}

void ProjectionBuilder::RemoveMarkedVertices(const VertexIndexRemap& remap) {
  ProjectionEntry& entry = RequireCurrent();
  const ProjectionChannels& channels = RequireOwner().Channels();
  // Finds runs of removed vertices from the back, so erasing one leaves lower indexes in step with
  // the remap. The loop's own decrement skips the vertex before a run, which is known to stay.
  for (int end = static_cast<int>(Vertices.size()); end > 0; --end) {
    int start = end;
    while (start > 0 && remap.IsRemoved(start - 1)) --start;
    if (start < end) {
      RemoveChannelRange(start, end - start);
      // Generated uvs and tangents are not erased here; FinishAdding and ClipToPlane call
      // ForgetGenerated afterwards.
      if (channels.CopiesUv()) EraseRange(uvList, start, end - start);
      if (channels.CopiesUv2()) EraseRange(uv2List, start, end - start);
      if (channels.CopiesTangents()) EraseRange(tangentList, start, end - start);
    }
    end = start;
  }
  entry.LastVertex = static_cast<int>(Vertices.size()) - 1;
}

void ProjectionBuilder::CompactCurrentEntry(int from, const VertexIndexRemap& remap) {
  RemapTriangles(from, remap);
  RemoveMarkedVertices(remap);
}

void ProjectionBuilder::PushAlongNormals() {
  const ProjectionEntry& entry = RequireCurrent();
  const float metres = entry.NormalOffset();
  if (Mathf::Approximately(0, metres)) return;
  // The transpose of world-to-output takes normals from the output to the world, where the offset
  // is measured in metres, and toOutput brings the step back. With an output scaled by 2, an
  // offset of 0.01 moves vertices by 0.005 in its space.
  const Matrix4x4 toOutput = ToOutput(), normalsToWorld = toOutput.Transpose();
  for (int i = entry.FirstVertex; i <= entry.LastVertex; ++i) {
    MoveVertex(i, toOutput.MultiplyVector(normalsToWorld.MultiplyVector(At(Normals, i)).Normalized() * metres));
  }
}

ProjectionEntry& ProjectionBuilder::CheckCurrentEntry() const {
  if (entries.empty()) throw NullReferenceError("the builder has no current entry");
  if (!owner) throw NullReferenceError("the projection builder has no output");
  auto checkRegion = [](const std::vector<UvRegion>* regions, int index) {
    if (!regions || index < 0 || index >= std::ssize(*regions))
      throw IndexError(FormatText("the output has no uv region {0}", index));
  };
  ProjectionEntry& entry = *entries.back();
  // Only a generated uv is placed in a region, so an index without a region is accepted when the
  // uv is copied or absent.
  if (owner->Channels().GeneratesUv()) checkRegion(owner->GetUvRegions(), entry.UvRegionIndex());
  if (owner->Channels().GeneratesUv2()) checkRegion(owner->GetUv2Regions(), entry.Uv2RegionIndex());
  return entry;
}

// The caller picks the exception for a missing list. The vertices must have been checked for null
// before.
template <class WhenMissing, class T>
static void CheckChannel(const std::vector<T>* channel, const ProjectionSource& source, const std::string& name) {
  if (!channel) throw WhenMissing(name);
  if (channel->size() != source.Vertices->size())
    throw SizeMismatchError("there are not as many " + name + " as vertices");
}

void ProjectionBuilder::CheckGeometry(const ProjectionSource& source) {
  if (!source.Vertices) throw ArgumentNullError("vertices");
  if (!source.Normals) throw ArgumentNullError("normals");
  if (!source.Triangles) throw ArgumentNullError("triangles");
  CheckChannel<ArgumentNullError>(source.Normals, source, "normals");
  // The result is dropped; the call serves only as a range check on each index.
  for (int index : *source.Triangles) At(*source.Vertices, index);
}

void ProjectionBuilder::CheckChannels(const ProjectionSource& source) const {
  const ProjectionChannels& channels = owner->Channels();
  if (channels.CopiesTangents()) CheckChannel<ArgumentNullError>(source.Tangents, source, "tangents");
  if (channels.CopiesUv()) CheckChannel<ArgumentNullError>(source.Uv, source, "uvs");
  if (channels.CopiesUv2()) CheckChannel<NullReferenceError>(source.Uv2, source, "second uvs");
  // Colours are optional: a null or empty list passes and AppendCopiedChannels uses white, but a
  // partly filled one is refused.
  if (channels.UseColors && source.Colors && !source.Colors->empty())
    CheckChannel<ArgumentNullError>(source.Colors, source, "colours");
}

void ProjectionBuilder::WithSourceOf(const Ref<Mesh>& mesh, const std::function<void(ProjectionSource)>& add) const {
  CheckCurrentEntry();
  if (!mesh) throw ArgumentNullError("mesh");
  if (!mesh->IsReadable()) throw ArgumentError("the mesh " + mesh->Name() + " cannot be read");
  const MeshData& data = mesh->Data();
  // For a mesh without vertices `add` is not called, so the entry stays unchanged.
  if (data.Vertices.empty()) return;
  const bool lacksNormals = data.Normals.empty();
  if (lacksNormals) mesh->RecalculateNormals();
  // The normals are generated in the mesh itself, so they are taken out again even if `add`
  // throws.
  ScopeExit restore([&] {
    if (lacksNormals) mesh->SetNormals({});
  });
  const ProjectionChannels& channels = owner->Channels();
  // This local list and the mesh's own arrays are passed by pointer, so the source must not be
  // kept after `add` returns.
  const std::vector<int> triangles = mesh->Triangles();
  add({.Vertices = &data.Vertices,
       .Normals = &data.Normals,
       .Tangents = &data.Tangents,
       .Colors = &data.Colors,
       .Uv = channels.UvMode == UvSource::MeshUv2 ? &data.Uv2 : &data.Uv,
       .Uv2 = channels.Uv2Mode == Uv2Source::MeshUv2 ? &data.Uv2 : &data.Uv,
       .Triangles = &triangles});
}

ProjectionBuilder::FacingTest ProjectionBuilder::CurrentFacing() const {
  const ProjectionEntry& entry = RequireCurrent();
  // At a right angle a surface still counts as facing, because the cosine rounds to just below 0.
  return {MeshMath::NormalMatrix(BoxToOutput(entry)).MultiplyVector(Vector3::Up).Normalized(),
          std::cos(entry.Angle() * Mathf::Deg2Rad)};
}

void ProjectionBuilder::AppendColor(const Color& raw) {
  if (!owner->Channels().UseColors) return;
  // Both lists grow together, one element per vertex, so a vertex index is valid in either.
  RawColors.push_back(raw);
  Colors.push_back(FinalColor(RequireCurrent(), raw));
}

void ProjectionBuilder::AppendCopiedChannels(const ProjectionSource& source, std::size_t index,
                                             const Matrix4x4& normalMatrix) {
  const ProjectionChannels& channels = owner->Channels();
  if (channels.CopiesTangents())
    tangentList.emplace_back(normalMatrix.MultiplyVector(Vector3((*source.Tangents)[index])).Normalized(), 0);
  AppendColor(source.Colors && index < source.Colors->size() ? (*source.Colors)[index] : Color::White);
  if (channels.CopiesUv()) uvList.push_back((*source.Uv)[index]);
  if (channels.CopiesUv2()) uv2List.push_back((*source.Uv2)[index]);
}

void ProjectionBuilder::AppendTriangles(const std::vector<int>& indices, int vertexBase, const Matrix4x4& winding) {
  const bool isMirrored = MeshMath::Determinant(winding) < 0;
  for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
    std::array corners{indices[i], indices[i + 1], indices[i + 2]};
    // One removed corner drops the whole triangle, so the edge of the kept surface follows the
    // source's triangles.
    if (std::ranges::any_of(corners, [&](int corner) { return Remap.IsRemoved(corner); })) continue;
    if (isMirrored) std::swap(corners[0], corners[1]);
    // With base 10 and source vertex 1 removed, triangle 0, 2, 3 becomes 10, 11, 12, or 11, 10, 12
    // if mirrored.
    for (int corner : corners) Triangles.push_back(vertexBase + Remap.Map(corner));
  }
}

void ProjectionBuilder::FinishAdding() {
  // The next operation numbers its vertices anew, so leftover marks would drop the wrong ones.
  Remap.Clear();
  ProjectionEntry& entry = RequireCurrent();
  entry.LastVertex = static_cast<int>(Vertices.size()) - 1;
  entry.LastIndex = static_cast<int>(Triangles.size()) - 1;
  entry.ForgetGenerated();
}

}  // namespace game
