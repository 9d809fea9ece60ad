#pragma once

#include "extras/render/decals/projection/mesh_math.h"

namespace game {

class ProjectedMeshLists;

/// One projection: its box, and its range of vertices and indexes in a builder.
///
/// The box extends from its position downwards: in its own space, x and z go from -0.5 to 0.5, and y from -1 to 0.
class ProjectionEntry {
 public:
  bool IsCurrent = false;  // true for the last entry of its builder, which is the only one that can grow
  int FirstVertex = 0, LastVertex = 0, FirstIndex = 0, LastIndex = 0;
  // Whether the channel was generated for all current vertices.
  bool UvDone = false, Uv2Done = false, TangentsDone = false;
  const ProjectedMeshLists* Owner = nullptr;

  virtual ~ProjectionEntry() = default;

  virtual Vector3 Position() const = 0;
  virtual Quaternion Rotation() const = 0;
  virtual Vector3 Scale() const = 0;
  virtual float Angle() const = 0;         // largest angle, in degrees, between a surface and the projection
  virtual float NormalOffset() const = 0;  // distance from the surface, in metres
  virtual int UvRegionIndex() const = 0;
  virtual int Uv2RegionIndex() const = 0;
  virtual Color GetColor() const = 0;
  virtual float ColorBlend() const = 0;  // share of the surface's own colours

  int VertexCount() const { return LastVertex - FirstVertex + 1; }
  int IndexCount() const { return LastIndex - FirstIndex + 1; }
  Matrix4x4 GetMatrix() const { return Matrix4x4::TRS(Position(), Rotation(), Scale()); }
  Matrix4x4 GetInverseMatrix() const { return GetMatrix().Inverse(); }
  Bounds GetBounds() const { return BoundsOfBox(Position(), Rotation(), Scale()); }
  static Bounds BoundsOfBox(const Vector3& position, const Quaternion& rotation, const Vector3& scale);

  void ForgetGenerated() { UvDone = Uv2Done = TangentsDone = false; }
  void Detach();
};

class SkinnedProjectionEntry : public ProjectionEntry {
 public:
  int BoneStart = 0, BoneEnd = 0;  // range of its bones in the builder

  int BoneCount() const { return BoneEnd - BoneStart + 1; }
};

/// A projection whose properties are stored as plain values.
template <class Entry>
class StoredProjection final : public Entry {
 public:
  StoredProjection(const Vector3& position, const Quaternion& rotation, const Vector3& scale, float angle,
                   float normalOffset, int uvRegion, int uv2Region, const Color& color = Color::White, float blend = 0)
      : position(position),
        rotation(rotation),
        scale(scale),
        angle(angle),
        normalOffset(normalOffset),
        uvRegion(uvRegion),
        uv2Region(uv2Region),
        color(color) {
    SetColorBlend(blend);
  }

  Vector3 Position() const override { return position; }
  Quaternion Rotation() const override { return rotation; }
  Vector3 Scale() const override { return scale; }
  float Angle() const override { return angle; }
  float NormalOffset() const override { return normalOffset; }
  int UvRegionIndex() const override { return uvRegion; }
  int Uv2RegionIndex() const override { return uv2Region; }
  Color GetColor() const override { return color; }
  float ColorBlend() const override { return colorBlend; }
  void SetColorBlend(float value) { colorBlend = MeshMath::CheckedShare(value, "the colour blend"); }

 private:
  Vector3 position;
  Quaternion rotation;
  Vector3 scale;
  float angle, normalOffset;
  int uvRegion, uv2Region;
  Color color;
  float colorBlend = 0;
};
using ProjectionData = StoredProjection<ProjectionEntry>;
using SkinnedProjectionData = StoredProjection<SkinnedProjectionEntry>;

}  // namespace game
