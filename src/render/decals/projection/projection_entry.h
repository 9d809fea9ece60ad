#pragma once

#include "render/decals/projection/mesh_math.h"

namespace game {

class ProjectedMeshLists;

/// One projection: its box, and the vertices and indices that it has in a builder.
///
/// The box hangs below its position: in its own space x and z go from -0.5 to 0.5, and y from -1 to 0.
class ProjectionEntry {
 public:
  bool IsCurrent = false;  // the last one of its builder, which alone can grow
  int FirstVertex = 0, LastVertex = 0, FirstIndex = 0, LastIndex = 0;
  bool UvDone = false, Uv2Done = false, TangentsDone = false;  // generated for what it has now
  const ProjectedMeshLists* Owner = nullptr;

  virtual ~ProjectionEntry() = default;

  virtual Vector3 Position() const = 0;
  virtual Quaternion Rotation() const = 0;
  virtual Vector3 Scale() const = 0;
  virtual float Angle() const = 0;         // degrees by which a surface may turn away
  virtual float NormalOffset() const = 0;  // metres above the surface
  virtual int UvRegionIndex() const = 0;
  virtual int Uv2RegionIndex() const = 0;
  virtual Color GetColor() const = 0;
  virtual float ColorBlend() const = 0;  // the share of the surface's own colours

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
  int BoneStart = 0, BoneEnd = 0;  // its first and last bone in the builder

  int BoneCount() const { return BoneEnd - BoneStart + 1; }
};

/// A projection that is given by its values.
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
