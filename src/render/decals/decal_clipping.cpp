/*
 * Cuts projected surface triangles to the box around a hit and gives the remaining vertices their
 * atlas coordinates. The clipper moves one triangle at a time into decal space, cuts it in x and y
 * and then in z, and writes the result back in world space as a fan. The mapper runs afterwards on
 * the complete clipped mesh, because it needs the average normal of all triangles.
 */
#include "render/decals/decal_clipping.h"

namespace game {

void DecalTriangleClipper::ClipAll(const DecalRequest& request, const DecalMeshBuilder& projected,
                                   DecalMeshBuilder& clipped) {
  const Quaternion rotation = Quaternion::LookRotation(-request.Hit.Normal, request.Up);
  const Quaternion toDecal = Quaternion::Inverse(rotation);
  const Square square = MakeSquare(request.Size, request.Size);
  for (std::size_t i = 0; i + 2 < projected.Triangles.size(); i += 3) {
    Scratch.clear();
    for (int index : std::span(projected.Triangles).subspan(i, 3)) {
      // Only the position moves into decal space. The normal stays in world space, so EmitVertices
      // can copy it unchanged.
      const Vector3 local = toDecal * (At(projected.Vertices, index) - request.Hit.Point);
      Scratch.push_back({Vector2(local), {local, projected.Normals[index], projected.SurfaceKinds[index]}, -1});
    }
    // The order matters: the depth step overwrites the x that the first step clips by. A polygon
    // with fewer than three corners left is dropped.
    if (!ClipToSquare(square) || !ClipDepth(square, request.Size)) continue;
    EmitVertices(clipped, rotation, request.Hit.Point);
    EmitFan(request, clipped);
  }
}

DecalTriangleClipper::Square DecalTriangleClipper::MakeSquare(float halfX, float halfY) {
  const Vector2 a(-halfX, -halfY), b(-halfX, halfY), c(halfX, halfY), d(halfX, -halfY);
  return {{{a, b}, {b, c}, {c, d}, {d, a}}};
}

bool DecalTriangleClipper::ClipToSquare(const Square& square) {
  Scratch = Clipper.Clip(std::move(Scratch), square);
  return Scratch.size() > 2;
}

/// Clips the polygon in the direction of z. Uses the same square, with z in place of x.
bool DecalTriangleClipper::ClipDepth(const Square& square, float size) {
  bool sticksOut = false;
  for (ClipVertex& corner : Scratch) {
    // y is already within the square after the first clipping, so the second one cuts by z alone.
    // With size 1, a corner at z = 1.4 causes a cut, while corners at 0.5 and -0.3 skip it.
    corner.Point.X = corner.Vertex.Position.Z;
    sticksOut |= std::abs(corner.Point.X) > size;
  }
  return !sticksOut || ClipToSquare(square);
}

void DecalTriangleClipper::EmitVertices(DecalMeshBuilder& clipped, const Quaternion& rotation,
                                        const Vector3& hitPoint) {
  for (ClipVertex& corner : Scratch) {
    const DecalVertex& vertex = corner.Vertex;
    // The index is kept in the corner for EmitFan, which must therefore run after this.
    corner.Index = clipped.AppendVertex({hitPoint + rotation * vertex.Position, vertex.Normal, vertex.SurfaceKind});
  }
}

void DecalTriangleClipper::EmitFan(const DecalRequest& request, DecalMeshBuilder& clipped) const {
  const int hub = Scratch.front().Index;
  const std::vector<Vector3>& places = clipped.Vertices;
  // A convex polygon with n corners becomes n - 2 triangles around its first corner, so five
  // corners give three.
  for (std::size_t i = 2; i < Scratch.size(); ++i) {
    int a = Scratch[i - 1].Index, b = Scratch[i].Index;
    const Vector3 normal = Vector3::Cross(places[hub] - places[a], places[hub] - places[b]).Normalized();
    const bool facesTheRay = Vector3::Dot(normal, -request.Direction) > 0;
    // Swapping two corners reverses the winding, so that the front of the triangle faces back
    // along the ray.
    if (!facesTheRay) std::swap(a, b);
    clipped.AddTriangle(hub, a, b);
  }
}

int DecalUvMapper::MapUvs(DecalMeshBuilder& clipped, const DecalRequest& request) const {
  constexpr float withMargin = 1.1f;
  const int columns = std::max(1, request.AtlasColumns), rows = std::max(1, request.AtlasRows);
  // Size is half the width, hence the 2. With size 0.5 and two columns, the span is 2.2 wide, so x
  // = 0.5 in tile 0 maps to 0.227 + 0.5 - 0.25 = 0.477, just inside the tile's edge at 0.5.
  const Vector2 span = Vector2(columns, rows) * (request.Size * withMargin * 2);
  const Quaternion toFrame = Quaternion::Inverse(Quaternion::LookRotation(AverageNormal(request, clipped), request.Up));
  for (std::size_t i = 0; i < clipped.Vertices.size(); ++i) {
    const int kind = clipped.SurfaceKinds[i];
    // An unknown surface kind falls back to the first tile entry.
    const int tile = request.SurfaceTiles[kind >= 0 && kind < std::ssize(request.SurfaceTiles) ? kind : 0];
    const Vector3 place = toFrame * (clipped.Vertices[i] - request.Hit.Point), normal = toFrame * clipped.Normals[i];
    const Vector2 stretched(Stretch(place.X, normal.X, place.Z), Stretch(place.Y, normal.Y, place.Z));
    clipped.AddUv(stretched / span + Vector2(0.5f, 0.5f) + TileOffset(columns, rows, tile));
  }
  return static_cast<int>(clipped.Vertices.size());
}

float DecalUvMapper::Stretch(float place, float normal, float depth) const {
  const float slope = std::abs(normal);
  // Moves the place away from the centre by slope and depth. With the default factors, place 0.5,
  // normal 0.8 and depth 0.5 give 0.5 + 0.8 * 0.3 = 0.74.
  return slope > StretchThreshold ? place + Mathf::Sign(place) * slope * (std::abs(depth) * StretchFactor) : place;
}

Vector3 DecalUvMapper::AverageNormal(const DecalRequest& request, const DecalMeshBuilder& surface) {
  Vector3 sum;
  for (std::size_t i = 0; i + 2 < surface.Triangles.size(); i += 3) {
    auto corner = [&](int k) { return At(surface.Vertices, surface.Triangles[i + k]); };
    // Weighting by area keeps many small slivers from outvoting one large face. The first corner's
    // normal stands for the triangle.
    sum += At(surface.Normals, surface.Triangles[i]) * TriangleArea(corner(0), corner(1), corner(2));
  }
  // Without triangles, or when the normals cancel out, the ray's direction serves as the normal
  // into the surface.
  return sum.Equals(Vector3::Zero) ? request.Direction : -sum.Normalized();
}

float DecalUvMapper::TriangleArea(const Vector3& a, const Vector3& b, const Vector3& c) {
  const float ab = Vector3::Distance(a, b), ac = Vector3::Distance(a, c), bc = Vector3::Distance(b, c);
  // Heron's formula: sides 3, 4 and 5 give half = 6 and the area sqrt(6 * 3 * 2 * 1) = 6.
  const float half = (ab + ac + bc) / 2;
  // For very thin triangles, rounding can make the product negative.
  return std::sqrt(std::max(0.0f, half * (half - ab) * (half - ac) * (half - bc)));
}

Vector2 DecalUvMapper::TileOffset(int columns, int rows, int tile) {
  tile %= columns * rows;
  // The integer division gives the row. In a 2 by 2 atlas, tile 2 is in column 0 and row 1, which
  // gives (-0.25, -0.25), the bottom left.
  return Vector2(tile % columns - (columns - 1) / 2.0f, (rows - 1) / 2.0f - tile / columns) / Vector2(columns, rows);
}

}  // namespace game
