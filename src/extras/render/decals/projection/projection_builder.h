#pragma once

#include "extras/render/decals/projection/projection_entry.h"
#include "extras/render/decals/projection/projection_settings.h"
#include "platform/graphics/mesh.h"

namespace game {

/// Thrown if two lists that belong together differ in length.
struct SizeMismatchError : ArgumentError {
  using ArgumentError::ArgumentError;
};

using MeshEdge = std::pair<int, int>;  // indexes of two vertices, in ascending order

/// Maps old vertex indexes to new ones when some vertices are removed.
class VertexIndexRemap {
 public:
  void Clear();
  void Remove(int index);
  int Map(int index) const {
    return index < std::ssize(Table) ? At(Table, index) : Last + index - static_cast<int>(Table.size()) + 1;
  }
  bool IsRemoved(int index) const { return index < std::ssize(Table) && At(Table, index) < 0; }

 private:
  std::vector<int> Table;  // negative for removed vertices
  int Last = -1;           // the highest new index
};

/// The channels of the projected mesh, in the space of its output.
class ProjectedMeshLists {
 public:
  std::vector<Vector3> Vertices, Normals;
  std::vector<Color> RawColors, Colors;  // RawColors are those of the surface; Colors are blended and tinted
  std::vector<int> Triangles;

  ProjectedMeshLists() = default;
  ProjectedMeshLists(const ProjectedMeshLists&) = delete;
  virtual ~ProjectedMeshLists() = default;

  // Getters generate missing channels.
  std::vector<Vector2>& Uv();
  std::vector<Vector2>& Uv2();  // empty for a lightmapped output while the game runs
  std::vector<Vector4>& Tangents();

 protected:
  virtual void EnsureUv() = 0;
  virtual bool IsUv2Unavailable() const = 0;
  virtual void EnsureUv2() = 0;
  virtual void EnsureTangents() = 0;

  std::vector<Vector2> uvList, uv2List;
  std::vector<Vector4> tangentList;
  VertexIndexRemap Remap;  // empty between operations
};

/// Copies of one channel for each chunk of an output, so that this channel can be uploaded alone.
template <class T>
struct ChannelSnapshots {
  bool Keep = false;
  std::vector<std::vector<T>> Arrays;
};

/// The arrays of the mesh that receives a projection. Arrays that the output does not copy can be null.
struct ProjectionSource {
  const std::vector<Vector3>*Vertices = nullptr, *Normals = nullptr;
  const std::vector<Vector4>* Tangents = nullptr;
  const std::vector<Color>* Colors = nullptr;  // null or empty for white
  const std::vector<Vector2>*Uv = nullptr, *Uv2 = nullptr;
  const std::vector<int>* Triangles = nullptr;
};

/// Contains the projections of one output. Each has its own range of vertices and of indexes.
class ProjectionBuilder : public ProjectedMeshLists {
 public:
  ChannelSnapshots<Color> ColorSnapshots;
  ChannelSnapshots<Vector2> UvSnapshots, Uv2Snapshots;

  explicit ProjectionBuilder(Ref<ProjectionOutputBase> output = {}) : owner(std::move(output)) {}
  ~ProjectionBuilder() override { ProjectionBuilder::Clear(); }

  const Ref<ProjectionOutputBase>& Owner() const { return owner; }
  void SetOwner(Ref<ProjectionOutputBase> output);
  void SetKeepColorSnapshots(bool keep);
  void SetKeepUvSnapshots(bool keep);
  void SetKeepUv2Snapshots(bool keep);

  const std::vector<std::shared_ptr<ProjectionEntry>>& Entries() const { return entries; }
  ProjectionEntry* CurrentEntry() const { return entries.empty() ? nullptr : entries.back().get(); }
  bool ContainsEntry(const ProjectionEntry& entry) const { return entry.Owner == this; }
  void RemoveEntry(ProjectionEntry& entry);
  virtual void Clear();

  // The following methods change the current entry.
  void RemoveTriangle(int position) { RemoveTriangles(position, 1); }
  void RemoveTriangles(int position, int count);
  void RemoveTrianglesAt(std::span<const int> positions);  // positions in ascending order
  void RemapTriangles(int from, const VertexIndexRemap& remap);
  void RemoveMarkedVertices(const VertexIndexRemap& remap);
  void CompactCurrentEntry(int from, const VertexIndexRemap& remap);
  void BendNormals(float amount);  // rotates the normals towards the box's up direction; 1 rotates them fully
  void PushAlongNormals();         // by the entry's offset, so that the decal does not flicker on the surface
  void GenerateCurrentUv() { GenerateUv(RequireCurrent()); }
  void GenerateCurrentUv2() { GenerateUv2(RequireCurrent()); }

  // To be called after the region or colour of an entry has changed.
  void RegenerateUv(ProjectionEntry& entry);
  void RegenerateUv2(ProjectionEntry& entry);
  void UpdateColors(const ProjectionEntry& entry);

  // Vertices in the form in which the output's meshes store them.
  virtual const std::vector<Vector3>& MeshVertices() const { return Vertices; }
  Matrix4x4 BoxToOutput(const ProjectionEntry& entry) const { return ToOutput() * entry.GetMatrix(); }

 protected:
  /// Removes vertices whose normals point too far away from the current entry.
  struct FacingTest {
    Vector3 Up;
    float Cosine;

    bool FacesAway(const Vector3& normal) const { return Cosine > Vector3::Dot(normal, Up); }
  };

  void AppendEntry(std::shared_ptr<ProjectionEntry> entry);
  virtual void BeginEntry(ProjectionEntry& entry);
  virtual int ExtraCount(const ProjectionEntry&) const { return 0; }
  virtual void RemoveEntryExtras(const ProjectionEntry&) {}
  virtual void ShiftEntry(ProjectionEntry& entry, int vertices, int indices, int extras);
  virtual void RemoveChannelRange(int start, int count);  // only channels that are not generated
  virtual void MoveVertex(int index, const Vector3& way) { Vertices[index] += way; }

  // Steps of adding a surface to the current entry.
  ProjectionEntry& CheckCurrentEntry() const;
  static void CheckGeometry(const ProjectionSource& source);
  void CheckChannels(const ProjectionSource& source) const;
  /// Calls `add` with the arrays of a mesh that the output needs. Generates missing normals for the duration of the
  /// call.
  void WithSourceOf(const Ref<Mesh>& mesh, const std::function<void(ProjectionSource)>& add) const;
  Matrix4x4 ToOutput() const { return owner->GetTransform()->WorldToLocalMatrix(); }
  FacingTest CurrentFacing() const;
  void AppendColor(const Color& raw);
  void AppendCopiedChannels(const ProjectionSource& source, std::size_t index, const Matrix4x4& normalMatrix);
  // Indexes are mapped by Remap.
  void AppendTriangles(const std::vector<int>& indices, int vertexBase, const Matrix4x4& winding);
  void FinishAdding();

  /// Removes a range, or as much of it as the list contains.
  template <class T>
  static void EraseRange(std::vector<T>& list, std::ptrdiff_t start, std::ptrdiff_t count) {
    list.erase(list.begin() + std::min(start, std::ssize(list)),
               list.begin() + std::min(start + count, std::ssize(list)));
  }

 private:
  void EnsureUv() override;
  bool IsUv2Unavailable() const override { return owner && owner->Channels().Uv2Mode == Uv2Source::Lightmapping; }
  void EnsureUv2() override;
  void EnsureTangents() override;
  void GenerateUv(ProjectionEntry& entry);
  void GenerateUv2(ProjectionEntry& entry);
  void GenerateTangents(ProjectionEntry& entry);
  void MapIntoRegion(const ProjectionEntry& entry, const std::vector<UvRegion>* regions, int index,
                     std::vector<Vector2>& list) const;
  Color FinalColor(const ProjectionEntry& entry, const Color& raw) const;

  void RemoveVertexRange(int start, int count);
  void ReleaseOwner();
  const ProjectionOutputBase& RequireOwner() const;
  ProjectionEntry& RequireCurrent() const;
  void RequireContained(const ProjectionEntry& entry) const;

  Ref<ProjectionOutputBase> owner;
  std::vector<std::shared_ptr<ProjectionEntry>> entries;
};

/// A builder for entries of one class.
template <class TEntry>
class ProjectedMeshBuilderBase : public ProjectionBuilder {
 public:
  using ProjectionBuilder::ProjectionBuilder;

  void AddEntry(std::shared_ptr<TEntry> entry) { AppendEntry(std::move(entry)); }  // makes it the current entry
  TEntry* CurrentEntry() const { return static_cast<TEntry*>(ProjectionBuilder::CurrentEntry()); }
};

}  // namespace game
