#pragma once

#include "extras/render/decals/projection/projection_builder.h"
#include "platform/physics/terrain.h"

namespace game {

/// Projects onto meshes without bones and onto terrain. If an argument is refused, nothing changes.
class ProjectedMeshBuilder : public ProjectedMeshBuilderBase<ProjectionEntry> {
 public:
  using ProjectedMeshBuilderBase::ProjectedMeshBuilderBase;

  // A mirroring `winding` reverses the triangles.
  void AddMesh(const Ref<Mesh>& mesh, const Matrix4x4& winding, const Matrix4x4& meshToWorld);
  void AddMesh(const ProjectionSource& source, const Matrix4x4& winding, const Matrix4x4& meshToWorld);

  void AddTerrain(const Ref<Terrain>& terrain, const Matrix4x4& terrainToOutput);
  /// Uses one cell for the whole box with `detail` 0, and nearly all cells with 1.
  void AddTerrainReduced(const Ref<Terrain>& terrain, float detail, const Matrix4x4& terrainToOutput);

 private:
  void CheckTerrain(const Ref<Terrain>& terrain) const;
  void SampleTerrain(const Terrain& terrain, float fineness, const Matrix4x4& terrainToOutput);
  void AppendGrid(const TerrainData& data, const std::vector<int>& xs, const std::vector<int>& zs,
                  const Matrix4x4& terrainToOutput);
  void DropFacingAway(int vertexBase, int indexBase);
};

}  // namespace game
