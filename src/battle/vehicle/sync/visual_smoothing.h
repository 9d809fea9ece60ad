#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// Smooths the path of a position that jumps. A Kalman filter whose three coordinates share one covariance.
class PositionFilter {
 public:
  static constexpr float ProcessNoise = 2, MeasurementNoise = 20, InitialCovariance = 0.1f;

  explicit PositionFilter(const Vector3& position = {}) { Init(position); }
  void Init(const Vector3& position);
  float PredictedCovariance() const { return Covariance + ProcessNoise; }
  float Gain() const;
  void Update(const Vector3& measurement, float units);

  float Covariance, ElapsedUnits;
  Vector3 Estimate;
};

struct VisualSmoothingComponent : PlainComponent {
  PositionFilter Filter;
  float FrameTime = 0.033f;  // length of one filter unit in seconds
  Vector3 HullForward;       // forward vector of the visible hull in the last frame
};

/// The position and rotation of the visible hull.
struct VisualPoseComponent : PlainComponent {
  float BlendRate = 12;  // share of the distance to the body, per second
  Vector3 Position;
  Quaternion Rotation;
  FIELDS(PlainComponent, BlendRate, Position, Rotation)
};

/// To the vehicle: moves its visible model to its body at once, without smoothing.
struct SnapVisualEvent : EcsEvent {};

}  // namespace game
