#pragma once

#include "extras/render/decals/projection/projection_output.h"

namespace game {

/// A projection in a scene. Its box has the position, rotation and local scale of its object.
class MeshProjectorBase : public Behaviour {
 public:
  int AffectedLayers = ~0;
  float Angle = 90;        // largest angle, in degrees, between a surface and the projection
  float NormalOffset = 0;  // distance from the surface, in metres
  int UvRegionIndex = 0, Uv2RegionIndex = 0;
  platform::Color Color = platform::Color::White;
  FIELDS(Behaviour, AffectedLayers, Angle, NormalOffset, UvRegionIndex, Uv2RegionIndex, Color, colorBlend)

  float ColorBlend() const { return colorBlend; }
  void SetColorBlend(float value) { colorBlend = MeshMath::CheckedShare(value, "the colour blend"); }

  Matrix4x4 GetMatrix() const;  // does not contain the scale
  Bounds GetBounds() const;

 private:
  float colorBlend = 0;
};

template <class TOutput>
class MeshProjector : public MeshProjectorBase {
 public:
  FIELDS(MeshProjectorBase)

  /// Returns the nearest output on its own object or above, also on inactive objects. Null if there is none.
  Ref<TOutput> FindInParents() const {
    for (Ref<Transform> place = GetTransform(); place; place = place->Parent()) {
      if (Ref<TOutput> output = place->GetComponent<TOutput>()) return output;
    }
    return nullptr;
  }
};

class StaticMeshProjector : public MeshProjector<ProjectionOutput> {
 public:
  MeshTolerance Tolerance;  // used by the simplifier
  FIELDS(MeshProjector, Tolerance)

  Ref<ProjectionOutput> FindOutput() const { return FindInParents(); }
};

class SkinnedMeshProjector : public MeshProjector<SkinnedProjectionOutput> {
 public:
  FIELDS(MeshProjector)
};

// Components for the objects of scenes and prefabs.

class ProjectorComponent final : public StaticMeshProjector {};
class ProjectionChunkComponent final : public ProjectionChunk {};
class ProjectionOutputComponent final : public ProjectionOutput {
  Ref<OutputChunk> CreateChunk(GameObject& object) override { return object.AddComponent<ProjectionChunkComponent>(); }
};

class SkinnedProjectorComponent final : public SkinnedMeshProjector {};
class SkinnedProjectionChunkComponent final : public SkinnedProjectionChunk {};
class SkinnedProjectionOutputComponent final : public SkinnedProjectionOutput {
  Ref<OutputChunk> CreateChunk(GameObject& object) override {
    return object.AddComponent<SkinnedProjectionChunkComponent>();
  }
};

/// A projection that reads its properties from its component.
template <class Entry>
class LiveProjection final : public Entry {
 public:
  const Ref<platform::Transform> Transform;
  const Ref<MeshProjectorBase> Component;

  explicit LiveProjection(const Ref<MeshProjectorBase>& component)
      : Transform(component->GetTransform()), Component(component) {}

  Vector3 Position() const override { return Transform->Position(); }
  Quaternion Rotation() const override { return Transform->Rotation(); }
  Vector3 Scale() const override { return Transform->LocalScale(); }
  float Angle() const override { return Component->Angle; }
  float NormalOffset() const override { return Component->NormalOffset; }
  int UvRegionIndex() const override { return Component->UvRegionIndex; }
  int Uv2RegionIndex() const override { return Component->Uv2RegionIndex; }
  Color GetColor() const override { return Component->Color; }
  float ColorBlend() const override { return Component->ColorBlend(); }
};
using ProjectorEntry = LiveProjection<ProjectionEntry>;
using SkinnedProjectorEntry = LiveProjection<SkinnedProjectionEntry>;

}  // namespace game
