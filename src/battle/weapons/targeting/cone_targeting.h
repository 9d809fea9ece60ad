#pragma once

#include "battle/weapons/targeting/targeting_data.h"

namespace game {

struct BarrelPose;

/// What a target covers of the gun's sight. Degrees, upward positive.
struct ConeSector {
  float Min = 0, Max = 0;
  float Distance = 0;

  float Width() const { return Max - Min; }
  bool IsEmpty() const { return Width() < Mathf::Epsilon; }
};

struct ConeSettings {
  float HalfWidth = 0, MaxUp = 0, MaxDown = 0, Range = 0;
};

/// Asks which sectors the targets in a cone cover.
struct ConeSectorRequest : EcsEvent {
  ConeSettings Settings;
  std::vector<ConeSector> Sectors;
  float SideMargin = 0, ElevationMargin = 0;
};
/// Adds rays through these sectors to a pass.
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
  /// The gun's own directions.
  struct Frame {
    explicit Frame(const BarrelPose& barrel);
    Vector3 Origin, Forward, Left, Up;
  };
  static void SectorOf(const Frame& gun, const Sphere& target, const ConeSettings& settings,
                       std::vector<ConeSector>& sectors, float elevationMargin, float sideMargin);
  /// Near targets hide what is behind them, and `gap` degrees around.
  static void MergeSectors(std::vector<ConeSector>& sectors, float gap);
  /// From the middle outward, above and below in turn.
  static void FanThroughSectors(TargetingData& data, const Vector3& axis, const ConeSector& sector, int count);
};

}  // namespace game
