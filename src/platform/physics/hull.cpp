/*
 * Computes convex hulls with Bullet, either as corners with faces or as a list of triangles.
 * `FindHull` does the work on indexes of the given points, which `HullAround` turns into positions
 * and `Physics::ConvexHull` into triangles. Points that enclose no volume give an empty result.
 */
#include "platform/physics/hull.h"

#include <LinearMath/btConvexHullComputer.h>

#include <algorithm>
#include <cmath>

#include "platform/physics/physics.h"

namespace platform {
namespace {

/// A hull whose corners are indexes of the given points.
struct HullFaces {
  std::vector<int> Corners;             // indexes of the given points
  std::vector<std::vector<int>> Faces;  // indexes of Corners
};

HullFaces FindHull(std::span<const Vector3> points) {
  std::vector<float> coordinates;
  std::vector<int> numbers;
  for (int i = 0; i < static_cast<int>(points.size()); ++i) {
    const Vector3& p = points[i];
    if (!std::isfinite(p.X) || !std::isfinite(p.Y) || !std::isfinite(p.Z)) continue;
    coordinates.insert(coordinates.end(), {p.X, p.Y, p.Z});
    // Leads from the compacted coordinates back to the given points: if only point 2 is not
    // finite, point 3 is stored third and `numbers[2]` is 3.
    numbers.push_back(i);
  }
  if (numbers.size() < 4) return {};
  btConvexHullComputer computer;
  computer.compute(coordinates.data(), 3 * sizeof(float), static_cast<int>(numbers.size()), 0, 0);

  HullFaces hull;
  for (int i = 0; i < computer.original_vertex_index.size(); ++i) {
    hull.Corners.push_back(numbers[computer.original_vertex_index[i]]);
  }
  double volume = 0;  // six times the volume
  for (int i = 0; i < computer.faces.size(); ++i) {
    auto& face = hull.Faces.emplace_back();
    const auto* first = &computer.edges[computer.faces[i]];
    // The test for an empty face lets the loop begin, since `edge` equals `first` then as well.
    for (const auto* edge = first; face.empty() || edge != first; edge = edge->getNextEdgeOfFace()) {
      face.push_back(edge->getSourceVertex());
    }
    // Measured from a corner of the hull, a flat hull adds up to about zero wherever it lies.
    auto from = [&](int corner) { return points[hull.Corners[face[corner]]] - points[hull.Corners[0]]; };
    for (int c = 2; c < static_cast<int>(face.size()); ++c) {
      volume += Vector3::Dot(from(0), Vector3::Cross(from(c - 1), from(c)));
    }
  }
  return volume > 0 ? hull : HullFaces();
}

}  // namespace

Hull HullAround(std::span<const Vector3> points) {
  HullFaces found = FindHull(points);
  Hull hull{{}, std::move(found.Faces)};
  for (int corner : found.Corners) hull.Corners.push_back(points[corner]);
  return hull;
}

Hull SimpleHullAround(std::span<const Vector3> points) {
  constexpr int directions = 40;
  Hull exact = HullAround(points);
  if (exact.Corners.size() <= directions) return exact;
  std::vector<Vector3> farthest;
  for (int i = 0; i < directions; ++i) {  // directions on a spiral from pole to pole
    // The heights run from 0.975 down to -0.975, so the root below never gets a negative number.
    float height = 1 - (2 * i + 1.0f) / directions, around = 2.3999632f * i;
    float side = std::sqrt(1 - height * height);
    Vector3 direction{side * std::cos(around), height, side * std::sin(around)};
    // Several directions may pick the same corner, so 40 is only the upper limit. The simple hull
    // lies within the exact one, because it uses corners of that.
    farthest.push_back(*std::max_element(exact.Corners.begin(), exact.Corners.end(), [&](auto& a, auto& b) {
      return Vector3::Dot(a, direction) < Vector3::Dot(b, direction);
    }));
  }
  Hull simple = HullAround(farthest);
  // If the chosen corners enclose no volume, the exact hull is used despite its size.
  return simple.Corners.empty() ? exact : simple;
}

std::vector<int> Physics::ConvexHull(std::span<const Vector3> points) {
  HullFaces hull = FindHull(points);
  std::vector<int> triangles;
  for (auto& face : hull.Faces) {
    // Splits each face into a fan around its first corner: 0, 1, 2, 3 becomes 0, 1, 2 and 0, 2, 3.
    for (std::size_t i = 2; i < face.size(); ++i) {
      for (int corner : {face[0], face[i - 1], face[i]}) triangles.push_back(hull.Corners[corner]);
    }
  }
  return triangles;
}

}  // namespace platform
