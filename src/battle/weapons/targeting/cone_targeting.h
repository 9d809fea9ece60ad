#pragma once

#include "battle/weapons/targeting/targeting_data.h"

namespace game {

struct BarrelPose;

/// The vertical angles that a target covers, as seen from the gun. In degrees; up is positive.
struct ConeSector {
  float Min = 0, Max = 0;
  float Distance = 0;

  float Width() const { return Max - Min; }
  bool IsEmpty() const { return Width() < Mathf::Epsilon; }
};

struct ConeSettings {
  float HalfWidth = 0, MaxUp = 0, MaxDown = 0, Range = 0;
};

/// To the weapon: asks which sectors the targets in a cone cover.
struct ConeSectorRequest : EcsEvent {
  ConeSettings Settings;
  std::vector<ConeSector> Sectors;
  float SideMargin = 0, ElevationMargin = 0;
};
/// To the weapon: adds rays through `Sectors` to a targeting pass.
struct ConeFanEvent : EcsEvent {
  explicit ConeFanEvent(TargetingData& data) : Data(&data) {}
  std::vector<ConeSector> Sectors;
  TargetingData* Data;
};

struct Sphere {
  Vector3 Centre;
  float Radius = 0;
};

struct ConeTargeting {
  /// The position and the axes of the gun.
  struct Frame {
    explicit Frame(const BarrelPose& barrel);
    Vector3 Origin, Forward, Left, Up;
  };
  static void SectorOf(const Frame& gun, const Sphere& target, const ConeSettings& settings,
                       std::vector<ConeSector>& sectors, float elevationMargin, float sideMargin);
  /// Removes what nearer targets hide, including `gap` degrees above and below them.
  static void MergeSectors(std::vector<ConeSector>& sectors, float gap);
  /// Adds rays from the middle of the sector outwards, above and below in turn.
  static void FanThroughSectors(TargetingData& data, const Vector3& axis, const ConeSector& sector, int count);
};

}  // namespace game
