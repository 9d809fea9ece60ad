#pragma once

#include "framework/component.h"
#include "framework/event.h"

namespace game {

/// Follows a jumping position smoothly: a Kalman filter whose three coordinates share one covariance.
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
  float FrameTime = 0.033f;  // seconds of one unit of the filter
  Vector3 HullForward;       // of the visible hull in the last frame
};

/// Where the visible hull is.
struct VisualPoseComponent : PlainComponent {
  float BlendRate = 12;  // per second
  Vector3 Position;
  Quaternion Rotation;
  FIELDS(PlainComponent, BlendRate, Position, Rotation)
};

/// The visible model belongs on its body at once.
struct SnapVisualEvent : EcsEvent {};

}  // namespace game
