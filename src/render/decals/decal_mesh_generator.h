#pragma once

#include "platform/graphics/material.h"
#include "platform/graphics/mesh_filter.h"
#include "render/decals/decal_clipping.h"
#include "render/decals/decal_projector.h"

namespace game {

/// Creates the mesh of a decal in world space. Its buffers are reused for the next decal.
class DecalMeshGenerator {
 public:
  DecalMeshBuilder Projected, Clipped;
  MeshDataCache Cache;
  DecalProjector Projector{Cache};
  DecalTriangleClipper TriangleClipper;
  DecalUvMapper UvMapper;

  DecalMeshGenerator() = default;
  DecalMeshGenerator(const DecalMeshGenerator&) = delete;

  /// Runs the four steps below. Returns false, and does not change the mesh, if the ray meets no surface for decals.
  bool TryBuild(DecalRequest& request, Ref<Mesh>& mesh);

  static bool Raycast(DecalRequest& request);
  bool Project(const DecalRequest& request) { return Projector.Project(request, Projected); }
  bool Clip(const DecalRequest& request);
  bool BuildMesh(Ref<Mesh>& mesh) const;  // creates the mesh if it is null

  void CollectColliders(const GameObject& root);  // reads the meshes in advance, so that the first decal is fast
  void ClearProjected() { Projected.Clear(); }
  void ClearClipped() { Clipped.Clear(); }
  void ClearAll();
};

/// For testing decals in a scene: a click leaves a decal in the middle of the view.
class DecalTestPainter : public Behaviour {
 public:
  Ref<platform::Material> Material;
  float MaxDistance = 100, Size = 1;
  int AtlasColumns = 1, AtlasRows = 1;
  std::array<int, 5> SurfaceTiles{};
  bool PaintOnClickOnly = true;  // false lets the latest decal follow the view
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
