#include "platform/physics/distances.h"

#include <algorithm>

namespace platform {

Vector3 ClosestPointOnSegment(const Vector3& a, const Vector3& b, const Vector3& point) {
  Vector3 way = b - a;
  float length = way.SqrMagnitude();
  return length > 0 ? a + way * Mathf::Clamp01(Vector3::Dot(point - a, way) / length) : a;
}

Vector3 ClosestPointOnTriangle(const Triangle& t, const Vector3& point, int* corners) {
  int unused;
  int& of = corners ? *corners : unused;
  const auto& [a, b, c] = t;
  Vector3 ab = b - a, ac = c - a, normal = Vector3::Cross(ab, ac);
  // The nearest point is inside the triangle if the point is on the inner side of all three edges.
  bool isOutside[3];
  for (int i = 0; i < 3; ++i) {
    const Vector3 &from = t[i], &to = t[(i + 1) % 3];
    isOutside[i] = !(Vector3::Dot(Vector3::Cross(normal, to - from), point - from) > 0);
  }
  if (!isOutside[0] && !isOutside[1] && !isOutside[2]) {
    of = 7;
    return point - normal * (Vector3::Dot(normal, point - a) / normal.SqrMagnitude());
  }
  Vector3 best = a;
  float bestDistance = Mathf::Infinity;
  for (int i = 0; i < 3; ++i) {
    if (!isOutside[i]) continue;
    int next = (i + 1) % 3;
    Vector3 found = ClosestPointOnSegment(t[i], t[next], point);
    float distance = (found - point).SqrMagnitude();
    if (!(distance < bestDistance)) continue;
    bestDistance = distance;
    best = found;
    of = found.Equals(t[i]) ? 1 << i : found.Equals(t[next]) ? 1 << next : 1 << i | 1 << next;
  }
  return best;
}

float SqrDistanceOfSegments(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d) {
  // Starts with the closest points of the two lines. If one is outside its segment, an end of a segment is part of the
  // result.
  Vector3 u = b - a, v = d - c, w = a - c;
  float uu = u.SqrMagnitude(), uv = Vector3::Dot(u, v), vv = v.SqrMagnitude();
  float uw = Vector3::Dot(u, w), vw = Vector3::Dot(v, w), across = uu * vv - uv * uv;
  float best = std::min(
      {(ClosestPointOnSegment(a, b, c) - c).SqrMagnitude(), (ClosestPointOnSegment(a, b, d) - d).SqrMagnitude(),
       (ClosestPointOnSegment(c, d, a) - a).SqrMagnitude(), (ClosestPointOnSegment(c, d, b) - b).SqrMagnitude()});
  if (across > 0) {
    float s = (uv * vw - vv * uw) / across, t = (uu * vw - uv * uw) / across;
    if (s >= 0 && s <= 1 && t >= 0 && t <= 1) best = std::min(best, (a + u * s - c - v * t).SqrMagnitude());
  }
  return best;
}

float SqrDistanceToTriangle(const Vector3& a, const Vector3& b, const Triangle& triangle) {
  Vector3 normal = Vector3::Cross(triangle[1] - triangle[0], triangle[2] - triangle[0]);
  float above = Vector3::Dot(normal, a - triangle[0]), below = Vector3::Dot(normal, b - triangle[0]);
  // The segment crosses the plane: check whether it does so inside the triangle.
  if (above * below <= 0 && above != below) {
    Vector3 point = a + (b - a) * (above / (above - below));
    int corners;
    ClosestPointOnTriangle(triangle, point, &corners);
    if (corners == 7) return 0;
  }
  float best = std::min((ClosestPointOnTriangle(triangle, a) - a).SqrMagnitude(),
                        (ClosestPointOnTriangle(triangle, b) - b).SqrMagnitude());
  for (int i = 0; i < 3; ++i) best = std::min(best, SqrDistanceOfSegments(a, b, triangle[i], triangle[(i + 1) % 3]));
  return best;
}

}  // namespace platform
