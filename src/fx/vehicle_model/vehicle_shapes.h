#pragma once

#include "platform/graphics/mesh.h"

namespace game {

/// What makes one hull differ from another, in metres.
struct HullKind {
  const char* Name = "Practice";  // begins those of its prefabs
  float Width = 2.8f, Length = 4.8f, Height = 1.6f;
  float Nose = 1.05f;  // from the bow to the roof
  int Wheels = 5;      // on each side
  int Plates = 0;      // that hang before them

  float TrackPlace() const { return Width / 2 - 0.2f; }  // beside the middle
};

/// What makes one gun differ from another, in metres.
struct GunKind {
  const char* Name = "Practice";
  Vector3 Turret{1.8f, 0.6f, 2.4f};
  float Barrel = 4;  // from the mount to the muzzle
  float Radius = 0.1f;

  Vector3 Muzzle() const { return {0, Turret.Y / 2, Barrel}; }
};

/// What vehicles look like, in metres. What they bump into and are hit at has shapes of its own.
struct VehicleShapes {
  static Ref<Mesh> Hull(const HullKind& kind);   // stands on y = 0; its parts: painted, tracks, in its side's colour
  static Ref<Mesh> Turret(const GunKind& kind);  // stands on its mount; its parts: painted, in its side's colour
};

}  // namespace game
