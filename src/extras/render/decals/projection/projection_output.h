#pragma once

#include "extras/render/decals/projection/projected_mesh_builder.h"
#include "extras/render/decals/projection/skinned_mesh_builder.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/skinned_mesh_renderer.h"

namespace game {

struct GraphicsCapabilities {
  static bool IsShaderLevelAbove40();
};

/// On a child of an output: shows a part of the output's vertices.
class OutputChunk : public Behaviour {
 public:
  FIELDS(Behaviour)

  Ref<Renderer> ChunkRenderer() const { return GetComponent<Renderer>(); }
  virtual Ref<Mesh> GetMesh() const = 0;
  virtual void SetMesh(const Ref<Mesh>& mesh) = 0;
};

class ProjectionChunk : public OutputChunk {
 public:
  using Requires = Needs<MeshFilter, MeshRenderer>;
  FIELDS(OutputChunk)

  Ref<Mesh> GetMesh() const override;  // while the game runs, a mesh that only this chunk uses
  void SetMesh(const Ref<Mesh>& mesh) override { GetComponent<MeshFilter>()->SetSharedMesh(mesh); }
};

class SkinnedProjectionChunk : public OutputChunk {
 public:
  using Requires = Needs<SkinnedMeshRenderer>;
  FIELDS(OutputChunk)

  Ref<Mesh> GetMesh() const override;  // while the game runs, a mesh that only this chunk uses
  void SetMesh(const Ref<Mesh>& mesh) override { GetComponent<SkinnedMeshRenderer>()->SharedMesh = own = mesh; }

 private:
  mutable Ref<Mesh> own;
};

/// Distributes a builder's entries over several children, because each mesh is limited to 16-bit indexes.
class ChunkedProjectionOutput : public ProjectionOutputBase {
 public:
  FIELDS(ProjectionOutputBase)

  static constexpr int MaxChunkVertices = 0xFFFF;

  std::vector<Ref<OutputChunk>> Chunks;

  void Awake() override { Initialize(); }
  void Initialize();  // finds the chunks of the scene, or creates the first one
  void CollectChunks();
  void AddChunk();
  void RemoveLastChunk();
  bool OwnsRenderer(const Ref<Renderer>& renderer) const;

  // Getters read the first chunk; setters change all existing chunks.
  int ShadowCastingMode() const { return FirstRenderer().ShadowCastingMode; }
  void SetShadowCastingMode(int value) { SetOnAll(&Renderer::ShadowCastingMode, value); }
  bool ReceiveShadows() const { return FirstRenderer().ReceiveShadows; }
  void SetReceiveShadows(bool value) { SetOnAll(&Renderer::ReceiveShadows, value); }
  int LightProbeUsage() const { return FirstRenderer().LightProbeUsage; }
  void SetLightProbeUsage(int value) { SetOnAll(&Renderer::LightProbeUsage, value); }
  Ref<Transform> ProbeAnchor() const { return FirstRenderer().ProbeAnchor; }
  void SetProbeAnchor(const Ref<Transform>& value) { SetOnAll(&Renderer::ProbeAnchor, value); }

  void RequestRebuild() override;
  void ApplyMaterial() override;
  void ApplyHideFlags() override;

  // Upload a single channel. The builder must have kept its snapshots, and the number of vertices must be the same.
  void ReuploadUv(ProjectionBuilder& builder);
  void ReuploadUv2(ProjectionBuilder& builder);
  void ReuploadColors(ProjectionBuilder& builder);

 protected:
  /// Consecutive entries of a builder that fit into one chunk.
  struct Range {
    int FirstVertex, VertexCount, FirstIndex, IndexCount;
    bool IsAll = false;
  };

  void Upload(ProjectionBuilder& builder);
  virtual Ref<OutputChunk> CreateChunk(GameObject& object) = 0;
  virtual Ref<OutputChunk> FindChunk(const Transform& child) const = 0;  // finds only chunks of its own class
  virtual void UploadRange(OutputChunk& chunk, ProjectionBuilder& builder, const Range& range);
  static Ref<Mesh> GetChunkMesh(OutputChunk& chunk);  // removes the vertices of the mesh first

 private:
  static std::vector<Range> SplitByEntries(const ProjectionBuilder& builder);
  void RequireOwned(const ProjectionBuilder& builder) const;
  template <class T>
  void Reupload(ChannelSnapshots<T>& snapshots, const std::vector<T>& channel, void (Mesh::*set)(std::vector<T>));

  const Renderer& FirstRenderer() const { return *At(Chunks, 0)->ChunkRenderer(); }
  template <class T>
  void SetOnAll(T Renderer::* setting, const T& value) {
    for (const Ref<OutputChunk>& chunk : Chunks) *chunk->ChunkRenderer().*setting = value;
  }
};

/// An output for builders of one class.
template <class TBuilder>
class ProjectionOutputFor : public ChunkedProjectionOutput {
 public:
  FIELDS(ChunkedProjectionOutput)

  /// Shows all entries of the builder, except entries that are too large for a chunk.
  void UpdateMesh(TBuilder& builder) { Upload(builder); }
};

class ProjectionOutput : public ProjectionOutputFor<ProjectedMeshBuilder> {
 public:
  int SpareValue = 0;
  MeshTolerance Tolerance;  // used by the simplifier
  FIELDS(ProjectionOutputFor, SpareValue, Tolerance)

 protected:
  Ref<OutputChunk> FindChunk(const Transform& child) const override { return child.GetComponent<ProjectionChunk>(); }
};

class SkinnedProjectionOutput : public ProjectionOutputFor<ProjectedSkinnedMeshBuilder> {
 public:
  FIELDS(ProjectionOutputFor)

 protected:
  void UploadRange(OutputChunk& chunk, ProjectionBuilder& builder, const Range& range) override;
  Ref<OutputChunk> FindChunk(const Transform& child) const override {
    return child.GetComponent<SkinnedProjectionChunk>();
  }

 private:
  void UploadPlaceholder(OutputChunk& chunk) const;
};

}  // namespace game
