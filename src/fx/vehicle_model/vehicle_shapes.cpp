/*
 * Builds the hull and turret meshes from convex solids. Hull and Turret describe each solid as a
 * row of outlines, and SolidMesh joins neighbouring outlines with faces, collects them in parallel
 * vertex arrays and copies these into a Mesh in Make. The local enums choose the submesh and thus
 * the material slot, so their order is that of the materials. Bones are numbered in the order of
 * the BeginBone calls; reordering the calls for wheels would attach them to other bones.
 */
#include "fx/vehicle_model/vehicle_shapes.h"

#include <algorithm>

namespace game {
namespace {

using Outline = std::vector<Vector3>;

/// A horizontal rectangle at a given height.
struct Level {
  // X runs from Middle - HalfWidth to Middle + HalfWidth, and Back and Front are positions on Z.
  // The corners start at the left back for every level, so corner k of one level lies below corner
  // k of the next, as SolidMesh::Add needs.
  float Y, HalfWidth, Back, Front, Middle = 0;
  operator Outline() const {
    const float left = Middle - HalfWidth, right = Middle + HalfWidth;
    return {{left, Y, Back}, {left, Y, Front}, {right, Y, Front}, {right, Y, Back}};
  }
};

/// Returns an octagon perpendicular to an axis.
Outline Ring(const Vector3& middle, float radius, const Vector3& axis) {
  // The circle is computed in the XY plane; this rotation takes its normal, Z, to the axis.
  const Quaternion turn = Quaternion::LookRotation(axis);
  Outline ring;
  for (int i = 0; i < 8; ++i) {
    // The half step puts the corners at 22.5, 67.5, 112.5 degrees and so on, so the octagon has a
    // flat edge at the top and bottom instead of a corner.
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

/// Returns texture coordinates for patterns. They are projected onto each face along the axis that it faces most.
Vector2 PatternPlace(const Vector3& place, const Vector3& normal) {
  // One unit of texture coordinates spans 3 metres, whatever the size of the face, so patterns
  // have the same scale on all solids.
  constexpr float width = 3;
  const float x = std::fabs(normal.X), y = std::fabs(normal.Y), z = std::fabs(normal.Z);
  // Only the sizes of the components are compared, so the normal need not have unit length and its
  // sign does not matter. Y wins ties.
  return (y >= std::max(x, z) ? Vector2(place.X, place.Z) : Vector2(x > z ? place.Z : place.X, place.Y)) / width;
}

/// Builds a mesh from solids. Each face has corners of its own, for their normals.
class SolidMesh {
 public:
  // The number of submeshes is fixed here, so a part that gets no faces still keeps its slot.
  explicit SolidMesh(int parts) : triangles(static_cast<std::size_t>(parts)) {}

  /// All solids that are added afterwards move with a bone at this position.
  void BeginBone(const Vector3& place) {
    // The index is read before the bindpose is appended, so it is that of the new bone.
    weight = {{1}, {static_cast<int>(bindposes.size())}};
    // Moves the bone's position to the origin, so that a rotation of the bone turns its solids
    // about this point.
    bindposes.push_back(Matrix4x4::Translate(-place));
  }
  void EndBone() { weight = {}; }

  /// Connects the outlines, which must have the same number of corners. The tint multiplies the colour of the material.
  void Add(int part, const std::vector<Outline>& outlines, const Color& tint = Color::White,
           const std::optional<Vector2>& uv = {}) {
    // The middle is computed for each pair of outlines, so just the slab between two neighbours
    // has to be convex, not the whole solid. Three outlines of four corners give two rings of four
    // sides and two end faces, ten faces in all. Fewer than two outlines add nothing.
    for (std::size_t i = 1; i < outlines.size(); ++i) {
      const Outline &from = outlines[i - 1], &to = outlines[i];
      const Vector3 middle = (MiddleOf(from) + MiddleOf(to)) / 2;
      if (i == 1) AddFace(part, from, middle, tint, uv);
      if (i + 1 == outlines.size()) AddFace(part, to, middle, tint, uv);
      // The next index wraps to 0 at the last corner, which closes the ring: with four corners the
      // pairs are 0-1, 1-2, 2-3 and 3-0.
      for (std::size_t k = 0, next = 1; k < from.size(); ++k, next = (next + 1) % from.size())
        AddFace(part, {from[k], from[next], to[next], to[k]}, middle, tint, uv);
    }
  }

  /// Adds a convex face with the given texture coordinates.
  void AddCorners(int part, const Outline& corners, const std::vector<Vector2>& places, const Color& tint) {
    // The first three corners determine the normal, so they must not lie on one line, and their
    // order decides which way the face points.
    const Vector3 normal = Vector3::Cross(corners[1] - corners[0], corners[2] - corners[0]).Normalized();
    const int first = static_cast<int>(vertices.size()), count = static_cast<int>(corners.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    normals.insert(normals.end(), corners.size(), normal);
    colors.insert(colors.end(), corners.size(), tint);
    weights.insert(weights.end(), corners.size(), weight);
    uv.insert(uv.end(), places.begin(), places.end());
    // A fan around the first corner: eight corners give six triangles, (0, 1, 2), (0, 2, 3) up to
    // (0, 6, 7), shifted by the index of the first new vertex. This works for convex faces only.
    for (int i = 2; i < count; ++i)
      At(triangles, part).insert(triangles[part].end(), {first, first + i - 1, first + i});
  }

  Ref<Mesh> Make() const {
    Ref<Mesh> mesh = New<Mesh>();
    mesh->SetVertices(vertices);
    mesh->SetNormals(normals);
    mesh->SetColors(colors);
    mesh->SetUv(uv);
    mesh->SetBoneWeights(weights);
    mesh->SetBindposes(bindposes);
    mesh->SetSubMeshCount(static_cast<int>(triangles.size()));
    for (std::size_t i = 0; i < triangles.size(); ++i) mesh->SetTriangles(triangles[i], static_cast<int>(i));
    mesh->RecalculateBounds();
    return mesh;
  }

 private:
  void AddFace(int part, Outline corners, const Vector3& inside, const Color& tint, const std::optional<Vector2>& uv) {
    const Vector3 normal = Vector3::Cross(corners[1] - corners[0], corners[2] - corners[0]);
    // Turns the face away from the middle of its solid, so callers of Add need not care about the
    // order of corners. Texture coordinates are computed afterwards, so that they match the final
    // order.
    if (Vector3::Dot(normal, corners[0] - inside) < 0) std::ranges::reverse(corners);
    std::vector<Vector2> places;
    for (const Vector3& corner : corners) places.push_back(uv ? *uv : PatternPlace(corner, normal));
    AddCorners(part, corners, places, tint);
  }

  // Vertices, normals, uv, colors and weights are parallel: AddCorners extends all of them by the
  // same count, and the triangles index into them.
  Outline vertices, normals;
  std::vector<Vector2> uv;
  std::vector<Color> colors;
  std::vector<BoneWeight> weights;
  std::vector<Matrix4x4> bindposes;
  std::vector<std::vector<int>> triangles;
  BoneWeight weight;  // bone of the solids that are being added
};

// Tints multiply the material's colour, so Shaded shows a paint at 70 % of its brightness.
constexpr Color Shaded{0.7f, 0.7f, 0.7f}, Dark{0.2f, 0.21f, 0.23f}, Steel{0.33f, 0.34f, 0.36f},
    Links{0.4f, 0.41f, 0.43f};

/// Adds the track around the wheels. One texture covers a metre of it.
void AddBelt(SolidMesh& hull, int part, float side, float outside, float end) {
  constexpr float width = 0.6f, thickness = 0.07f;
  struct Corner {
    float Y, Z;
  };
  // The side view of the belt, from the front of the ground run to its back, up the rear, and
  // forwards over the top. With the default length, end is 2.35 and the ground run reaches from
  // 1.7 to -1.7.
  const Corner outer[] = {{0, end - 0.65f}, {0, 0.65f - end}, {0.45f, -end}, {0.9f, -end}, {0.9f, end}, {0.45f, end}};
  constexpr int count = std::size(outer);
  auto inner = [&](int i) {
    const Corner& corner = outer[i];
    // The inner outline lies 0.07 m further in at the bottom, the top and both ends: an end at
    // 2.35 becomes 2.28. The corners at 0.45 keep their height.
    return Corner{Mathf::Clamp(corner.Y, thickness, 0.9f - thickness), corner.Z * (1 - thickness / end)};
  };
  auto addFace = [&](Outline corners, const std::vector<Vector2>& places, const Color& tint) {
    if (side > 0) return hull.AddCorners(part, corners, places, tint);
    hull.AddCorners(part, {corners.rbegin(), corners.rend()}, {places.rbegin(), places.rend()}, tint);
  };
  // On the default hull the right belt reaches from x = 0.9 to 1.5, and its links use the columns
  // from 1.1 to 1.4.
  const float inside = outside - side * width, column = side > 0 ? 1 : 0;
  float start = 0;
  Outline plate;
  for (int i = 0; i < count; ++i) {
    const Corner from = outer[i], to = outer[(i + 1) % count], below = inner(i), above = inner((i + 1) % count);
    // The texture runs on along the belt by distance: the default ground run covers 0 to 3.4, and
    // the next piece starts at 3.4.
    const float stop = start + Vector2::Distance({from.Y, from.Z}, {to.Y, to.Z});
    const float left = column + VehicleShapes::LinkColumns.X, right = column + VehicleShapes::LinkColumns.Y;
    addFace({{inside, from.Y, from.Z}, {outside, from.Y, from.Z}, {outside, to.Y, to.Z}, {inside, to.Y, to.Z}},
            {{left, start}, {right, start}, {right, stop}, {left, stop}}, Links);
    addFace(
        {{outside, from.Y, from.Z}, {outside, below.Y, below.Z}, {outside, above.Y, above.Z}, {outside, to.Y, to.Z}},
        {{left, start}, {right, start}, {right, stop}, {left, stop}}, Links);
    // The backdrop behind the wheels lies 0.1 m inside the belt's edge. On the default right side
    // it is at x = 1.4, the wheel discs span 1.42 to 1.48, and the spokes end at 1.495, still
    // within the edge at 1.5.
    plate.push_back({outside - side * 0.1f, from.Y, from.Z});
    start = stop;
  }
  std::ranges::reverse(plate);
  // Scaling the colour also scales its alpha to 0.6; the added 0.4 brings it back to 1.
  addFace(plate, std::vector(plate.size(), VehicleShapes::PlainPlace), Dark * 0.6f + Color(0, 0, 0, 0.4f));
}

/// Adds a wheel with spokes, which make its rotation visible.
void AddWheel(SolidMesh& hull, int part, const Vector3& axle, float radius, float side) {
  const Vector3 out(side * 0.03f, 0, 0);
  // The bone sits on the axle, so the wheel turns about its own centre.
  hull.BeginBone(axle);
  hull.Add(part, {Ring(axle - out, radius, out), Ring(axle + out, radius * 0.94f, out)}, Steel,
           VehicleShapes::PlainPlace);
  // Half the height and half the depth of two crossed bars, one upright and one level.
  for (const Vector3& along :
       {Vector3(0, radius * 0.75f, radius * 0.12f), Vector3(0, radius * 0.12f, radius * 0.75f)}) {
    auto bar = [&](const Vector3& middle) {
      const Vector3 up(0, along.Y, 0), ahead(0, 0, along.Z);
      return Outline{middle - up - ahead, middle - up + ahead, middle + up + ahead, middle + up - ahead};
    };
    hull.Add(part, {bar(axle + out), bar(axle + out * 1.5f)}, Dark, VehicleShapes::PlainPlace);
  }
  hull.EndBone();
}

void AddTrack(SolidMesh& hull, const HullKind& kind, float side) {
  // These values must match the first two of the enum in VehicleShapes::Hull, which owns the mesh.
  enum { Paint, Tracks };
  const float outside = side * (kind.TrackPlace() + 0.3f), end = kind.TrackEnd();
  AddBelt(hull, Tracks, side, outside, end);
  // Road wheels come before rollers. With five wheels, each side has seven bones: 0 to 6 on the
  // left and 7 to 13 on the right.
  for (const Vector3& axle : kind.Axles(side)) AddWheel(hull, Tracks, axle, HullKind::WheelRadius, side);
  for (const Vector3& axle : kind.RollerAxles(side)) AddWheel(hull, Tracks, axle, HullKind::RollerRadius, side);
  for (int plate = 0; plate < kind.Plates; ++plate) {
    // Four plates on the default hull are spaced 1.175 m apart and are 1.095 m long, which leaves
    // gaps of 0.08 m. Without plates the loop does not run, so nothing is divided by zero.
    const float length = 2 * end / static_cast<float>(kind.Plates), place = outside + side * 0.12f;
    const float back = plate * length - end, front = back + length - 0.08f;
    hull.Add(Paint, {Level{0.4f, 0.05f, back, front, place}, Level{0.84f, 0.05f, back, front, place}});
  }
}

}  // namespace

std::vector<Vector3> HullKind::Axles(float side) const {
  // Needs at least two wheels, because the step divides by Wheels - 1. The default hull gets axles
  // at 1.68, 0.84, 0, -0.84 and -1.68. At a height of 0.43 the wheels reach down to 0.07, the
  // inner side of the belt.
  const float first = TrackEnd() - 0.67f, step = 2 * first / static_cast<float>(Wheels - 1);
  std::vector<Vector3> axles;
  for (int wheel = 0; wheel < Wheels; ++wheel)
    axles.emplace_back(side * (TrackPlace() + 0.25f), 0.43f, first - wheel * step);
  return axles;
}

std::vector<Vector3> HullKind::RollerAxles(float side) const {
  const std::vector<Vector3> axles = Axles(side);
  std::vector<Vector3> rollers;
  for (int wheel : RollerWheels()) {
    const Vector3 between = (At(axles, wheel) + At(axles, wheel - 1)) / 2;
    // At this height a roller of radius 0.09 reaches 0.83, the underside of the belt's upper run.
    // With five wheels the rollers are at z = 1.26 and -1.26.
    rollers.emplace_back(between.X, 0.74f, between.Z);
  }
  return rollers;
}

Ref<Mesh> VehicleShapes::Hull(const HullKind& kind) {
  enum { Paint, Tracks, Side, Parts };
  SolidMesh hull(Parts);
  const float half = kind.Width / 2, end = kind.Length / 2, roof = kind.Height;
  // The lower hull fits exactly between the inner edges of the tracks and reaches 2 cm into the
  // upper hull, so no gap shows.
  hull.Add(Paint,
           {Level{0.35f, half - 0.5f, 0.4f - end, end - 0.5f}, Level{0.86f, half - 0.5f, 0.1f - end, end - 0.1f}},
           Shaded);
  hull.Add(Paint, {Level{0.84f, half, -end, end}, Level{1.2f, half, -end, end},
                   Level{roof, half - 0.25f, 0.15f - end, end - kind.Nose}});
  for (float place : {0.35f, 0.6f, 0.85f}) {  // grilles above the engine
    const float back = place - end, front = back + 0.12f;
    hull.Add(Paint, {Level{roof - 0.01f, 0.6f, back, front}, Level{roof + 0.05f, 0.6f, back, front}}, Shaded);
  }
  // The coloured band stands out 3 cm around the hull and stays 1 cm within its upper and lower
  // edges, so no faces coincide.
  const float band = half + 0.03f, bow = end + 0.03f;
  hull.Add(Side, {Level{0.85f, band, -bow, bow}, Level{1.19f, band, -bow, bow}});
  for (float side : {-1.0f, 1.0f}) AddTrack(hull, kind, side);
  return hull.Make();
}

Ref<Mesh> VehicleShapes::Turret(const GunKind& kind) {
  enum { Paint, Side, Parts };
  SolidMesh turret(Parts);
  // Unpacks X, Y and Z of the turret's measures. The body is shifted 0.2 m forwards: a length of
  // 2.4 reaches from -1 to 1.4.
  const auto [width, roof, length] = kind.Turret;
  const float back = 0.2f - length / 2, front = 0.2f + length / 2, muzzle = kind.Barrel;
  turret.Add(Paint, {Level{-0.02f, width / 2, back, front}, Level{roof, width * 0.3f, back + 0.2f, front - 0.8f}});
  turret.Add(Side, {Level{roof - 0.01f, width * 0.25f, back + 0.32f, back + 0.52f},
                    Level{roof + 0.04f, width * 0.24f, back + 0.34f, back + 0.5f}});
  const Vector3 axis(0, kind.Muzzle().Y, 0);
  auto addTube = [&](float from, float to, float radius, const Color& tint, const Vector3& aside = {}) {
    const Vector3 start = axis + aside + Vector3::Forward * from, end = axis + aside + Vector3::Forward * to;
    turret.Add(Paint, {Ring(start, radius, Vector3::Forward), Ring(end, radius, Vector3::Forward)}, tint);
  };
  // The gun's mount is added before BeginBone, so it does not turn with the barrel.
  addTube(front - 0.6f, front + 0.1f, kind.Radius * 2, Shaded);
  turret.BeginBone(axis);
  addTube(front - 0.5f, muzzle - 0.4f, kind.Radius, Shaded);
  addTube(muzzle - 0.4f, muzzle, kind.Radius * 1.7f, Dark);
  // Three tubes stand at 0, 120 and 240 degrees. Their centres are 1.2 radii from the axis and
  // their own radius is 0.4, so they sink into the barrel, and their ends lie 5 cm inside the
  // thicker muzzle.
  for (int tube = 0; tube < kind.Tubes; ++tube) {
    const Quaternion place = Quaternion::Euler(0, 0, 360.0f * tube / kind.Tubes);
    addTube(front + 0.1f, muzzle - 0.35f, kind.Radius * 0.4f, Dark, place * Vector3::Up * kind.Radius * 1.2f);
  }
  turret.EndBone();
  return turret.Make();
}

}  // namespace game
