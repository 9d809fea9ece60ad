#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/vector.h"

namespace platform {

/// Finished pixels. Row 0 is at the bottom.
struct Picture {
  int Width = 0, Height = 0;
  std::vector<Color32> Pixels = {};
  std::shared_ptr<const Picture> Half = {};  // the same at half the size, drawn where it is small; may be missing
};

/// Solid ignores the alpha, Blended goes by it, Added adds to what is there. The others change what is there. Graded:
/// its alpha is the saturation, and its colour is multiplied. Fringed moves one colour to the left, by as many pixels
/// as 255 times the tint's red says: the red one, or the blue one where that is negative. Grained adds noise, another
/// one for each red of the tint. Smoothed takes the steps off edges.
enum class Blending : std::uint8_t { Solid, Blended, Added, Graded, Fringed, Grained, Smoothed };

struct DrawVertex {
  Vector4 Place;  // in clip space, depth from -1 to 1
  Vector2 Uv = {};
  Color Tint = Color::White;  // lit already
};

/// A part of the target, from -1 to 1 as in clip space: a list fits a target of any size.
struct ClipArea {
  float Left = -1, Bottom = -1, Right = 1, Top = 1;
};

/// Triangles that are drawn alike. A texture is multiplied with the tint of the vertices.
struct DrawBatch {
  std::size_t First = 0, Count = 0;  // vertices of the list, three to a triangle
  std::shared_ptr<const Picture> Texture = {};
  Blending Blend = Blending::Solid;
  bool TestsDepth = true, WritesDepth = true;
  bool IsRepeated = true;  // the texture, beyond its edges
  bool IsSharp = true;     // the texture: otherwise a smaller one is drawn
  bool IsMirror = false;   // the texture covers the target, and is seen through the triangles
  float DepthOffset = 0;   // towards the eye, for marks on a surface: a share of their distance
  ClipArea Clip = {};
};

struct CoarseList;

/// What a picture consists of: plain values, drawn in their order. Triangles show both sides.
struct DrawList {
  std::vector<DrawVertex> Vertices = {};
  std::vector<DrawBatch> Batches = {};
  std::shared_ptr<const CoarseList> Coarse = {};  // what lies below it
};

/// Has fewer pixels than the target.
struct CoarseList {
  DrawList List;
  float Scale = 1;
};

}  // namespace platform
