#pragma once

#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"
#include "render/decals/decal_clipping.h"
#include "render/decals/decal_projector.h"

namespace game {

/// Makes the mesh of a decal, in the world's space. Its buffers serve one decal after the other.
class DecalMeshGenerator {
 public:
  DecalMeshBuilder Projected, Clipped;
  MeshDataCache Cache;
  DecalProjector Projector{Cache};
  DecalTriangleClipper TriangleClipper;
  DecalUvMapper UvMapper;

  DecalMeshGenerator() = default;
  DecalMeshGenerator(const DecalMeshGenerator&) = delete;

  /// All four steps. False when the ray finds nothing that takes decals; then the mesh stays as it is.
  bool TryBuild(DecalRequest& request, Ref<Mesh>& mesh);

  static bool Raycast(DecalRequest& request);
  bool Project(const DecalRequest& request) { return Projector.Project(request, Projected); }
  bool Clip(const DecalRequest& request);
  bool BuildMesh(Ref<Mesh>& mesh) const;  // makes one when there is none

  void CollectColliders(const GameObject& root);  // so that the first decal finds its meshes read
  void ClearProjected() { Projected.Clear(); }
  void ClearClipped() { Clipped.Clear(); }
  void ClearAll();
};

/// For trying decals in a scene: a click leaves one in the middle of the view.
class DecalTestPainter : public Behaviour {
 public:
  Ref<platform::Material> Material;
  float MaxDistance = 100, Size = 1;
  int AtlasColumns = 1, AtlasRows = 1;
  std::array<int, 5> SurfaceTiles{};
  bool PaintOnClickOnly = true;  // otherwise the newest decal follows the view
  FIELDS(Behaviour, Material, MaxDistance, Size, AtlasColumns, AtlasRows, SurfaceTiles, PaintOnClickOnly)

  Ref<Mesh> CurrentMesh;
  Ref<MeshFilter> Filter;
  Ref<platform::MeshRenderer> MeshRenderer;
  DecalMeshGenerator Generator;
  int QueueCounter = 0;

  void Start() override { NewDecalObject(); }
  void Update() override;
  void NewDecalObject();
  bool Paint();
};

}  // namespace game
