#pragma once

#include "model/vehicle/vehicle_heights.h"
#include "platform/graphics/mesh.h"

namespace game {

/// What makes one hull differ from another, in metres.
struct HullKind {
  const char* Name = "Practice";  // begins those of its prefabs
  float Width = 2.8f, Length = 4.8f, Height = VehicleHeights::LowestHull;
  float Nose = 1.05f;    // from the bow to the roof
  int Wheels = 5;        // on each side
  int Plates = 0;        // that hang before them
  float EngineTone = 1;  // pitch of the engine; heavy hulls have lower ones

  static constexpr float WheelRadius = 0.36f, RollerRadius = 0.09f;

  float TrackPlace() const { return Width / 2 - 0.2f; }  // beside the middle
  float TrackEnd() const { return Length / 2 - 0.05f; }  // before and behind it
  std::vector<Vector3> Axles(float side) const;          // of the road wheels, from the bow; side: -1 left, 1 right
  std::vector<Vector3> RollerAxles(float side) const;    // of the small ones that carry the track
  std::array<int, 2> RollerWheels() const { return {1, Wheels - 1}; }  // behind which they are
};

/// What makes one gun differ from another. Lengths in metres.
struct GunKind {
  const char* Name = "Practice";
  Vector3 Turret{1.8f, 0.6f, 2.4f};
  float Barrel = 4;  // from the mount to the muzzle
  float Radius = 0.1f;
  int Tubes = 0;         // around the barrel, by which one sees it turn
  float ShotPitch = 1;   // of the sound of its shots
  bool Streams = false;  // without single shots

  Vector3 Muzzle() const { return {0, Turret.Y / 2, Barrel}; }
};

/// What vehicles look like, in metres. What they bump into and are hit at has shapes of its own.
struct VehicleShapes {
  // In the texture of tracks: x where the links of the left one are, those of the right one are 1 beside them; and a
  // place that is white.
  static constexpr Vector2 LinkColumns{0.1f, 0.4f}, PlainPlace{0.75f, 0.5f};

  /// Stands on y = 0. Its parts: painted, tracks, in its side's colour. Its bones: wheels and rollers, first the left.
  static Ref<Mesh> Hull(const HullKind& kind);
  static Ref<Mesh> Turret(
      const GunKind& kind);  // stands on its mount; its parts: painted, in its side's colour. Its bone: the barrel
};

}  // namespace game
