/*
 * Keeps a trail of world positions behind a moving object and redraws it as a line each frame.
 * Update first adds a point if the object has moved far enough, then ages and shifts the points,
 * and finally draws them, optionally through a smooth curve. Points and Lifetimes run in parallel,
 * newest first, so they must grow and shrink together. The curve is built from cubic pieces that
 * are split more finely where they bend.
 */
#include "extras/fx/beams/noise_trail.h"

#include "services/math/bezier.h"

namespace game {

REGISTER(NoiseTrailLine);

void NoiseTrailLine::Start() {
  Points.reserve(500);
  Lifetimes.reserve(500);
  line = GetComponent<LineRenderer>();
  line->UseWorldSpace = true;
  AddPoint(GetTransform()->Position());
  // A random shift from 0 to just under 10 makes trails waver differently.
  noiseSeed = static_cast<float>(Random::Range(0, 10'000'000)) / 1'000'000;
}

void NoiseTrailLine::Update() {
  if (Active) DropPoint();
  AgePoints();
  Draw();
  // One remaining point draws no line, so the trail counts as gone.
  if (AutoDestroy && !Active && Points.size() <= 1) Destroy(GetGameObject(), DestroyDelay);
}
void NoiseTrailLine::ClearPoints() {
  Points.clear();
  Lifetimes.clear();
}

void NoiseTrailLine::DropPoint() {
  const Vector3 position = GetTransform()->Position();
  auto isFarFrom = [&](const Vector3& point) { return Vector3::Distance(position, point) > MinSegmentLength; };
  // Noise moves the stored points but not lastSample. Without TrackDrift, a resting object
  // therefore adds no points, even when its newest one floats away. The empty check must come
  // before front().
  if (isFarFrom(lastSample) || (TrackDrift && (Points.empty() || isFarFrom(Points.front())))) AddPoint(position);
}
void NoiseTrailLine::AddPoint(const Vector3& position) {
  lastSample = position;
  Points.insert(Points.begin(), position);
  Lifetimes.insert(Lifetimes.begin(), PointLifetime);
}

void NoiseTrailLine::AgePoints() {
  for (std::size_t i = 0; i < Points.size(); ++i) {
    Lifetimes[i] -= Time::DeltaTime();
    // New points enter at the front with a full lifetime, so the first expired one marks where to
    // cut both lists.
    if (Lifetimes[i] <= 0) {  // all following points are older
      Points.resize(i);
      Lifetimes.resize(i);
      return;
    }
    Points[i] += NoiseAt(Points[i]) * NoiseStrength;
  }
}

Vector3 NoiseTrailLine::NoiseAt(const Vector3& point) const {
  const float shift = Time::TimeSinceLevelLoad() * NoiseSpeed + noiseSeed, seconds = Time::DeltaTime();
  // The added 10 and 25 make the axes read different parts of the noise, so they do not move in
  // step.
  const float x = NoiseScale * point.X + shift, y = NoiseScale * point.Y + shift + 10,
              z = NoiseScale * point.Z + shift + 25;
  // Subtracting 0.5 centres the noise so that it pushes both ways: a sample of 0.75 with amplitude
  // 2 gives 0.5 m/s.
  auto noise = [&](float a, float b) { return (Mathf::PerlinNoise(a, b) - 0.5f) * NoiseAmplitude * seconds; };
  return {noise(y, z), noise(x, z) - seconds * Sink, noise(x, y)};
}

void NoiseTrailLine::Draw() {  // the oldest point is not drawn
  const std::vector<Vector3>& path = Smooth && Points.size() > 2 ? BuildSmoothPath(Points, 0.5f) : Points;
  line->SetPositionCount(static_cast<int>(path.size()) - 1);
  line->SetPositions(path);
}

namespace {

/// Returns the control points of connected cubic curves.
std::vector<Vector3> BuildControls(const std::vector<Vector3>& points, float tension) {
  std::vector<Vector3> controls;
  // Needs at least two points, which BuildSmoothPath checks. The result has 3n - 2 entries: 3
  // points give 7 controls, that is, two curves sharing the middle one.
  const std::size_t last = points.size() - 1;
  for (std::size_t i = 0; i <= last; ++i) {
    const Vector3& point = points[i];
    if (i == 0) {
      controls.insert(controls.end(), {point, point + (points[1] - point) * tension});
    } else if (i == last) {
      controls.insert(controls.end(), {point - (point - points[i - 1]) * tension, point});
    } else {
      // Both handles lie on one direction, so the curves meet without a kink. Each is as long as
      // its own side allows: with tension 0.5 and neighbours 2 and 4 metres away, 1 and 2 metres.
      const Vector3 tangent = (points[i + 1] - points[i - 1]).Normalized() * tension;
      controls.insert(controls.end(), {point - tangent * Vector3::Distance(point, points[i - 1]), point,
                                       point + tangent * Vector3::Distance(points[i + 1], point)});
    }
  }
  return controls;
}

/// Adds points between two positions of a curve, more of them where it bends.
void Subdivide(const Vector3* curve, float t0, float t1, std::vector<Vector3>& path) {
  auto at = [&](float t) { return Bezier::Cubic(t, curve[0], curve[1], curve[2], curve[3]); };
  constexpr float straight = -0.99f;  // cosine of the angle at the middle point
  const float middle = (t0 + t1) / 2;
  const Vector3 a = at(t0), b = at(t1), m = at(middle);
  // Ends the recursion once the ends are less than 0.1 metres apart.
  if ((a - b).SqrMagnitude() < 0.01f) return;
  // The first split is always made, because an S-shaped curve can look straight when judged by its
  // ends and middle alone.
  const bool isFirstSplit = std::fabs(middle - 0.5f) < 0.0001f;
  if (!isFirstSplit && Vector3::Dot((a - m).Normalized(), (b - m).Normalized()) <= straight) return;
  // Left half, middle, right half keeps the path in order. The ends are left to the caller, so
  // none appears twice.
  Subdivide(curve, t0, middle, path);
  path.push_back(m);
  Subdivide(curve, middle, t1, path);
}

}  // namespace

std::vector<Vector3> NoiseTrailLine::BuildSegmentPath(std::span<const Vector3, 4> controls) {
  std::vector<Vector3> path{controls.front()};
  Subdivide(controls.data(), 0, 1, path);
  path.push_back(controls.back());
  return path;
}
std::vector<Vector3> NoiseTrailLine::BuildSmoothPath(const std::vector<Vector3>& points, float tension) {
  if (points.size() < 2) return points;
  const std::vector<Vector3> controls = BuildControls(points, tension);
  std::vector<Vector3> path;
  for (std::size_t i = 0; i + 3 < controls.size(); i += 3) {
    const std::vector<Vector3> segment = BuildSegmentPath(std::span<const Vector3, 4>(&controls[i], 4));
    // Later segments skip their first point, which the previous segment already added.
    path.insert(path.end(), segment.begin() + (i > 0), segment.end());
  }
  return path;
}

}  // namespace game
