#include "fx/vehicle_model/vehicle_shapes.h"

#include <algorithm>

namespace game {
namespace {

using Outline = std::vector<Vector3>;

/// A rectangle that lies at a height.
struct Level {
  float Y, HalfWidth, Back, Front, Middle = 0;
  operator Outline() const {
    const float left = Middle - HalfWidth, right = Middle + HalfWidth;
    return {{left, Y, Back}, {left, Y, Front}, {right, Y, Front}, {right, Y, Back}};
  }
};

/// An octagon that looks along an axis.
Outline Ring(const Vector3& middle, float radius, const Vector3& axis) {
  const Quaternion turn = Quaternion::LookRotation(axis);
  Outline ring;
  for (int i = 0; i < 8; ++i) {
    const float angle = (i + 0.5f) * 45 * Mathf::Deg2Rad;
    ring.push_back(middle + turn * Vector3(std::cos(angle), std::sin(angle), 0) * radius);
  }
  return ring;
}

Vector3 MiddleOf(const Outline& outline) {
  Vector3 sum;
  for (const Vector3& corner : outline) sum += corner;
  return sum / static_cast<float>(outline.size());
}

/// Puts a mesh together from solids. Each face has corners of its own, for their normals.
class SolidMesh {
 public:
  explicit SolidMesh(int parts) : triangles(static_cast<std::size_t>(parts)) {}

  /// From outline to outline, all with as many corners. The tint is multiplied with the colour of the material.
  void Add(int part, const std::vector<Outline>& outlines, const Color& tint = Color::White) {
    for (std::size_t i = 1; i < outlines.size(); ++i) {
      const Outline &from = outlines[i - 1], &to = outlines[i];
      const Vector3 middle = (MiddleOf(from) + MiddleOf(to)) / 2;
      if (i == 1) AddFace(part, from, middle, tint);
      if (i + 1 == outlines.size()) AddFace(part, to, middle, tint);
      for (std::size_t k = 0, next = 1; k < from.size(); ++k, next = (next + 1) % from.size())
        AddFace(part, {from[k], from[next], to[next], to[k]}, middle, tint);
    }
  }

  Ref<Mesh> Make() const {
    Ref<Mesh> mesh = New<Mesh>();
    mesh->SetVertices(vertices);
    mesh->SetNormals(normals);
    mesh->SetColors(colors);
    mesh->SetSubMeshCount(static_cast<int>(triangles.size()));
    for (std::size_t i = 0; i < triangles.size(); ++i) mesh->SetTriangles(triangles[i], static_cast<int>(i));
    mesh->RecalculateBounds();
    return mesh;
  }

 private:
  void AddFace(int part, Outline corners, const Vector3& inside, const Color& tint) {
    Vector3 normal = Vector3::Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized();
    if (Vector3::Dot(normal, corners[0] - inside) < 0) {
      std::ranges::reverse(corners);
      normal = -normal;
    }
    const int first = static_cast<int>(vertices.size()), count = static_cast<int>(corners.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    normals.insert(normals.end(), corners.size(), normal);
    colors.insert(colors.end(), corners.size(), tint);
    for (int i = 2; i < count; ++i)
      At(triangles, part).insert(triangles[part].end(), {first, first + i - 1, first + i});
  }

  Outline vertices, normals;
  std::vector<Color> colors;
  std::vector<std::vector<int>> triangles;
};

constexpr Color Shaded{0.7f, 0.7f, 0.7f}, Dark{0.2f, 0.21f, 0.23f}, Steel{0.33f, 0.34f, 0.36f};

void AddTrack(SolidMesh& hull, float side) {
  constexpr int tracks = 1;
  const float middle = side * 1.2f, outside = side * 1.5f;
  hull.Add(tracks,
           {Level{0, 0.3f, -1.7f, 1.7f, middle}, Level{0.45f, 0.3f, -2.35f, 2.35f, middle},
            Level{0.9f, 0.3f, -2.35f, 2.35f, middle}},
           Dark);
  for (int wheel = -2; wheel <= 2; ++wheel) {
    const Vector3 axle(outside, 0.42f, wheel * 0.84f), out(side * 0.03f, 0, 0);
    hull.Add(tracks, {Ring(axle, 0.36f, out), Ring(axle + out, 0.34f, out)}, Steel);
    hull.Add(tracks, {Ring(axle + out, 0.15f, out), Ring(axle + out * 2, 0.13f, out)}, Dark);
  }
}

}  // namespace

Ref<Mesh> VehicleShapes::Hull() {
  enum { Paint, Tracks, Side, Parts };
  SolidMesh hull(Parts);
  hull.Add(Paint, {Level{0.35f, 0.9f, -2, 1.9f}, Level{0.86f, 0.9f, -2.3f, 2.3f}}, Shaded);
  hull.Add(Paint, {Level{0.84f, 1.4f, -2.4f, 2.4f}, Level{1.2f, 1.4f, -2.4f, 2.4f}, Level{1.6f, 1.15f, -2.25f, 1.35f}});
  for (float place : {-2.05f, -1.8f, -1.55f})  // grilles above the engine
    hull.Add(Paint, {Level{1.59f, 0.6f, place, place + 0.12f}, Level{1.65f, 0.6f, place, place + 0.12f}}, Shaded);
  hull.Add(Side, {Level{0.85f, 1.43f, -2.43f, 2.43f}, Level{1.19f, 1.43f, -2.43f, 2.43f}});
  for (float side : {-1.0f, 1.0f}) AddTrack(hull, side);
  return hull.Make();
}

Ref<Mesh> VehicleShapes::Turret() {
  enum { Paint, Side, Parts };
  SolidMesh turret(Parts);
  turret.Add(Paint, {Level{-0.02f, 0.9f, -1, 1.4f}, Level{0.7f, 0.55f, -0.8f, 0.6f}});
  turret.Add(Side, {Level{0.69f, 0.46f, -0.68f, -0.48f}, Level{0.74f, 0.44f, -0.66f, -0.5f}});
  auto addTube = [&](float from, float to, float radius, const Color& tint) {
    turret.Add(Paint, {Ring({0, 0.3f, from}, radius, Vector3::Forward), Ring({0, 0.3f, to}, radius, Vector3::Forward)},
               tint);
  };
  addTube(0.8f, 1.5f, 0.2f, Shaded);
  addTube(1.5f, 2.6f, 0.1f, Shaded);
  addTube(2.6f, 3, 0.17f, Dark);  // ends at the muzzle
  return turret.Make();
}

}  // namespace game
