/*
 * Computes the centre of mass, the principal axes and the inertia per kilogram of a body from its
 * solid colliders. Each shape adds its volume and its first and second moments to one sum, spheres
 * by formula and the others as tetrahedra fanned out from the body's origin. The sum is then
 * divided by the volume, moved to the centre and diagonalized. Colliders that overlap count twice
 * where they do, since the moments are simply added.
 */
#include "platform/physics/mass_properties.h"

#include <array>

#include "platform/physics/contact_finder.h"
#include "platform/physics/physics_world.h"

namespace platform {
namespace {

using Row = std::array<double, 3>;
using Matrix3 = std::array<Row, 3>;

/// The volume, and the integrals of x and of x·xᵀ over it.
struct Moments {
  double Volume = 0;
  Row First{};
  Matrix3 Second{};

  // The volume is a signed sixth of the determinant: corners (1,0,0), (0,1,0), (0,0,1) give 1/6,
  // and swapping two of them gives −1/6. Because of the sign the origin may lie outside the shape:
  // the parts between the origin and the near faces cancel out.
  void AddTetrahedron(const Row& a, const Row& b, const Row& c) {  // the fourth corner is the origin
    double volume =
        (a[0] * (b[1] * c[2] - b[2] * c[1]) + a[1] * (b[2] * c[0] - b[0] * c[2]) + a[2] * (b[0] * c[1] - b[1] * c[0])) /
        6;
    Volume += volume;
    for (int i = 0; i < 3; ++i) {
      First[i] += volume / 4 * (a[i] + b[i] + c[i]);
      for (int j = 0; j < 3; ++j) {
        double squares = a[i] * a[j] + b[i] * b[j] + c[i] * c[j];
        Second[i][j] += volume / 20 * (squares + (a[i] + b[i] + c[i]) * (a[j] + b[j] + c[j]));
      }
    }
  }
  void Add(const Moments& shape) {  // a mirrored shape has a negative volume, so its sign is reversed
    double sign = shape.Volume < 0 ? -1 : 1;
    Volume += sign * shape.Volume;
    for (int i = 0; i < 3; ++i) {
      First[i] += sign * shape.First[i];
      for (int j = 0; j < 3; ++j) Second[i][j] += sign * shape.Second[i][j];
    }
  }
  void AddSphere(const Row& middle, double radius) {
    double volume = 4.0 / 3 * 3.14159265358979 * radius * radius * radius;
    Volume += volume;
    for (int i = 0; i < 3; ++i) {
      First[i] += volume * middle[i];
      for (int j = 0; j < 3; ++j) {
        // For a solid sphere the mean of x² about its middle is r²/5, and the mixed products about
        // the middle are zero.
        Second[i][j] += volume * (middle[i] * middle[j] + (i == j ? radius * radius / 5 : 0));
      }
    }
  }
};

/// Diagonalizes a symmetric matrix (Jacobi). The columns of the result are its axes.
Matrix3 Diagonalize(Matrix3& m) {
  // Each step turns the plane of the largest element off the diagonal so that this element becomes
  // zero. The eigenvalues end up on the diagonal of `m`, which the caller reads afterwards.
  Matrix3 axes{Row{1, 0, 0}, Row{0, 1, 0}, Row{0, 0, 1}};
  for (int step = 0; step < 30; ++step) {
    int p = 0, q = 1;
    if (std::fabs(m[0][2]) > std::fabs(m[p][q])) q = 2;
    if (std::fabs(m[1][2]) > std::fabs(m[p][q])) p = 1, q = 2;
    // The limit is relative to the trace, which rotations keep, so it suits small and large bodies
    // alike. It also stops before the division by m[p][q] when that is zero.
    if (std::fabs(m[p][q]) <= 1e-7 * (m[0][0] + m[1][1] + m[2][2])) break;
    double half = (m[q][q] - m[p][p]) / (2 * m[p][q]);
    // Takes the smaller of the two possible rotations, at most 45°. With equal diagonal elements
    // `half` is 0 and the tangent 1, which is exactly 45°.
    double tangent = (half >= 0 ? 1 : -1) / (std::fabs(half) + std::sqrt(half * half + 1));
    double cosine = 1 / std::sqrt(tangent * tangent + 1), sine = tangent * cosine;
    auto turn = [&](double& a, double& b) {
      double old = a;
      a = cosine * old - sine * b;
      b = sine * old + cosine * b;
    };
    for (int i = 0; i < 3; ++i) turn(m[i][p], m[i][q]);
    for (int i = 0; i < 3; ++i) turn(m[p][i], m[q][i]);
    for (int i = 0; i < 3; ++i) turn(axes[i][p], axes[i][q]);
  }
  return axes;
}

}  // namespace

MassProperties MassPropertiesOf(const Rigidbody& body) {
  PhysicsWorld& world = PhysicsWorld::Current();
  world.Update();
  Vector3 origin = body.Position();
  // Rotation and position are undone but scale is not, so the results are in unscaled local space.
  Quaternion back = Quaternion::Inverse(body.Rotation().Normalized());
  auto local = [&](const Vector3& point) {
    Vector3 p = back * (point - origin);
    return Row{p.X, p.Y, p.Z};
  };
  Moments moments;
  Polytope polytope;
  for (const PlacedCollider& place : world.Colliders()) {
    if (place.Body != &body || !place.IsSolid()) continue;
    const ColliderShape& shape = place.Shape;
    if (shape.Is == ColliderShape::Kind::Sphere) {
      moments.AddSphere(local(shape.Middle), shape.Radius);
      continue;
    }
    shape.Is == ColliderShape::Kind::Box ? polytope.SetBox(shape) : polytope.SetHull(shape);
    // Summed separately for each collider, so that Add can judge the sign of the whole shape.
    // Added directly, a mirrored collider would take volume away from the others.
    Moments solid;
    for (const auto& [normal, loop] : polytope.Faces) {
      for (std::size_t i = 2; i < loop.size(); ++i) {
        Row a = local(polytope.Corners[loop[0]]), b = local(polytope.Corners[loop[i - 1]]),
            c = local(polytope.Corners[loop[i]]);
        solid.AddTetrahedron(a, b, c);
      }
    }
    moments.Add(solid);
  }

  MassProperties result;
  double volume = moments.Volume;
  // Written as a negation so that NaN is caught too. The result then keeps its absent inertia.
  if (!(volume > 0) || !std::isfinite(volume)) return result;
  Row center;
  for (int i = 0; i < 3; ++i) center[i] = moments.First[i] / volume;
  Matrix3 spread;  // distribution of the mass around the centre, per kilogram
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) spread[i][j] = moments.Second[i][j] / volume - center[i] * center[j];
  }
  Matrix3 axes = Diagonalize(spread);
  // The inertia about one axis is the sum of the spreads along the other two. A box with sides 1,
  // 2 and 3 has spreads 1/12, 4/12 and 9/12, so about its first axis it has 13/12 per kilogram.
  auto inertia = [&](int a, int b) { return static_cast<float>(spread[a][a] + spread[b][b]); };
  auto axis = [&](int i) {
    return Vector3(static_cast<float>(axes[0][i]), static_cast<float>(axes[1][i]), static_cast<float>(axes[2][i]));
  };
  result.Center = {static_cast<float>(center[0]), static_cast<float>(center[1]), static_cast<float>(center[2])};
  result.Inertia = Vector3{inertia(1, 2), inertia(0, 2), inertia(0, 1)};
  // Two axes fix the rotation. The third may come out reversed, which does not matter, as inertia
  // is the same about an axis and its opposite.
  result.Axes = Quaternion::LookRotation(axis(2), axis(1));
  return result;
}

}  // namespace platform
