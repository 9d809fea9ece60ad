#pragma once

#include "framework/framework.h"
#include "platform/graphics/line_renderer.h"

namespace game {

/// Leaves a line behind its object that wavers, sinks and ends after some time.
class NoiseTrailLine : public Behaviour {
 public:
  float MinSegmentLength = 0.1f;              // metres between points
  float PointLifetime = 1, DestroyDelay = 3;  // seconds
  bool Smooth = false;                        // a curve through the points
  bool TrackDrift = false;                    // points also come when the last one has drifted away
  bool Active = true;                         // further points come
  float NoiseScale = 1, NoiseSpeed = 0.1f, NoiseAmplitude = 1;
  float Sink = 1;            // m/s
  float NoiseStrength = 1;   // of all that moves the points
  bool AutoDestroy = false;  // once it is over
  FIELDS(Behaviour, MinSegmentLength, PointLifetime, DestroyDelay, Smooth, TrackDrift, Active, NoiseScale, NoiseSpeed,
         NoiseAmplitude, Sink, NoiseStrength, AutoDestroy)

  std::vector<Vector3> Points;   // the newest first
  std::vector<float> Lifetimes;  // what each has left

  void Start() override;
  void Update() override;
  void ClearPoints();

  /// A curve through the points, with more of its own where it bends.
  static std::vector<Vector3> BuildSmoothPath(const std::vector<Vector3>& points, float tension);
  /// One cubic curve, with both ends.
  static std::vector<Vector3> BuildSegmentPath(std::span<const Vector3, 4> controls);

 private:
  void DropPoint();
  void AddPoint(const Vector3& position);
  void AgePoints();
  Vector3 NoiseAt(const Vector3& point) const;
  void Draw();

  Ref<LineRenderer> line;
  Vector3 lastSample;
  float noiseSeed = 0;
};

}  // namespace game
