#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/core/color.h"
#include "platform/core/vector.h"
#include "platform/graphics/distance_fog.h"

namespace platform {

/// A finished picture. Row 0 is at the bottom.
struct Picture {
  int Width = 0, Height = 0;
  std::vector<Color32> Pixels = {};
  std::shared_ptr<const Picture> Half = {};  // the same picture at half the size, for small triangles; may be null
};

/// How triangles change the picture. The last five change what was drawn before.
enum class Blending : std::uint8_t {
  Solid,     // ignores the alpha
  Blended,   // mixes by the alpha
  Added,     // adds to the colours behind
  Graded,    // the alpha is the saturation; the tint multiplies the colours
  Fringed,   // moves the red channel to the left by 255 * the tint's red pixels; if negative, moves the blue one
  Grained,   // adds noise, which the tint's red seeds
  Smoothed,  // smooths edges
  Fogged     // adds the batch's fog; the tint's red and green are the direction from the camera, at a depth of 1
};

struct DrawVertex {
  Vector4 Place;  // in clip space, depth from -1 to 1
  Vector2 Uv = {};
  Color Tint = Color::White;  // includes the lighting
};

/// Fog that is computed from the depths of pixels.
struct DepthFog {
  DistanceFog Look;
  float InverseFar = 0, InverseNear = 0;  // 1 / distance of the far plane and of the near plane
};

/// A part of the target in clip space, from -1 to 1, so that a list fits a target of any size.
struct ClipArea {
  float Left = -1, Bottom = -1, Right = 1, Top = 1;
};

/// Triangles with the same settings. The texture is multiplied by the tint of the vertices.
struct DrawBatch {
  std::size_t First = 0, Count = 0;  // vertices of the list, three per triangle
  std::shared_ptr<const Picture> Texture = {};
  Blending Blend = Blending::Solid;
  bool TestsDepth = true, WritesDepth = true;
  bool IsRepeated = true;  // whether the texture repeats beyond its edges
  bool IsSharp = true;     // false draws a smaller version of the texture
  bool IsMirror = false;   // the texture covers the whole target, and the triangles show a part of it
  float DepthOffset = 0;   // moves marks on a surface towards the camera, by a share of their distance
  ClipArea Clip = {};
  DepthFog Fog = {};
};

struct CoarseList;

/// The content of a picture as plain values, drawn in order. Triangles are visible from both sides.
struct DrawList {
  std::vector<DrawVertex> Vertices = {};
  std::vector<DrawBatch> Batches = {};
  std::shared_ptr<const CoarseList> Coarse = {};  // drawn first, below this list
};

/// A list that is drawn with fewer pixels than the target has.
struct CoarseList {
  DrawList List;
  float Scale = 1;
};

}  // namespace platform
