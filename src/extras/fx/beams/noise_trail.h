#pragma once

#include "framework/framework.h"
#include "platform/graphics/line_renderer.h"

namespace game {

/// Draws a line behind a moving object. The line wavers, sinks and disappears after some time.
class NoiseTrailLine : public Behaviour {
 public:
  float MinSegmentLength = 0.1f;              // metres between points
  float PointLifetime = 1, DestroyDelay = 3;  // seconds
  bool Smooth = false;                        // draws a curve through the points
  bool TrackDrift = false;                    // also adds a point when the newest point has drifted away
  bool Active = true;                         // whether points are still added
  float NoiseScale = 1, NoiseSpeed = 0.1f, NoiseAmplitude = 1;
  float Sink = 1;            // m/s
  float NoiseStrength = 1;   // strength of all movements of the points
  bool AutoDestroy = false;  // destroys the object when the line has disappeared
  FIELDS(Behaviour, MinSegmentLength, PointLifetime, DestroyDelay, Smooth, TrackDrift, Active, NoiseScale, NoiseSpeed,
         NoiseAmplitude, Sink, NoiseStrength, AutoDestroy)

  std::vector<Vector3> Points;   // from the newest to the oldest
  std::vector<float> Lifetimes;  // remaining seconds of each point

  void Start() override;
  void Update() override;
  void ClearPoints();

  /// Returns a curve through the points, with additional points where it bends.
  static std::vector<Vector3> BuildSmoothPath(const std::vector<Vector3>& points, float tension);
  /// Returns the points of one cubic curve, including both ends.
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
