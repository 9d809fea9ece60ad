/*
 * Places a collider's shape in the world and tests it against rays and spheres. `Place` must run
 * first: it fills the fields for one kind of shape and sets `Is` last, once the numbers have
 * proved finite. The tests choose their method by `Is`, and a shape of kind `None` is never hit.
 * Boxes and spheres are tested in world space, while a ray against a mesh is taken into the mesh's
 * space and its hit is brought back.
 */
#include "platform/physics/collider_shape.h"

#include "platform/core/transform.h"
#include "platform/physics/collider.h"

namespace platform {
namespace {

Vector3 Absolute(const Vector3& v) { return {std::fabs(v.X), std::fabs(v.Y), std::fabs(v.Z)}; }

/// Returns the half size of an axis-aligned box around a box that a matrix has rotated and scaled.
Vector3 HalfSizeOf(const Matrix4x4& m, const Vector3& half) {
  // Each column is the image of one local axis, and the absolute values add up its greatest reach.
  // A box with half size 1 turned by 45 degrees reaches 0.707 + 0.707 = 1.414.
  return Absolute({m.M00, m.M10, m.M20}) * half.X + Absolute({m.M01, m.M11, m.M21}) * half.Y +
         Absolute({m.M02, m.M12, m.M22}) * half.Z;
}

AxisBox Transformed(const Matrix4x4& matrix, const AxisBox& box) {
  Vector3 low = box.Min(), high = box.Max();
  // An empty box yields NaN here, as infinity and minus infinity are added. `IsFinite` then
  // rejects it.
  Vector3 middle = matrix.MultiplyPoint3x4((low + high) * 0.5f), half = HalfSizeOf(matrix, (high - low) * 0.5f);
  return {middle - half, middle + half};
}

bool IsFinite(const AxisBox& box) {
  float sum = 0;  // NaN or infinite if one of the numbers is
  // Multiplying by 0 turns finite numbers into 0 and the others into NaN, so large finite limits
  // cannot overflow the sum.
  for (int i = 0; i < 3; ++i) sum += box.Low[i] * 0 + box.High[i] * 0;
  return sum == 0;
}

}  // namespace

void ColliderShape::Place(const ShapeSource& source, const Transform& transform) {
  Is = Kind::None;
  if (source.Is == ShapeSource::Kind::Mesh) {
    Mesh = CollisionMeshOf(*source.Mesh);
    ToWorld = transform.LocalToWorldMatrix();
    ToLocal = ToWorld.Inverse();
    if (!Mesh || ToLocal.M33 == 0) return;
    // The triple product of the transformed axes is negative if the matrix swaps left and right. A
    // scale of (-1, 1, 1) does so, while (-1, -1, 1) does not.
    isMirrored =
        Vector3::Dot(Vector3::Cross(ToWorld.MultiplyVector(Vector3::Right), ToWorld.MultiplyVector(Vector3::Up)),
                     ToWorld.MultiplyVector(Vector3::Forward)) < 0;
    Box = Transformed(ToWorld, Mesh->Triangles.Box());
    // The way back is checked too, because a tiny scale can give a finite world box but an
    // overflowing inverse.
    if (IsFinite(Box) && IsFinite(Transformed(ToLocal, Box))) Is = Kind::Mesh;
    return;
  }
  Middle = transform.TransformPoint(source.Center);
  Vector3 scale = Absolute(transform.LossyScale()), extent;
  if (source.Is == ShapeSource::Kind::Sphere) {
    // The sphere stays round under uneven scale: radius 0.5 with scale (1, -3, 2) becomes 1.5.
    Radius = std::fabs(source.Size.X) * std::max({scale.X, scale.Y, scale.Z});
    extent = {Radius, Radius, Radius};
  } else {
    Quaternion rotation = transform.Rotation().Normalized();
    Axes[0] = rotation * Vector3::Right;
    Axes[1] = rotation * Vector3::Up;
    Axes[2] = rotation * Vector3::Forward;
    Half = Vector3::Scale(Absolute(source.Size), scale) * 0.5f;
    extent = Absolute(Axes[0]) * Half.X + Absolute(Axes[1]) * Half.Y + Absolute(Axes[2]) * Half.Z;
  }
  Box = {Middle - extent, Middle + extent};
  if (IsFinite(Box)) Is = source.Is == ShapeSource::Kind::Sphere ? Kind::Sphere : Kind::Box;
}

AxisBox ColliderShape::LocalBox(const AxisBox& world) const { return Transformed(ToLocal, world); }

bool ColliderShape::Raycast(const Vector3& origin, const Vector3& direction, float limit, ShapeHit& hit) const {
  switch (Is) {
    case Kind::Box:
      return RaycastBox(origin, direction, limit, hit);
    case Kind::Sphere:
      return RaycastSphere(origin, direction, limit, hit);
    case Kind::Mesh:
      return RaycastMesh(origin, direction, limit, hit);
    case Kind::None:
      break;
  }
  return false;
}

bool ColliderShape::RaycastBox(const Vector3& origin, const Vector3& direction, float limit, ShapeHit& hit) const {
  // Each axis has two opposite faces. The ray is inside the box while it is between the faces of all three axes. So it
  // enters the box where it passes the last of the three front faces.
  float from[3], way[3], enter = -Mathf::Infinity, leave = Mathf::Infinity;
  int face = -1;
  for (int axis = 0; axis < 3; ++axis) {
    from[axis] = Vector3::Dot(origin - Middle, Axes[axis]);
    way[axis] = Vector3::Dot(direction, Axes[axis]);
    float half = Along(Half, axis);
    // A ray parallel to these faces either misses the box or is not limited by this axis.
    // Returning or skipping here also avoids a division by zero.
    if (way[axis] == 0) {
      if (std::fabs(from[axis]) > half) return false;
      continue;
    }
    float side = way[axis] > 0 ? half : -half;
    // With a half size of 1, a ray from -5 with direction 1 passes the faces at distances 4 and 6.
    float first = (-side - from[axis]) / way[axis], last = (side - from[axis]) / way[axis];
    if (first > enter) {
      enter = first;
      face = axis;
    }
    if (last < leave) leave = last;
  }
  // Written as a negation so that NaN counts as a miss. A ray that starts inside has a negative
  // `enter` and misses too. Past this line, `face` is a valid axis, as it is set whenever `enter`
  // is.
  if (!(enter >= 0 && enter <= leave && enter <= limit)) return false;
  // Copies the coordinate perpendicular to the face without rounding, so that everything on an upright box gets the
  // same height.
  hit.Distance = enter;
  hit.Point = Middle;
  for (int axis = 0; axis < 3; ++axis) {
    float half = Along(Half, axis);
    float place = axis == face ? (way[axis] > 0 ? -half : half) : from[axis] + way[axis] * enter;
    hit.Point += Axes[axis] * place;
  }
  hit.Normal = way[face] > 0 ? Vector3::Zero - Axes[face] : Axes[face];
  hit.Triangle = -1;
  return true;
}

bool ColliderShape::RaycastSphere(const Vector3& origin, const Vector3& direction, float limit, ShapeHit& hit) const {
  Vector3 from = origin - Middle;
  // This holds only for a direction of length 1.
  float way = -Vector3::Dot(from, direction);  // distance along the ray to its point nearest to the middle
  float beside = (from + direction * way).SqrMagnitude(), square = Radius * Radius;
  // `beside` is the squared distance between the ray's line and the middle. A ray that starts
  // inside the sphere does not hit it.
  if (!(beside < square) || from.SqrMagnitude() < square) return false;
  // With radius 2 and a middle 5 straight ahead, `way` is 5, `beside` is 0 and the distance is 3.
  float distance = way - std::sqrt(square - beside);
  if (!(distance >= 0 && distance <= limit)) return false;
  Vector3 normal = Unit(from + direction * distance);
  hit = {distance, Middle + normal * Radius, normal};
  return true;
}

bool ColliderShape::RaycastMesh(const Vector3& origin, const Vector3& direction, float limit, ShapeHit& hit) const {
  // The local direction is deliberately not normalised, so distances keep their world meaning: at
  // scale 2 it has length 0.5, and a distance of 6 covers 3 local units.
  auto found = Mesh->Triangles.Raycast(ToLocal.MultiplyPoint3x4(origin), ToLocal.MultiplyVector(direction), limit);
  if (found.Triangle < 0) return false;
  const auto& [a, b, c] = found.Corners;
  Vector3 normal = Vector3::Cross(b - a, c - a);
  hit.Distance = found.Distance;
  hit.Point = ToWorld.MultiplyPoint3x4(a + (b - a) * found.B + (c - a) * found.C);
  // Normals need the transposed inverse to stay perpendicular under uneven scale. It also keeps
  // them on the same side of the surface when the mesh is mirrored.
  hit.Normal = Unit(ToLocal.Transpose().MultiplyVector(Unit(normal)));
  hit.Triangle = found.Triangle;
  hit.B = found.B;
  hit.C = found.C;
  return true;
}

bool ColliderShape::TouchesSphere(const Vector3& point, float radius) const {
  if (Is == Kind::Sphere) return Vector3::Distance(point, Middle) <= radius + Radius;
  if (Is == Kind::Box) {
    float square = 0;
    for (int axis = 0; axis < 3; ++axis) {
      // Only axes on which the point lies beyond the faces add to the distance. Excesses of 3 and
      // 4 give 25, which a radius of 5 just reaches; a point inside gives 0.
      float outside = std::fabs(Vector3::Dot(point - Middle, Axes[axis])) - Along(Half, axis);
      if (outside > 0) square += outside * outside;
    }
    return square <= radius * radius;
  }
  if (Is == Kind::None) return false;
  bool touches = false;
  Vector3 reach{radius, radius, radius};
  // Only the surface counts for a mesh: a sphere inside it that reaches no triangle does not
  // touch.
  VisitTriangles({point - reach, point + reach}, [&](int, const Triangle& triangle) {
    touches = touches || (ClosestPointOnTriangle(triangle, point) - point).SqrMagnitude() <= radius * radius;
  });
  return touches;
}

bool ColliderShape::MeetsSphere(const Vector3& from, const Vector3& to, float radius) const {
  if (Is == Kind::Sphere) {
    return Vector3::Distance(ClosestPointOnSegment(from, to, Middle), Middle) <= radius + Radius;
  }
  bool meets = false;
  auto test = [&](const Triangle& triangle) {
    Vector3 normal = Vector3::Cross(triangle[1] - triangle[0], triangle[2] - triangle[0]);
    // A face counts only if the path runs against its normal. A sphere that rests or moves away
    // therefore meets no box or mesh, even if it overlaps one.
    meets =
        meets || (Vector3::Dot(normal, to - from) < 0 && SqrDistanceToTriangle(from, to, triangle) <= radius * radius);
  };
  if (Is == Kind::Box) {
    for (int axis = 0; axis < 3; ++axis) {
      for (float side : {-1.0f, 1.0f}) {
        // Flipping `u` together with the side reverses the winding, so the normals of both
        // triangles point out of the box on either side.
        Vector3 u = Axes[(axis + 1) % 3] * (Along(Half, (axis + 1) % 3) * side);
        Vector3 v = Axes[(axis + 2) % 3] * Along(Half, (axis + 2) % 3);
        Vector3 middle = Middle + Axes[axis] * (Along(Half, axis) * side);
        test({middle - u - v, middle + u - v, middle + u + v});
        test({middle - u - v, middle + u + v, middle - u + v});
      }
    }
  } else if (Is == Kind::Mesh) {
    Vector3 reach{radius, radius, radius};
    // The search box covers the whole path, widened by the radius.
    VisitTriangles({Vector3::Min(from, to) - reach, Vector3::Max(from, to) + reach},
                   [&](int, const Triangle& triangle) { test(triangle); });
  }
  return meets;
}

}  // namespace platform
