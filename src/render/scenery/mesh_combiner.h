#pragma once

#include "framework/framework.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/mesh_filter.h"
#include "platform/graphics/renderer.h"

namespace game {

/// One sub-mesh of a scenery object.
struct SubmeshPart {
  bool Used = false;
  int Score = 0;            // number of parts close to it
  platform::Bounds Bounds;  // in world space
  Ref<platform::Material> Material;
  Ref<platform::Mesh> Mesh;
  int SubmeshIndex = 0;
  Ref<platform::Renderer> Renderer;

  int LightmapIndex() const { return Renderer->LightmapIndex; }
};

/// Parts that are combined into one draw. The first one is the seed of the group.
struct CombineGroup {
  std::vector<SubmeshPart> Parts;
  platform::Bounds Bounds;

  const Ref<platform::Material>& Material() const { return At(Parts, 0).Material; }
  int LightmapIndex() const { return At(Parts, 0).LightmapIndex(); }
};

/// On the root of static scenery: merges nearby sub-meshes with the same material and lightmap.
class MeshCombiner : public Behaviour {
 public:
  float MaxGroupSize = 10;  // metres
  bool CastShadows = true, ReceiveShadows = true, UseLightProbes = false;
  Ref<Transform> ProbeAnchor;
  bool PositionColors = false;  // gives each source object its own vertex colour
  FIELDS(Behaviour, MaxGroupSize, CastShadows, ReceiveShadows, UseLightProbes, ProbeAnchor, PositionColors)

  std::vector<CombineGroup> Groups;
  int SubmeshCount = 0, CombinedDrawCount = 0;  // number of draws without and with combined meshes

  void Start() override { Combine(); }
  void Combine();
  void Analyse();
  void Build();
  void OnDrawGizmos() const;

  static platform::Bounds SubmeshBounds(const std::vector<Vector3>& vertices, const std::vector<int>& indices,
                                        const Matrix4x4& matrix);
  static bool Fits(const Bounds& a, const Bounds& b, float limit);
  static void ScoreNeighbours(std::vector<SubmeshPart>& parts, float limit);  // also sorts them by descending score
  static std::vector<CombineGroup> GroupParts(std::vector<SubmeshPart> parts, float limit);
  static void DrawWireBox(const Bounds& bounds, const Color& color, const Ref<Transform>& space);

 private:
  std::vector<SubmeshPart> CollectParts(const GameObject& root, float limit);
  static void AddSubmeshParts(std::vector<SubmeshPart>& parts, const Ref<Mesh>& mesh, const Ref<Renderer>& renderer,
                              float limit);
  // Returns a mesh whose vertices are relative to the centre of `bounds`.
  Ref<Mesh> CombineParts(const std::vector<SubmeshPart>& parts, const Bounds& bounds) const;
  void BuildGroups(const std::vector<CombineGroup>& groups);
  static void DisableOriginals(const std::vector<CombineGroup>& groups);
  static void RebuildRemaining(MeshFilter& filter, Renderer& renderer, const std::vector<SubmeshPart>& taken);
  static bool ContainsSubmesh(const std::vector<SubmeshPart>& parts, int submesh);
  static bool HasOtherComponents(const GameObject& object);
};

}  // namespace game
