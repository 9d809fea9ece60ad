#pragma once

#include "render/decals/decal_mesh_builder.h"
#include "render/decals/decal_request.h"

namespace game {

/// Clips triangles to the decal's box, which extends by `Size` from the hit in each direction. In its space, z points
/// into the surface.
class DecalTriangleClipper {
 public:
  using Square = std::array<ClipEdge, 4>;

  DecalTriangleClipper() { Scratch.reserve(10); }

  void ClipAll(const DecalRequest& request, const DecalMeshBuilder& projected, DecalMeshBuilder& clipped);
  static Square MakeSquare(float halfX, float halfY);  // corners in clockwise order

 private:
  bool ClipToSquare(const Square& square);
  bool ClipDepth(const Square& square, float size);
  void EmitVertices(DecalMeshBuilder& clipped, const Quaternion& rotation, const Vector3& hitPoint);
  void EmitFan(const DecalRequest& request, DecalMeshBuilder& clipped) const;

  PolygonClipper Clipper;
  std::vector<ClipVertex> Scratch;  // the polygon that is being clipped
};

/// Maps the vertices of a clipped decal to the atlas tiles of the surfaces below it.
class DecalUvMapper {
 public:
  // Steeper surfaces show more of the picture, so that it is not stretched.
  float StretchThreshold = 0.4f, StretchFactor = 0.6f;

  int MapUvs(DecalMeshBuilder& clipped, const DecalRequest& request) const;  // returns the number of vertices

  // Returns a normal that points into the surface.
  static Vector3 AverageNormal(const DecalRequest& request, const DecalMeshBuilder& surface);
  static float TriangleArea(const Vector3& a, const Vector3& b, const Vector3& c);
  // Returns the offset of a tile from the atlas's centre. Tile 0 is at the top left.
  static Vector2 TileOffset(int columns, int rows, int tile);

 private:
  float Stretch(float place, float normal, float depth) const;
};

}  // namespace game
