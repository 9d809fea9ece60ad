#pragma once

#include "framework/framework.h"
#include "model/vehicle/vehicle_heights.h"
#include "platform/graphics/mesh.h"

namespace game {

/// The measures of a hull, in metres.
struct HullKind {
  const char* Name = "Practice";  // prefix of the names of its prefabs
  float Width = 2.8f, Length = 4.8f, Height = VehicleHeights::LowestHull;
  float Nose = 1.05f;    // from the bow to the roof
  int Wheels = 5;        // on each side
  int Plates = 0;        // number of armour plates in front of the wheels
  float EngineTone = 1;  // pitch of the engine; lower for heavy hulls

  static constexpr float WheelRadius = 0.36f, RollerRadius = 0.09f;

  float TrackPlace() const { return Width / 2 - 0.2f; }  // distance from the middle of the hull
  float TrackEnd() const { return Length / 2 - 0.05f; }  // distance of the track's ends from the middle
  // Axles of the road wheels, from front to back; side: -1 left, 1 right.
  std::vector<Vector3> Axles(float side) const;
  std::vector<Vector3> RollerAxles(float side) const;  // axles of the small wheels that support the track
  std::array<int, 2> RollerWheels() const { return {1, Wheels - 1}; }  // index of the road wheel behind each roller
};

/// The measures of a gun, in metres.
struct GunKind {
  const char* Name = "Practice";
  Vector3 Turret{1.8f, 0.6f, 2.4f};
  float Barrel = 4;  // length from the mount to the muzzle
  float Radius = 0.1f;
  int Tubes = 0;         // number of tubes around the barrel, which make its rotation visible
  float ShotPitch = 1;   // pitch of the shot's sound
  bool Streams = false;  // fires continuously, not in single shots

  Vector3 Muzzle() const { return {0, Turret.Y / 2, Barrel}; }
};

/// The visible meshes of vehicles, in metres. Collisions and hits use other shapes.
struct VehicleShapes {
  // Texture coordinates in the texture of tracks: the columns with the links of the left track, and a white point. The
  // links of the right track are at x + 1.
  static constexpr Vector2 LinkColumns{0.1f, 0.4f}, PlainPlace{0.75f, 0.5f};

  /// The hull stands on y = 0. Its materials: paint, tracks, colour of the side. Its bones: wheels and rollers, the
  /// left side first.
  static Ref<Mesh> Hull(const HullKind& kind);
  /// The turret stands on its mount. Its materials: paint, colour of the side. Its bone: the barrel.
  static Ref<Mesh> Turret(const GunKind& kind);
};

}  // namespace game
