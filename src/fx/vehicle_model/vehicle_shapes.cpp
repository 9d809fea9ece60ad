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

void AddTrack(SolidMesh& hull, const HullKind& kind, float side) {
  enum { Paint, Tracks };
  const float middle = side * kind.TrackPlace(), outside = middle + side * 0.3f, end = kind.Length / 2 - 0.05f;
  hull.Add(Tracks,
           {Level{0, 0.3f, 0.65f - end, end - 0.65f, middle}, Level{0.45f, 0.3f, -end, end, middle},
            Level{0.9f, 0.3f, -end, end, middle}},
           Dark);
  const float first = 0.67f - end, step = -2 * first / static_cast<float>(kind.Wheels - 1);
  for (int wheel = 0; wheel < kind.Wheels; ++wheel) {
    const Vector3 axle(outside, 0.42f, first + wheel * step), out(side * 0.03f, 0, 0);
    hull.Add(Tracks, {Ring(axle, 0.36f, out), Ring(axle + out, 0.34f, out)}, Steel);
    hull.Add(Tracks, {Ring(axle + out, 0.15f, out), Ring(axle + out * 2, 0.13f, out)}, Dark);
  }
  for (int plate = 0; plate < kind.Plates; ++plate) {
    const float length = 2 * end / static_cast<float>(kind.Plates), place = outside + side * 0.12f;
    const float back = plate * length - end, front = back + length - 0.08f;
    hull.Add(Paint, {Level{0.4f, 0.05f, back, front, place}, Level{0.84f, 0.05f, back, front, place}});
  }
}

}  // namespace

Ref<Mesh> VehicleShapes::Hull(const HullKind& kind) {
  enum { Paint, Tracks, Side, Parts };
  SolidMesh hull(Parts);
  const float half = kind.Width / 2, end = kind.Length / 2, roof = kind.Height;
  hull.Add(Paint,
           {Level{0.35f, half - 0.5f, 0.4f - end, end - 0.5f}, Level{0.86f, half - 0.5f, 0.1f - end, end - 0.1f}},
           Shaded);
  hull.Add(Paint, {Level{0.84f, half, -end, end}, Level{1.2f, half, -end, end},
                   Level{roof, half - 0.25f, 0.15f - end, end - kind.Nose}});
  for (float place : {0.35f, 0.6f, 0.85f}) {  // grilles above the engine
    const float back = place - end, front = back + 0.12f;
    hull.Add(Paint, {Level{roof - 0.01f, 0.6f, back, front}, Level{roof + 0.05f, 0.6f, back, front}}, Shaded);
  }
  const float band = half + 0.03f, bow = end + 0.03f;
  hull.Add(Side, {Level{0.85f, band, -bow, bow}, Level{1.19f, band, -bow, bow}});
  for (float side : {-1.0f, 1.0f}) AddTrack(hull, kind, side);
  return hull.Make();
}

Ref<Mesh> VehicleShapes::Turret(const GunKind& kind) {
  enum { Paint, Side, Parts };
  SolidMesh turret(Parts);
  const auto [width, roof, length] = kind.Turret;
  const float back = 0.2f - length / 2, front = 0.2f + length / 2, muzzle = kind.Barrel;
  turret.Add(Paint, {Level{-0.02f, width / 2, back, front}, Level{roof, width * 0.3f, back + 0.2f, front - 0.8f}});
  turret.Add(Side, {Level{roof - 0.01f, width * 0.25f, back + 0.32f, back + 0.52f},
                    Level{roof + 0.04f, width * 0.24f, back + 0.34f, back + 0.5f}});
  auto addTube = [&](float from, float to, float radius, const Color& tint) {
    const float height = kind.Muzzle().Y;
    turret.Add(Paint,
               {Ring({0, height, from}, radius, Vector3::Forward), Ring({0, height, to}, radius, Vector3::Forward)},
               tint);
  };
  addTube(front - 0.6f, front + 0.1f, kind.Radius * 2, Shaded);
  addTube(front + 0.1f, muzzle - 0.4f, kind.Radius, Shaded);
  addTube(muzzle - 0.4f, muzzle, kind.Radius * 1.7f, Dark);
  return turret.Make();
}

}  // namespace game
