#pragma once

#include "platform/core/ref.h"
#include "platform/picture/draw_list.h"

namespace platform {

class Material;

/// The properties of a material that the rasteriser supports. The default is white and transparent.
struct MeshLook {
  MeshLook() = default;
  explicit MeshLook(const Material& material);

  Color Tint = Color::White;
  std::shared_ptr<const Picture> Texture;
  Vector2 UvScale = Vector2::One, UvOffset;
  Vector2 TrackScroll;                   // movement along the texture, for the left and the right track
  bool IsLit = false, IsShaded = false;  // lit by each light, or only by the time of day
  bool HoldsEnd = false;                 // the alpha of the vertices contains the time at which a mark ends
  Blending Blend = Blending::Blended;
  bool WritesDepth = false;
  float DepthOffset = 0;
  int Queue = 0;  // lower numbers are drawn first

  /// A pattern that is drawn over the surface.
  struct {
    std::shared_ptr<const Picture> Texture;
    float Strength = 0;
    Vector2 UvScale;
  } Pattern;
  struct {
    std::shared_ptr<const Picture> Texture;
    float Progress = 0, Angle = 0;  // position from end to end; angle in radians about the vertical axis
  } Sweep;
  struct {
    std::shared_ptr<const Picture> Texture;
    float Strength = 0;
  } Mirror;

  DrawBatch BatchOf(std::size_t first, std::size_t count) const {
    return {.First = first,
            .Count = count,
            .Texture = Texture,
            .Blend = Blend,
            .WritesDepth = WritesDepth,
            .DepthOffset = DepthOffset};
  }
};

}  // namespace platform
