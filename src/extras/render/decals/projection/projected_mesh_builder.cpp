/*
 * Appends meshes and terrain to the current entry in the output's space, leaving out vertices
 * whose normals face away from the projection box. A mesh is filtered while it is copied; a
 * terrain is first appended as a whole grid of height samples and then filtered by DropFacingAway.
 * Both ways run their checks before any list grows, record dropped vertices in the shared Remap
 * and finish with FinishAdding, which empties Remap and closes the entry's ranges.
 */
#include "extras/render/decals/projection/projected_mesh_builder.h"

namespace game {

void ProjectedMeshBuilder::AddMesh(const Ref<Mesh>& mesh, const Matrix4x4& winding, const Matrix4x4& meshToWorld) {
  WithSourceOf(mesh, [&](const ProjectionSource& source) { AddMesh(source, winding, meshToWorld); });
}

void ProjectedMeshBuilder::AddMesh(const ProjectionSource& source, const Matrix4x4& winding,
                                   const Matrix4x4& meshToWorld) {
  // The order matters: CheckChannels reads the owner and the vertex count, whose presence the two
  // checks before it establish.
  CheckCurrentEntry();
  CheckGeometry(source);
  CheckChannels(source);
  const FacingTest facing = CurrentFacing();
  const Matrix4x4 toOutput = ToOutput() * meshToWorld, normalMatrix = MeshMath::NormalMatrix(toOutput);
  const int vertexBase = static_cast<int>(Vertices.size());
  for (int i = 0; i < std::ssize(*source.Vertices); ++i) {
    const Vector3 normal = normalMatrix.MultiplyVector((*source.Normals)[i]).Normalized();
    if (facing.FacesAway(normal)) {
      // Remap holds source indexes here, so AppendTriangles must add vertexBase after mapping.
      Remap.Remove(i);
      continue;
    }
    Vertices.push_back(toOutput.MultiplyPoint3x4((*source.Vertices)[i]));
    Normals.push_back(normal);
    AppendCopiedChannels(source, i, normalMatrix);
  }
  AppendTriangles(*source.Triangles, vertexBase, winding);
  FinishAdding();
}

void ProjectedMeshBuilder::AddTerrain(const Ref<Terrain>& terrain, const Matrix4x4& terrainToOutput) {
  CheckTerrain(terrain);
  SampleTerrain(*terrain, 1, terrainToOutput);
}

void ProjectedMeshBuilder::AddTerrainReduced(const Ref<Terrain>& terrain, float detail,
                                             const Matrix4x4& terrainToOutput) {
  CheckTerrain(terrain);
  // Detail 0 gives fineness 0, 0.5 gives about 0.91 and 1 gives 127/128, so coarse steps shrink
  // quickly at low detail.
  SampleTerrain(*terrain, 1 - std::exp2(-7 * MeshMath::CheckedShare(detail, "the detail")), terrainToOutput);
}

void ProjectedMeshBuilder::CheckTerrain(const Ref<Terrain>& terrain) const {
  CheckCurrentEntry();
  if (!terrain) throw ArgumentNullError("terrain");
  const ProjectionChannels& channels = Owner()->Channels();
  if (channels.CopiesTangents()) throw InvalidOperationError("a terrain has no tangents to copy");
  if (channels.CopiesUv() || channels.CopiesUv2()) throw InvalidOperationError("a terrain has no uv to copy");
}

/// Returns the samples along one axis between `min` and `max` metres: always both ends, and with `fineness` 1 all
/// between them.
static std::vector<int> SamplesOver(float min, float max, float size, int resolution, float fineness) {
  const float spacing = size / static_cast<float>(resolution - 1);
  auto sample = [&](float place) { return Mathf::Clamp(TruncToInt32(place), 0, resolution - 1); };
  // Rounds outwards so that the samples cover the range. With size 100 and resolution 11 the
  // spacing is 10, and 12 to 47 metres gives samples 1 to 5.
  const int first = sample(std::floor(Mathf::Clamp(min, 0, size) / spacing)),
            last = sample(std::ceil(Mathf::Clamp(max, 0, size) / spacing));
  // The step runs from the whole range at fineness 0 to 1 at fineness 1. The last gap can be
  // shorter: 1 to 8 with step 3 gives 1, 4, 7, 8.
  const int step = std::max(1, Mathf::RoundToInt(Mathf::Lerp(static_cast<float>(last - first), 1, fineness)));
  std::vector<int> samples;
  for (int i = first; i < last; i += step) samples.push_back(i);
  samples.push_back(last);
  return samples;
}

void ProjectedMeshBuilder::SampleTerrain(const Terrain& terrain, float fineness, const Matrix4x4& terrainToOutput) {
  if (!terrain.TerrainData) return;
  const TerrainData& data = *terrain.TerrainData;
  Bounds box = CurrentEntry()->GetBounds();
  // Only the terrain's position is subtracted; its rotation and scale play no part in choosing
  // samples.
  box.Center -= terrain.GetTransform()->Position();
  const int vertexBase = static_cast<int>(Vertices.size()), indexBase = static_cast<int>(Triangles.size());
  const std::vector<int> xs = SamplesOver(box.Min().X, box.Max().X, data.Size.X, data.HeightmapResolution(), fineness);
  const std::vector<int> zs = SamplesOver(box.Min().Z, box.Max().Z, data.Size.Z, data.HeightmapResolution(), fineness);
  // A box beside the terrain is clamped to a single sample on that axis, which spans no cell.
  if (xs.size() > 1 && zs.size() > 1) {
    AppendGrid(data, xs, zs, terrainToOutput);
    DropFacingAway(vertexBase, indexBase);
  }
  FinishAdding();
}

void ProjectedMeshBuilder::AppendGrid(const TerrainData& data, const std::vector<int>& xs, const std::vector<int>& zs,
                                      const Matrix4x4& terrainToOutput) {
  const Matrix4x4 normalMatrix = MeshMath::NormalMatrix(terrainToOutput);
  const Vector3 spacing = data.HeightmapScale();
  const float share = 1 / static_cast<float>(data.HeightmapResolution() - 1);
  const int rowLength = static_cast<int>(zs.size());
  for (int x : xs) {
    for (int z : zs) {
      // Going along z adds 1 and along x adds a row. With three z samples the first cell is 0, 1,
      // 4 and 0, 4, 3, written before vertices 1, 3 and 4 exist.
      const int a = static_cast<int>(Vertices.size()), b = a + 1, c = a + rowLength, d = c + 1;
      if (x != xs.back() && z != zs.back()) Triangles.insert(Triangles.end(), {a, b, d, a, d, c});
      Vertices.push_back(terrainToOutput.MultiplyPoint3x4({x * spacing.X, data.GetHeight(x, z), z * spacing.Z}));
      Normals.push_back(normalMatrix.MultiplyVector(data.GetInterpolatedNormal(x * share, z * share)).Normalized());
      AppendColor(Color::White);
    }
  }
}

void ProjectedMeshBuilder::DropFacingAway(int vertexBase, int indexBase) {
  const FacingTest facing = CurrentFacing();
  // At 180 degrees no normal can face away, so the filtering is skipped.
  if (Mathf::Approximately(facing.Cosine, -1)) return;
  for (int i = vertexBase; i < std::ssize(Vertices); ++i) {
    if (facing.FacesAway(Normals[i])) Remap.Remove(i);
  }
  const std::vector grid(Triangles.begin() + indexBase, Triangles.end());
  Triangles.resize(indexBase);
  // The grid's indexes already count from the start of Vertices, as do those in Remap, hence base
  // 0.
  AppendTriangles(grid, 0, Matrix4x4::Identity);
  RemoveMarkedVertices(Remap);
}

}  // namespace game
