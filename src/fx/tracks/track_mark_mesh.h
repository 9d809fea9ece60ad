#pragma once

#include "framework/component.h"
#include "platform/graphics/material.h"
#include "platform/graphics/mesh.h"
#include "platform/graphics/particles.h"

namespace game {

/// On the prefab of a visible hull: the marks that its tracks leave on the ground. All lengths are in metres.
class TrackMarkSettings : public Behaviour, public IComponent {
 public:
  int MaxSegments = 100;                      // of one mark; the oldest segments are removed
  int FadeStartSegment = 70;                  // number of fully visible segments; older ones fade
  Ref<platform::Material> Material;           // copied for each vehicle
  std::vector<Ref<ParticleSystem>> Emitters;  // emit particles from the marks
  float Alpha = 1;
  int SegmentsPerTile = 5;         // segments that one texture covers
  float MarkWidth = 0.4f;          // while the vehicle drives straight; also the width of a texture
  float SideRayOffset = 0.4f;      // distance of the outer rays from the middle of a track
  float MaxCameraDistance = 1000;  // vehicles farther away leave no marks
  float LateralOffset = 0;         // towards the middle of the hull
  FIELDS(Behaviour, MaxSegments, FadeStartSegment, Material, Emitters, Alpha, SegmentsPerTile, MarkWidth, SideRayOffset,
         MaxCameraDistance, LateralOffset)
  std::int64_t FrameCounter = 0;  // frames since the marks were last extended
};

/// A segment of a mark, from its older to its newer end.
struct TrackMarkSegment {
  Vector3 StartPosition, StartDirection, EndPosition, EndDirection;
  Vector3 Normal;          // of the ground
  float Width = 0;         // metres
  float UScale = 1;        // number of textures across the segment
  float UvCos = 1;         // cosine of the texture's rotation
  bool Connected = false;  // whether it continues the previous segment
};

/// The mark of one track, as a ring buffer of segments.
struct TrackMarkRibbon {
  TrackMarkRibbon() = default;
  explicit TrackMarkRibbon(const TrackMarkSettings& settings);

  std::vector<TrackMarkSegment> Segments;
  int Capacity = 0;
  int Head = -1;  // index of the newest segment
  int Count = 0;
  int FadeStart = 0;
  float Alpha = 1;
  int SegmentsPerTile = 1;
  float TileStep = 1;  // share of the texture that one segment covers
  int TileIndex = 0;   // position of the newest segment in its texture

  void Append(const TrackMarkSegment& segment);
  void Clear();
  const TrackMarkSegment& OfAge(int age) const;  // 1 is the newest
};

/// Both marks of a vehicle in one mesh. Allocate reserves all its memory.
struct TrackMarkMesh : PlainComponent {
  Ref<platform::Mesh> Mesh;
  bool Dirty = false;                      // whether segments were added since the last upload
  std::array<TrackMarkRibbon, 2> Ribbons;  // left, right
  std::vector<Vector3> Vertices;           // in world space
  std::vector<Vector2> Uvs;
  std::vector<Vector3> Normals;
  std::vector<Color> Colors;
  std::vector<int> Triangles;
  std::vector<Ref<ParticleSystem>> Emitters, EmittingEmitters;  // all emitters, and those that are emitting
  Ref<MeshRenderer> Renderer;

  /// Adds the mesh below `container`, which must not move afterwards.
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
