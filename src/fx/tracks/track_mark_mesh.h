#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/particles.h"

namespace game {

/// On the prefab of a visible hull: the marks that its tracks leave on the ground. Lengths in metres.
class TrackMarkSettings : public Behaviour, public IComponent {
 public:
  int MaxSegments = 100;                      // of one mark; the oldest ones go
  int FadeStartSegment = 70;                  // as many are drawn in full, the older ones fade
  Ref<platform::Material> Material;           // every vehicle gets a copy
  std::vector<Ref<ParticleSystem>> Emitters;  // emit from the marks
  float Alpha = 1;
  int SegmentsPerTile = 5;         // of the texture
  float MarkWidth = 0.4f;          // of a vehicle that goes straight, and of a texture tile
  float SideRayOffset = 0.4f;      // of the rays beside the middle of a track
  float MaxCameraDistance = 1000;  // vehicles farther away leave no marks
  float LateralOffset = 0;         // towards the middle of the hull
  FIELDS(Behaviour, MaxSegments, FadeStartSegment, Material, Emitters, Alpha, SegmentsPerTile, MarkWidth, SideRayOffset,
         MaxCameraDistance, LateralOffset)
  std::int64_t FrameCounter = 0;  // since the marks grew last
};

/// A piece of a mark, from an older place to a newer one.
struct TrackMarkSegment {
  Vector3 StartPosition, StartDirection, EndPosition, EndDirection;
  Vector3 Normal;          // of the ground
  float Width = 0;         // metres
  float UScale = 1;        // how many textures fit across
  float UvCos = 1;         // cosine of the angle by which the texture is turned
  bool Connected = false;  // it goes on from the segment before it
};

/// The mark of one track: a ring of segments.
struct TrackMarkRibbon {
  TrackMarkRibbon() = default;
  explicit TrackMarkRibbon(const TrackMarkSettings& settings);

  std::vector<TrackMarkSegment> Segments;
  int Capacity = 0;
  int Head = -1;  // the newest one
  int Count = 0;
  int FadeStart = 0;
  float Alpha = 1;
  int SegmentsPerTile = 1;
  float TileStep = 1;  // share of the texture that one segment covers
  int TileIndex = 0;   // of the newest segment within its tile

  void Append(const TrackMarkSegment& segment);
  void Clear();
  const TrackMarkSegment& OfAge(int age) const;  // 1 is the newest
};

/// Both marks of a vehicle, in one mesh. Nothing in it grows after Allocate.
struct TrackMarkMesh : PlainComponent {
  Ref<platform::Mesh> Mesh;
  bool Dirty = false;                      // it has segments that are not shown yet
  std::array<TrackMarkRibbon, 2> Ribbons;  // left, right
  std::vector<Vector3> Vertices;           // in the world
  std::vector<Vector2> Uvs;
  std::vector<Vector3> Normals;
  std::vector<Color> Colors;
  std::vector<int> Triangles;
  std::vector<Ref<ParticleSystem>> Emitters, EmittingEmitters;  // all of them; those that emit when they can
  Ref<MeshRenderer> Renderer;

  /// The container must not move.
  void Create(TrackMarkSettings& settings, const Ref<Transform>& container);
  void Allocate(const TrackMarkSettings& settings);
  void AppendSegment(int side, const TrackMarkSegment& segment);
  void Rebuild();
  void Clear();
  void SetEmittersActive(bool on);
  void UpdateEmitters();

 private:
  struct Edge {
    Vector3 Plus, Minus;
  };
  static Edge EdgeAt(const Vector3& centre, const Vector3& direction, const TrackMarkSegment& segment);
  int WriteRibbon(const TrackMarkRibbon& ribbon, int quad);
  void WriteQuad(int quad, const Edge& end, const Edge& start);
  void WriteTexture(int quad, const TrackMarkRibbon& ribbon, int age);
  void WriteColors(int quad, const TrackMarkRibbon& ribbon, int age);
};

}  // namespace game
