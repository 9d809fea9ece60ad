#include "platform/physics/contact_finder.h"

#include <algorithm>

namespace platform {

void Polytope::SetBox(const ColliderShape& shape) {
  // Bits 0 to 2 of a corner's index tell whether it is on the far side along the first, second and third axis.
  static constexpr int loops[6][4] = {{0, 4, 6, 2}, {1, 3, 7, 5}, {0, 1, 5, 4},
                                      {2, 6, 7, 3}, {0, 2, 3, 1}, {4, 5, 7, 6}};
  Middle = shape.Middle;
  Vector3 x = shape.Axes[0] * shape.Half.X, y = shape.Axes[1] * shape.Half.Y, z = shape.Axes[2] * shape.Half.Z;
  Corners.resize(8);
  for (int i = 0; i < 8; ++i) Corners[i] = Middle + x * (i & 1 ? 1 : -1) + y * (i & 2 ? 1 : -1) + z * (i & 4 ? 1 : -1);
  Faces.resize(6);
  for (int i = 0; i < 6; ++i) Faces[i] = {shape.Axes[i / 2] * (i & 1 ? 1 : -1), loops[i]};
  EdgeDirections.assign(shape.Axes, shape.Axes + 3);
}

void Polytope::SetHull(const ColliderShape& shape) {
  const Hull& hull = shape.Mesh->Around();
  Corners.clear();
  Faces.clear();
  EdgeDirections.clear();
  Middle = {};
  for (const Vector3& corner : hull.Corners) {
    Corners.push_back(shape.ToWorld.MultiplyPoint3x4(corner));
    Middle += Corners.back() / static_cast<float>(hull.Corners.size());
  }
  for (const auto& loop : hull.Faces) {
    const Vector3& start = Corners[loop[0]];
    Vector3 normal;  // sums up all corners, because a single corner can be flat
    for (std::size_t i = 2; i < loop.size(); ++i) {
      normal += Vector3::Cross(Corners[loop[i - 1]] - start, Corners[loop[i]] - start);
    }
    if (!(normal.SqrMagnitude() > 0)) continue;
    normal = Unit(normal);
    bool isMirrored = Vector3::Dot(normal, Middle - start) > 0;
    Faces.push_back({isMirrored ? -normal : normal, loop});
    for (std::size_t i = 0; i < loop.size(); ++i) {
      // A few edge directions are enough to separate hulls; the faces do the rest.
      constexpr std::size_t enoughDirections = 12;
      Vector3 way = Corners[loop[(i + 1) % loop.size()]] - Corners[loop[i]];
      if (EdgeDirections.size() == enoughDirections || !(way.SqrMagnitude() > 0)) continue;
      way = Unit(way);
      auto isSame = [&](const Vector3& other) { return std::fabs(Vector3::Dot(way, other)) > 0.999f; };
      if (std::none_of(EdgeDirections.begin(), EdgeDirections.end(), isSame)) EdgeDirections.push_back(way);
    }
  }
}

void Polytope::SetTriangle(const Triangle& triangle) {
  static constexpr int loop[3] = {0, 1, 2};
  Corners.assign(triangle.begin(), triangle.end());
  Middle = (triangle[0] + triangle[1] + triangle[2]) / 3;
  Faces.assign(1, {NormalOf(triangle), loop});
  EdgeDirections.clear();
  for (int i = 0; i < 3; ++i) EdgeDirections.push_back(Unit(triangle[(i + 1) % 3] - triangle[i]));
}

namespace {

float Lowest(const std::vector<Vector3>& corners, const Vector3& way) {
  float lowest = Mathf::Infinity;
  for (const Vector3& corner : corners) lowest = std::min(lowest, Vector3::Dot(corner, way));
  return lowest;
}

float Highest(const std::vector<Vector3>& corners, const Vector3& way) {
  float highest = -Mathf::Infinity;
  for (const Vector3& corner : corners) highest = std::max(highest, Vector3::Dot(corner, way));
  return highest;
}

/// The direction in which two convex bodies are farthest apart, or overlap least.
struct Gap {
  float Distance = -Mathf::Infinity;
  Vector3 Normal;  // from b towards a
  int FaceOfA = -1, FaceOfB = -1;
  Vector3 EdgeOfA, EdgeOfB;  // set if no face defines the direction
};

float FaceDistance(const Polytope& of, int face, const Polytope& other) {
  const auto& [normal, loop] = of.Faces[face];
  return Lowest(other.Corners, normal) - Vector3::Dot(of.Corners[loop[0]], normal);
}

/// Returns the widest gap. Stops at the first one that is wider than the margin, because the bodies then have no
/// contact.
Gap FindGap(const Polytope& a, const Polytope& b, float margin) {
  // Faces give steadier contacts, so other directions have to be clearly better.
  constexpr float clearly = 1e-3f;
  Gap gap;
  for (int face = 0; face < static_cast<int>(b.Faces.size()) && gap.Distance <= margin; ++face) {
    float distance = FaceDistance(b, face, a);
    if (distance > gap.Distance) gap = {distance, b.Faces[face].Normal, -1, face, {}, {}};
  }
  for (int face = 0; face < static_cast<int>(a.Faces.size()) && gap.Distance <= margin; ++face) {
    float distance = FaceDistance(a, face, b);
    if (distance > gap.Distance + clearly) gap = {distance, -a.Faces[face].Normal, face, -1, {}, {}};
  }
  // Points beyond the border of the triangle are cut off later, so crossing edges need not be searched.
  constexpr float shallow = 0.05f;
  if (b.Faces.size() == 1 && gap.FaceOfB == 0 && gap.Distance > -shallow) return gap;
  for (const Vector3& edgeOfA : a.EdgeDirections) {
    for (const Vector3& edgeOfB : b.EdgeDirections) {
      if (gap.Distance > margin) return gap;
      Vector3 way = Vector3::Cross(edgeOfA, edgeOfB);
      float length = way.SqrMagnitude();
      if (length < 1e-4f) continue;  // nearly parallel edges: a face gives the same direction
      way = way / std::sqrt(length);
      if (Vector3::Dot(way, a.Middle - b.Middle) < 0) way = -way;
      float distance = Lowest(a.Corners, way) - Highest(b.Corners, way);
      if (distance > gap.Distance + clearly) gap = {distance, way, -1, -1, edgeOfA, edgeOfB};
    }
  }
  return gap;
}

// The solver treats a contact as an infinite plane. While bodies are still apart, this must be the plane of the surface
// that they will hit. A body that slides along two flush walls will hit their sides, not the end of the second wall.
constexpr float Touching = -0.02f;  // bodies with a smaller distance touch already
constexpr float LookAhead = 1.25f;  // in steps: the solver looks one small step beyond the end

using Approach = ContactFinder::Approach;

float DistanceAtEnd(const Gap& gap, const Approach& approach) {
  return gap.Distance +
         std::min(0.0f, LookAhead * Vector3::Dot(gap.Normal, approach.Movement) - approach.RotationDistance);
}

/// Whether a contact at the gap would stop bodies that only pass each other.
bool WouldStrikeInPassing(const Polytope& a, const Polytope& b, const Approach& approach, const Gap& gap) {
  if (gap.Distance <= Touching || DistanceAtEnd(gap, approach) >= 0) return false;
  constexpr float clearly = 0.001f;
  const Vector3 ahead = approach.Movement.Normalized();
  for (const Polytope* shape : {&a, &b}) {
    for (const Vector3& edge : shape->EdgeDirections) {
      // A direction in which the movement does not bring the bodies closer.
      Vector3 beside = Vector3::Cross(edge, ahead);
      float length = beside.SqrMagnitude();
      if (length < 1e-6f) continue;
      beside = beside / std::sqrt(length);
      float apart = std::max(Lowest(a.Corners, beside) - Highest(b.Corners, beside),
                             Lowest(b.Corners, beside) - Highest(a.Corners, beside));
      if (apart > approach.RotationDistance + clearly) return true;
    }
  }
  return false;
}

void ChooseFaceThatIsMet(const Polytope& a, const Polytope& b, const Approach& approach, Gap& gap) {
  constexpr float deepest = -0.08f;
  if (!approach.IsOneStill || gap.Distance <= Touching || DistanceAtEnd(gap, approach) >= 0) return;
  auto consider = [&](const Gap& face) {
    float atEnd = DistanceAtEnd(face, approach);
    if (face.Distance > Touching && atEnd + approach.RotationDistance > deepest && atEnd > DistanceAtEnd(gap, approach))
      gap = face;
  };
  for (int face = 0; face < static_cast<int>(b.Faces.size()); ++face) {
    consider({FaceDistance(b, face, a), b.Faces[face].Normal, -1, face, {}, {}});
  }
  for (int face = 0; face < static_cast<int>(a.Faces.size()); ++face) {
    consider({FaceDistance(a, face, b), -a.Faces[face].Normal, face, -1, {}, {}});
  }
}

/// A polygon that planes can cut.
class Polygon {
 public:
  void Clear() { count = 0; }
  void Add(const Vector3& corner) { AddTo(corners, count, corner); }
  std::span<const Vector3> Corners() const { return {corners, static_cast<std::size_t>(count)}; }

  void CutAbove(const Vector3& normal, float height) {  // keeps the part below `height`
    int left = 0;
    for (int i = 0; i < count; ++i) {
      const Vector3 &from = corners[i], &to = corners[i + 1 < count ? i + 1 : 0];
      float above = Vector3::Dot(from, normal) - height, next = Vector3::Dot(to, normal) - height;
      if (above <= 0) AddTo(rest, left, from);
      if ((above < 0 && next > 0) || (above > 0 && next < 0)) {
        AddTo(rest, left, from + (to - from) * (above / (above - next)));
      }
    }
    std::swap(corners, rest);
    count = left;
  }

 private:
  static constexpr int MostCorners = 64;
  static void AddTo(Vector3* list, int& count, const Vector3& corner) {
    if (count < MostCorners) list[count++] = corner;
  }
  Vector3 buffers[2][MostCorners];
  Vector3 *corners = buffers[0], *rest = buffers[1];
  int count = 0;
};

/// Calls `use` for the corners of the opposite face of `other` that lie above this face and within the margin.
template <class Use>
void MeetFace(const Polytope& of, int face, const Polytope& other, float margin, const Use& use) {
  const auto& [normal, loop] = of.Faces[face];
  const Polytope::Face* facing = &other.Faces[0];
  for (const auto& each : other.Faces) {
    if (Vector3::Dot(each.Normal, normal) < Vector3::Dot(facing->Normal, normal)) facing = &each;
  }
  static Polygon polygon;  // reused, because allocating a new one takes longer than cutting it
  polygon.Clear();
  for (int corner : facing->Corners) polygon.Add(other.Corners[corner]);
  for (std::size_t i = 0; i < loop.size(); ++i) {
    const Vector3 &from = of.Corners[loop[i]], &to = of.Corners[loop[(i + 1) % loop.size()]];
    Vector3 outward = Vector3::Cross(to - from, normal);
    // If the body is mirrored, the direction must be reversed.
    if (Vector3::Dot(outward, of.Corners[loop[(i + 2) % loop.size()]] - from) > 0) outward = -outward;
    polygon.CutAbove(outward, Vector3::Dot(outward, from));
  }
  float height = Vector3::Dot(of.Corners[loop[0]], normal);
  for (const Vector3& corner : polygon.Corners()) {
    float distance = Vector3::Dot(corner, normal) - height;
    if (distance <= margin) use(corner, distance);
  }
}

void AddPoints(const Polytope& a, const Polytope& b, const Gap& gap, float margin, std::vector<ContactPoint>& points) {
  if (gap.FaceOfB >= 0) {
    MeetFace(b, gap.FaceOfB, a, margin, [&](const Vector3& point, float distance) {
      points.push_back({point - gap.Normal * distance, gap.Normal, distance});
    });
  } else if (gap.FaceOfA >= 0) {
    MeetFace(a, gap.FaceOfA, b, margin,
             [&](const Vector3& point, float distance) { points.push_back({point, gap.Normal, distance}); });
  } else {
    // Two edges cross: use the closest points of both lines.
    auto farthest = [](const std::vector<Vector3>& corners, const Vector3& way) {
      return *std::max_element(corners.begin(), corners.end(), [&](auto& one, auto& other) {
        return Vector3::Dot(one, way) < Vector3::Dot(other, way);
      });
    };
    Vector3 onA = farthest(a.Corners, -gap.Normal), onB = farthest(b.Corners, gap.Normal);
    float cosine = Vector3::Dot(gap.EdgeOfA, gap.EdgeOfB);
    Vector3 between = onA - onB;
    float along =
        (Vector3::Dot(between, gap.EdgeOfB) - cosine * Vector3::Dot(between, gap.EdgeOfA)) / (1 - cosine * cosine);
    points.push_back({onB + gap.EdgeOfB * along, gap.Normal, gap.Distance});
  }
}

/// Whether the edge or corner of a triangle that lies farthest along the normal is one that objects can catch on.
bool IsSharpThere(const ColliderShape& mesh, int triangle, const Triangle& corners, const Vector3& normal) {
  constexpr float same = 1e-3f;
  float heights[3], highest = -Mathf::Infinity;
  for (int i = 0; i < 3; ++i) highest = std::max(highest, heights[i] = Vector3::Dot(corners[i], normal));
  bool isThere[3], isSharp = false;
  int count = 0;
  for (int i = 0; i < 3; ++i) count += isThere[i] = heights[i] >= highest - same;
  for (int i = 0; i < 3; ++i) {
    bool touches = count == 1 ? isThere[i] || isThere[(i + 1) % 3] : isThere[i] && isThere[(i + 1) % 3];
    isSharp = isSharp || (touches && mesh.IsSharp(triangle, i));
  }
  return isSharp;
}

void FindOnTriangle(const Polytope& a, Polytope& b, const ColliderShape& mesh, int index, const Triangle& triangle,
                    float margin, const Approach& approach, std::vector<ContactPoint>& points) {
  Vector3 outward = NormalOf(triangle);
  float height = Vector3::Dot(outward, triangle[0]);
  if (Vector3::Dot(outward, a.Middle) <= height) return;  // the body is behind the triangle
  if (Lowest(a.Corners, outward) > height + margin) return;
  b.SetTriangle(triangle);
  Gap gap = FindGap(a, b, margin);
  if (gap.Distance > margin) return;
  ChooseFaceThatIsMet(a, b, approach, gap);
  constexpr float nearlySame = 0.999f;
  if (gap.FaceOfB < 0 && Vector3::Dot(gap.Normal, outward) < nearlySame &&
      !IsSharpThere(mesh, index, triangle, gap.Normal)) {
    // Sliding bodies must not catch on edges inside a surface, so the triangle's own direction counts.
    const bool areApart = gap.Distance > 0;
    gap = {FaceDistance(b, 0, a), outward, -1, 0, {}, {}};
    if (areApart && gap.Distance <= Touching) return;  // the body passes next to the triangle
  }
  if (!WouldStrikeInPassing(a, b, approach, gap)) AddPoints(a, b, gap, margin, points);
}

/// Returns where a moving sphere is nearest to a convex shape. `closest` returns the shape's nearest point to a given
/// one.
template <class Closest>
Vector3 NearestPlace(const Closest& closest, const Vector3& middle, const Vector3& way) {
  constexpr float slow = 0.015f;  // a slow sphere rests better on the point that is nearest now
  if (way.SqrMagnitude() < slow * slow) return middle;
  auto awayFrom = [&](const Vector3& place) { return Vector3::Distance(place, closest(place)); };
  Vector3 from = middle, to = middle + way * LookAhead;  // the result lies between them
  for (int i = 0; i < 16; ++i) {
    Vector3 first = from + (to - from) / 3, second = to - (to - from) / 3;
    awayFrom(first) > awayFrom(second) ? from = first : to = second;
  }
  return from;
}

/// Finds the contact of a sphere with a convex shape.
template <class Closest>
void FindAtSphere(const Closest& closest, const Vector3& outward, const Vector3& middle, float radius, float margin,
                  const Vector3& way, std::vector<ContactPoint>& points) {
  if (Vector3::Distance(middle, closest(middle)) > radius + margin) return;
  Vector3 place = NearestPlace(closest, middle, way);
  const float grazes = std::max(radius + Touching, 0.95f * radius);
  // If the sphere will do more than graze the shape, the point that is nearest now counts.
  if (Vector3::Distance(place, closest(place)) <= grazes) place = middle;
  Vector3 there = closest(place), away = place - there;
  Vector3 normal = away.SqrMagnitude() > 0 ? Unit(away) : outward;
  float height = Vector3::Dot(middle - there, normal);
  points.push_back({middle - normal * height, normal, height - radius});
}

/// Finds the contact of a sphere with a convex body.
void FindAtSphere(const Polytope& body, const ColliderShape& sphere, float margin, const Vector3& way,
                  std::vector<ContactPoint>& points) {
  int nearest = 0;
  float height = -Mathf::Infinity;
  for (int face = 0; face < static_cast<int>(body.Faces.size()); ++face) {
    const auto& [normal, loop] = body.Faces[face];
    float above = Vector3::Dot(sphere.Middle - body.Corners[loop[0]], normal);
    if (above > height) height = above, nearest = face;
  }
  if (height > sphere.Radius + margin || body.Faces.empty()) return;
  const Vector3& normal = body.Faces[nearest].Normal;
  if (height <= 0) {  // the sphere's middle is inside: push it out through the nearest face
    points.push_back({sphere.Middle - normal * height, normal, height - sphere.Radius});
    return;
  }
  auto closestTo = [&](const Vector3& point) {
    Vector3 closest = point;  // stays unchanged for a point inside
    float distance = Mathf::Infinity;
    for (const auto& [up, loop] : body.Faces) {
      if (Vector3::Dot(point - body.Corners[loop[0]], up) <= 0) continue;
      for (std::size_t i = 2; i < loop.size(); ++i) {
        Vector3 found =
            ClosestPointOnTriangle({body.Corners[loop[0]], body.Corners[loop[i - 1]], body.Corners[loop[i]]}, point);
        float away = (found - point).SqrMagnitude();
        if (away < distance) distance = away, closest = found;
      }
    }
    return closest;
  };
  FindAtSphere(closestTo, normal, sphere.Middle, sphere.Radius, margin, way, points);
}

/// Finds the contact of a sphere with a triangle of a mesh.
void FindAtSphere(const ColliderShape& mesh, int index, const Triangle& triangle, const ColliderShape& sphere,
                  float margin, const Vector3& way, std::vector<ContactPoint>& points) {
  Vector3 outward = NormalOf(triangle);
  float height = Vector3::Dot(outward, sphere.Middle - triangle[0]);
  if (height <= 0 || height > sphere.Radius + margin) return;
  int corners;
  auto closestTo = [&](const Vector3& point) { return ClosestPointOnTriangle(triangle, point, &corners); };
  Vector3 place = NearestPlace(closestTo, sphere.Middle, way);
  if (Vector3::Distance(place, closestTo(place)) > sphere.Radius - Touching) return;
  bool isInside = corners == 7, isSharp = false;
  for (int i = 0; i < 3 && !isInside; ++i) {
    int edge = 1 << i | 1 << (i + 1) % 3;
    isSharp = isSharp || ((corners == edge || (corners & edge) == corners) && mesh.IsSharp(index, i));
  }
  if (isSharp) {
    FindAtSphere(closestTo, outward, sphere.Middle, sphere.Radius, margin, way, points);
  } else {
    points.push_back({sphere.Middle - outward * height, outward, height - sphere.Radius});
  }
}

using Side = ContactFinder::Side;
enum class Form { Sphere, Convex, Mesh };  // in ascending order: the simpler shape of a pair comes first

Form FormOf(const Side& side) {
  if (side.Shape.Is == ColliderShape::Kind::Sphere) return Form::Sphere;
  return side.Shape.Is == ColliderShape::Kind::Mesh && !side.AsHull ? Form::Mesh : Form::Convex;
}

void Fill(Polytope& polytope, const Side& side) {
  side.Shape.Is == ColliderShape::Kind::Box ? polytope.SetBox(side.Shape) : polytope.SetHull(side.Shape);
}

}  // namespace

void ContactFinder::Find(const Side& a, const Side& b, float margin, const Approach& approach,
                         std::vector<ContactPoint>& points) {
  Form formOfA = FormOf(a), formOfB = FormOf(b);
  if (formOfA > formOfB) {
    std::size_t start = points.size();
    Find(b, a, margin, approach.Reversed(), points);
    for (ContactPoint& point : std::span(points).subspan(start)) {
      point.Point += point.Normal * point.Distance;  // moves the point to the surface of the other collider
      point.Normal = -point.Normal;
    }
    return;
  }
  if (formOfA == Form::Mesh) return;
  if (formOfA == Form::Convex) Fill(first, a);
  if (formOfB == Form::Convex) Fill(second, b);
  if ((formOfA == Form::Convex && first.Faces.empty()) || (formOfB == Form::Convex && second.Faces.empty())) return;

  const ColliderShape &one = a.Shape, &other = b.Shape;
  if (formOfB == Form::Mesh) {
    other.VisitTriangles(one.Box.Widened(margin), [&](int index, const Triangle& triangle) {
      if (formOfA == Form::Sphere) {
        FindAtSphere(other, index, triangle, one, margin, approach.Movement, points);
      } else {
        FindOnTriangle(first, second, other, index, triangle, margin, approach, points);
      }
    });
  } else if (formOfB == Form::Sphere) {
    // Treats two spheres as a point and a sphere with the sum of both radii.
    const std::size_t start = points.size();
    FindAtSphere([&](const Vector3&) { return other.Middle; }, Vector3::Up, one.Middle, one.Radius + other.Radius,
                 margin, approach.Movement, points);
    for (ContactPoint& point : std::span(points).subspan(start)) point.Point += point.Normal * other.Radius;
  } else if (formOfA == Form::Sphere) {
    FindAtSphere(second, one, margin, approach.Movement, points);
  } else if (Gap gap = FindGap(first, second, margin); gap.Distance <= margin) {
    ChooseFaceThatIsMet(first, second, approach, gap);
    if (!WouldStrikeInPassing(first, second, approach, gap)) AddPoints(first, second, gap, margin, points);
  }
}

bool ContactFinder::Overlap(const Side& a, const Side& b) {
  Form formOfA = FormOf(a), formOfB = FormOf(b);
  if (formOfA > formOfB) return Overlap(b, a);
  if (formOfA == Form::Mesh) return false;
  if (formOfA == Form::Sphere && !(b.Shape.Is == ColliderShape::Kind::Mesh && b.AsHull)) {
    return b.Shape.TouchesSphere(a.Shape.Middle, a.Shape.Radius);
  }
  if (formOfA == Form::Sphere) {
    std::vector<ContactPoint> points;
    Find(a, b, 0, {}, points);
    return !points.empty();
  }
  Fill(first, a);
  if (first.Faces.empty()) return false;
  bool overlap = false;
  if (formOfB == Form::Mesh) {
    b.Shape.VisitTriangles(a.Shape.Box, [&](int, const Triangle& triangle) {
      if (overlap) return;
      second.SetTriangle(triangle);
      overlap = FindGap(first, second, 0).Distance <= 0;
    });
  } else {
    Fill(second, b);
    overlap = !second.Faces.empty() && FindGap(first, second, 0).Distance <= 0;
  }
  return overlap;
}

}  // namespace platform
