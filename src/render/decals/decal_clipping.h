#pragma once

#include "render/decals/decal_mesh_builder.h"
#include "render/decals/decal_request.h"

namespace game {

/// Cuts triangles to the decal's box: `Size` to every side of the hit. In its space z points into the surface.
class DecalTriangleClipper {
 public:
  using Square = std::array<ClipEdge, 4>;

  DecalTriangleClipper() { Scratch.reserve(10); }

  void ClipAll(const DecalRequest& request, const DecalMeshBuilder& projected, DecalMeshBuilder& clipped);
  static Square MakeSquare(float halfX, float halfY);  // clockwise

 private:
  bool ClipToSquare(const Square& square);
  bool ClipDepth(const Square& square, float size);
  void EmitVertices(DecalMeshBuilder& clipped, const Quaternion& rotation, const Vector3& hitPoint);
  void EmitFan(const DecalRequest& request, DecalMeshBuilder& clipped) const;

  PolygonClipper Clipper;
  std::vector<ClipVertex> Scratch;  // the polygon that is being cut
};

/// Maps a clipped decal into the atlas tiles of its surface kinds.
class DecalUvMapper {
 public:
  // Surfaces that are steeper than this get more of the picture, so that it does not smear.
  float StretchThreshold = 0.4f, StretchFactor = 0.6f;

  int MapUvs(DecalMeshBuilder& clipped, const DecalRequest& request) const;  // the number of vertices

  static Vector3 AverageNormal(const DecalRequest& request, const DecalMeshBuilder& surface);  // into the surface
  static float TriangleArea(const Vector3& a, const Vector3& b, const Vector3& c);
  static Vector2 TileOffset(int columns, int rows, int tile);  // from the atlas's centre; tile 0 is top left

 private:
  float Stretch(float place, float normal, float depth) const;
};

}  // namespace game
